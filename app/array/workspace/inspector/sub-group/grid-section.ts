/*
 * Edits how the cabinets of a sub group are arranged: the pattern, the counts, the distances and
 * the floor reflection. Changes to the arrangement go into the subgrid and then through layOut,
 * which places the cabinets again. While a count or distance is typed, the layout follows without
 * rendering the inspector, so the field stays in place; that render comes when typing is done.
 * Distances are stored in metres, whichever unit is shown.
 */
import { html } from 'lit-html'
import { rounded } from '../../../../../core/numbers'
import { fieldOf } from '../../../../shell/input/fields'
import type { SubGroup, Subgrid } from '../../../model/array-project'
import { MODELS } from '../../../model/loudspeakers/loudspeaker-catalogue'
import { C } from '../../../model/prediction/propagation'
import { wholeCounts } from '../../../model/subwoofers/subgrid-layout'
import { allowanceOf, unlessRefused } from '../../cabinet-allowance'
import { changed, save } from '../../project-store'
import { redraw } from '../../redraw'
import { addRow, layOut } from '../../sub-designer/groups'
import { dropDown } from '../drop-down'
import { num } from '../number-field'

const LAYOUTS = {
  gradient: 'Gradient — baris depan-belakang',
  stack: 'Stack — tingkat bawah-atas',
}
const UNITS = { m: 'Meter (m)', ms: 'Milidetik (ms)' }

/** How a group's cabinets stand. */
export function gridSection(group: SubGroup) {
  const { subgrid, elementX = [] } = group
  // A group without a stored layout counts as gradient, here and in the list below.
  const isStack = subgrid.layout === 'stack'
  const row = isStack ? 'tingkat' : 'baris'
  // A model that isn't in the catalogue leaves both heights undefined, and the vertical distance
  // then has a minimum of 0.2 m.
  const { h, elH } = MODELS.get(group.model) ?? {}
  // The floor reflection is on unless it was stored as false, so a group without the setting has
  // it ticked. Changing the unit saves and redraws but doesn't lay out, because the cabinets don't
  // move.
  return html`
    ${dropDown('Pola susunan', 'Pola susunan sub', LAYOUTS, subgrid.layout ?? 'gradient', layout => {
      subgrid.layout = layout
      layOut(group)
    })}
    ${countFields(group, row)}
    ${dropDown('Satuan jarak grid', 'Satuan jarak grid sub', UNITS, subgrid.distanceUnit ?? 'm', unit => {
      subgrid.distanceUnit = unit
      save()
      redraw.renderInsp()
    })}
    <div class="fields-2">
      ${distanceField(group, 'spacingX', 'Jarak antar box', 0.2, 0.1)}
      ${
        isStack
          ? distanceField(group, 'spacingY', 'Jarak vertikal', h || elH || 0.2, 0.01)
          : distanceField(group, 'spacingZ', 'Jarak depan-belakang', 0, 0.1)
      }
    </div>
    <p class="note">Mode ms mengubah jarak menjadi waktu tempuh ekuivalen (c = 343 m/s); posisi kabinet tetap dihitung dalam meter.</p>
    <label class="check">
      <input
        type="checkbox"
        .checked=${subgrid.groundReflection !== false}
        @change=${(event: Event) => {
          subgrid.groundReflection = fieldOf(event).checked
          changed()
        }}
      />Hitung pantulan lantai keras
    </label>
    <p class="note">${isStack ? STACK_NOTE : GRADIENT_NOTE}</p>
    <button
      type="button"
      title="Hitung ulang posisi kabinet. Pengaturan per-kabinet mengikuti identitas baris dan kolom; box baru mengikuti box di sebelahnya, dan baris baru memakai delay bersama grup."
      @click=${() => {
        Object.assign(subgrid, wholeCounts(subgrid))
        layOut(group)
      }}
    >🔁 Terapkan ulang grid</button>
    <button
      type="button"
      title='Tambah 1 baris baru DI DALAM grup yang sama — semua baris tetap 1 entri sidebar, tidak bisa diberi phase/nama terpisah. Untuk baris cardioid yang independen, pakai "Duplikat sebagai grup baru" di bawah.'
      @click=${() => unlessRefused(() => addRow(group))}
    >+ Tambah ${row} (grup sama)</button>
    <p class="note">${elementX.length} kabinet (${subgrid.rows} ${row} × ${subgrid.perRow} box). Atur arah, delay, dan polaritas per kabinet di tabel bawah.</p>
  `
}

const STACK_NOTE =
  'Stack dihitung dari tingkat bawah ke atas. Atur arah kabinet di tabel per-elemen; polaritas adalah kontrol ' +
  'terpisah. Pantulan lantai memakai asumsi permukaan keras.'
const GRADIENT_NOTE =
  'Baris disusun maju-mundur. Aktifkan pantulan lantai bila sub diletakkan di lantai keras.'

function countFields(group: SubGroup, row: string) {
  const { rows, perRow } = group.subgrid
  // The fields write to this copy. The subgrid gets the counts after wholeCounts has made them
  // usable, so a half-typed number doesn't reach it.
  const counts = { rows, perRow }
  const options = { inline: true, on: () => typeCounts(group, counts), onDone: countsAreTyped }
  return html`<div class="fields-2">
    ${num(counts, 'rows', `Jumlah ${row}`, 1, options)} ${num(counts, 'perRow', `Box per ${row}`, 1, options)}
  </div>`
}

/** The group before a count was typed, and what the last key made of it. */
let typing = { before: {} as SubGroup, after: '' }

/**
 * Lays the group out with every key, each time from the cabinets as they were before the first: who types 12 passes
 * through 1, where most of them would lose their settings.
 */
function typeCounts(group: SubGroup, counts: Pick<Subgrid, 'rows' | 'perRow'>): void {
  // If the group differs from what the last key left, because another group was chosen or
  // something else was edited, a new snapshot is taken. With 8 boxes per row, typing 12 lays out 1
  // box and then 12, both times from the 8 in the snapshot.
  if (typing.after !== JSON.stringify(group)) typing = { before: structuredClone(group), after: '' }
  // Cloned once more, since the layout may change the arrays it is given and the snapshot has to
  // serve the next key too.
  const { subgrid, ...cabinets } = structuredClone(typing.before)
  Object.assign(group, cabinets)
  // The subgrid is filled in place because the rendered handlers hold on to that object. The new
  // counts come last, or the snapshot's would overwrite them.
  Object.assign(group.subgrid, subgrid, wholeCounts(counts, allowanceOf(group)))
  layOut(group, { renderInspector: false })
  typing.after = JSON.stringify(group)
}

/** What is cut off now stays off. */
function countsAreTyped(): void {
  // No group serialises to an empty text, so the next key starts from a new snapshot.
  typing.after = ''
  redraw.renderInsp()
}

/** A distance of the grid in m, shown and typed as travel time when the group says so. */
function distanceField(
  group: SubGroup,
  key: 'spacingX' | 'spacingY' | 'spacingZ',
  label: string,
  minM: number,
  stepM: number,
) {
  const { subgrid } = group
  const unit = subgrid.distanceUnit ?? 'm'
  // Milliseconds of travel per metre: with C at 343 this is about 2.915, so 2 m is shown as 5.831
  // ms.
  const perMetre = unit === 'ms' ? 1000 / C : 1
  const inUnit = (metres: number) => rounded(metres * perMetre, 3) || 0
  // A distance that is missing or 0 is shown as the minimum. Showing it doesn't change the stored
  // value.
  const shown = { distance: inUnit(subgrid[key] || minM) }
  return num(shown, 'distance', `${label} (${unit})`, inUnit(stepM), {
    inline: true,
    min: inUnit(minM),
    on: () => {
      // Converted back to metres before the minimum applies, so the limit is the same in both
      // units: 0.1 m typed for the box distance is stored as 0.2.
      subgrid[key] = Math.max(minM, shown.distance / perMetre)
      Object.assign(subgrid, wholeCounts(subgrid))
      layOut(group, { renderInspector: false })
    },
    onDone: () => redraw.renderInsp(),
  })
}

/*
 * Builds the fold-out table of a sub group, with a row for each cabinet, and applies what is set
 * there to one cabinet or to the selected ones. The table sits in a region of its own, so an edit
 * stores the value and redraws the rows without rebuilding the panel. Which cabinets are selected
 * is held in the shared `selection`, which clicks, the drag of CabinetSweep and the touch mode all
 * work on.
 */
import { html, nothing } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { rounded } from '../../../../../core/numbers'
import { fieldOf } from '../../../../shell/input/fields'
import { storedText } from '../../../../shell/input/stored-text'
import type { PerCabinet, SubGroup } from '../../../model/array-project'
import { cabinetCount } from '../../../model/array-project'
import { noteDelayByHand } from '../../../model/subwoofers/sub-alignment'
import { acousticScene } from '../../active-speakers'
import { changed } from '../../project-store'
import { selectCabinet, toggleMultiSelTouchMode } from '../../select'
import { isCabinetActive, isMultiSelected, selection } from '../../selection'
import { region } from '../region'
import { CabinetSweep } from './cabinet-sweep'

/**
 * Each names a list on the group that is indexed by cabinet. A list or an entry may be missing,
 * which reads as 0 or off.
 */
type Setting = 'elementDelayMs' | 'elementPol' | 'elementFacingBack' | 'elementMute'

/** The group whose table stays open in the next drawing, because that was asked for in the table. */
let keptOpen: SubGroup | null = null

/** Delay, polarity, facing and mute, cabinet by cabinet. `refresh` shows them as they are stored. */
export function cabinetTable(group: SubGroup) {
  // Opens by itself if any cabinet has a setting. The request in keptOpen is cleared right after
  // it is read, so it holds for one drawing.
  let isOpen = keptOpen === group || hasSettings(group)
  keptOpen = null
  // Does nothing until the region has drawn and put its own redraw here. The sweep and the caller
  // therefore get a function that looks it up when called; passing `refresh` itself would hand
  // them the empty one.
  let refresh = () => {}
  // Made once, outside the drawing function: a drag redraws the table as it goes and would
  // otherwise lose its armed state.
  const sweep = new CabinetSweep(group, () => refresh())
  const template = region(redrawTable => {
    refresh = redrawTable
    const toggle = () => {
      isOpen = !isOpen
      redrawTable()
    }
    const title = `${isOpen ? '▾' : '▸'} Per-kabinet (${cabinetCount(group)} kabinet)`
    return html`
      <button type="button" class="a3d-unfold" aria-expanded=${String(isOpen)} @click=${toggle}>${title}</button>
      ${isOpen ? table(group, sweep, redrawTable) : nothing}
    `
  })
  return { template, refresh: () => refresh() }
}

/**
 * Lists that hold nothing but zeros or false count as no settings.
 */
const hasSettings = ({ elementDelayMs, elementPol, elementMute, elementFacingBack }: SubGroup) =>
  [elementDelayMs, elementPol, elementMute, elementFacingBack].some(list => list?.some(Boolean))

/**
 * The mouse button is listened for on the whole table, as a drag may end on another row than the
 * one it began on.
 */
const table = (group: SubGroup, sweep: CabinetSweep, refresh: () => void) => html`
  <div class="a3d-cabinets a3d-delays" @mouseup=${() => sweep.release()}>
    <header class="note">${legend(group)} ${selectionBar(group)}</header>
    ${Array.from({ length: cabinetCount(group) }, (_, index) => cabinet(group, index, sweep, refresh))}
  </div>
`

function legend({ subgrid: { layout, rows } }: SubGroup) {
  return layout === 'stack'
    ? `T1 = tingkat bawah · T${rows} = tingkat atas · K1 = X− · Belakang = arah hadap · Bal. = polaritas terbalik`
    : `B1 = baris depan (anchor / Z+) · B${rows} = baris paling belakang · K1 = X− · Bal. = polaritas terbalik`
}

const TOUCH_HINT = 'Mode sentuh aktif: tap = tambah/kurangi dari pilihan.'
const MOUSE_HINT = 'Shift-klik/drag = pilih rentang · Ctrl/Cmd-klik = tambah satu'

/**
 * A selection that belongs to another group counts as 0 here. The number is shown from two
 * cabinets up, the point at which an edit is shared.
 */
function selectionBar(group: SubGroup) {
  const isTouch = selection.multiSelTouchMode
  const count = selection.multiSelGroupId === group.id ? selection.multiSelCabinets.size : 0
  // The table is marked before the mode changes, so that it stays open in the drawing that follows
  // even if no cabinet has a setting.
  const toggle = () => {
    keptOpen = group
    toggleMultiSelTouchMode()
  }
  return html`
    <div class="a3d-choosing">
      <button
        type="button"
        class="btn-small"
        aria-pressed=${String(isTouch)}
        title="Saat aktif, tap biasa pada baris = tambah/kurangi dari pilihan (pengganti Ctrl/Cmd-klik untuk layar sentuh)"
        @click=${toggle}
      >${isTouch ? '✓ ' : ''}Multi-pilih (sentuh)</button>
      <span>${isTouch ? TOUCH_HINT : MOUSE_HINT} · ubah nilai di salah satu baris terpilih = terapkan ke semua yang terpilih</span>
      ${count > 1 ? html`<span>· <b>${count} kabinet terpilih</b></span>` : nothing}
    </div>
  `
}

/**
 * Cabinets are numbered along a row first. With 4 per row, index 5 gives row floor(5 / 4) + 1 = 2
 * and column 5 % 4 + 1 = 2, shown as B2·K2, or T2·K2 in a stack. Index 7 is B2·K4 and gets the
 * (X+) mark. With one cabinet per row the (X−) mark wins, as it is tested first.
 */
function cabinet(group: SubGroup, index: number, sweep: CabinetSweep, refresh: () => void) {
  const { layout, perRow } = group.subgrid
  const row = `${layout === 'stack' ? 'T' : 'B'}${Math.floor(index / perRow) + 1}`
  const column = (index % perRow) + 1
  const end = column === 1 ? ' (X−)' : column === perRow ? ' (X+)' : ''

  // The value is stored first, because the steps after it read the group. The refresh is needed
  // for the other selected rows, whose settings may have changed along with this one.
  const set = (setting: Setting, value: number | boolean) => {
    applyToSelection(group, setting, value, index)
    if (setting === 'elementDelayMs') noteDelayByHand(group, acousticScene())
    refresh()
    changed()
  }
  // The user's click changes the box behind the template's back; `live` compares with the box
  // itself, so a redraw still sets it to the stored value.
  const flag = (name: string, title: string, setting: Setting) => html`
    <label title=${title}>
      <input
        type="checkbox"
        .checked=${live(Boolean(group[setting]?.[index]))}
        @change=${(event: Event) => set(setting, fieldOf(event).checked)}
      />${name}
    </label>
  `
  return html`
    <div class="a3d-cabinet ${group.elementMute?.[index] ? 'muted' : ''}">
      <button
        type="button"
        data-speaker-id=${group.id}
        data-cabinet-select=${index}
        aria-pressed=${String(isCabinetActive(group.id, index))}
        aria-label="Sorot kabinet ${row} K${column} di map"
        title="Klik = pilih · Shift-klik/drag = pilih rentang · Ctrl/Cmd-klik = tambah/kurangi"
        @mousedown=${(event: MouseEvent) => sweep.press(index, event)}
        @mouseenter=${(event: MouseEvent) => sweep.enter(index, event)}
        @click=${(event: MouseEvent) => {
          selectCabinet(group.id, index, event)
          refresh()
        }}
      >${row}·K${column}<small>${end}</small></button>
      <input
        type="number"
        step="0.1"
        title="Delay (ms)"
        ${storedText(rounded(group.elementDelayMs?.[index] ?? 0, 3))}
        @change=${(event: Event) => set('elementDelayMs', fieldOf(event).valueAsNumber || 0)}
      />
      ${flag('Bal.', 'Balik polaritas', 'elementPol')}
      ${flag('Belakang', 'Arahkan kabinet ke belakang', 'elementFacingBack')}
      ${flag('Mute', 'Mute kabinet', 'elementMute')}
    </div>
  `
}

/** Sets one cabinet, or all that are selected when it is one of them. */
function applyToSelection(
  group: SubGroup,
  setting: Setting,
  value: number | boolean,
  originIndex: number,
): void {
  // With cabinets 2, 3 and 5 selected, an edit on 3 sets all three, while one on 4 sets only 4 and
  // leaves the selection as it is.
  const { multiSelCabinets } = selection
  const together = multiSelCabinets.size > 1 && isMultiSelected(group.id, originIndex)
  // Works on a copy, which starts empty if the group has no such list yet. Writing past its end
  // lengthens it, and the entries skipped read as 0 or off.
  const list: PerCabinet<number | boolean> = [...(group[setting] ?? [])]
  for (const index of together ? multiSelCabinets : [originIndex]) list[index] = value
  Object.assign(group, { [setting]: list })
}

/*
 * Builds two inspector sections for a sub group: one runs a search for the delays of its cabinets,
 * the other shifts the whole group by a single offset. The search reads its choices from the
 * group's subgrid and leaves its result or its error message there, so the outcome outlives a
 * redraw. The offset section keeps its message in a closure instead and shows what the last button
 * did. Both sections redraw regions of their own; a run also redraws the inspector, while the
 * offset buttons ask the caller to refresh the cabinet table.
 */
import { html, nothing } from 'lit-html'
import { createRef, ref } from 'lit-html/directives/ref.js'
import { rounded } from '../../../../../core/numbers'
import { tr } from '../../../../shell/i18n/tr'
import { fieldOf } from '../../../../shell/input/fields'
import { storedText } from '../../../../shell/input/stored-text'
import { messageOf } from '../../../../shell/message-of'
import { toast } from '../../../../shell/page-helpers'
import { cabinetCount, type SubGroup, type Subgrid } from '../../../model/array-project'
import { MODELS } from '../../../model/loudspeakers/loudspeaker-catalogue'
import type { SubComposerResult } from '../../../model/subwoofers/sub-composer-result'
import { groupDelayOffset, resetGroupDelays } from '../../../model/subwoofers/sub-group-delay'
import { subgridUnits } from '../../../model/subwoofers/subgrid-unit'
import { commit, save } from '../../project-store'
import { provide, redraw } from '../../redraw'
import { designBasis, lastDesign, subComposerAuto } from '../../sub-designer/composer'
import { levelChanges, remarks } from '../../sub-designer/composer-results'
import { alignToTop, delayGroup } from '../../sub-designer/groups'
import { dropDown } from '../drop-down'
import { region } from '../region'

/**
 * The keys are what autoDelayGoal stores and what the composer receives. The tuning row also
 * depends on them: it shows for keys that begin with 'cardioid', so 'cardioidArc' has it too.
 */
const GOALS = {
  maxout: 'Maxout (broadside)',
  cardioid: 'Cardioid (cari delay)',
  arcdelay: 'Arc delay 90°',
  cardioidArc: 'Cardioid + Arc 90°',
  endfire: 'End-fire',
}
/** Shorter names for the result. */
const GOAL_LABELS = { ...GOALS, maxout: 'Maxout', cardioid: 'Cardioid' }
const LEVELS = ['Depan ', 'Belakang ', 'Panggung ']
const ANCHORS = { firstSub: 'Sub-ke-sub (dalam grup ini)', top: 'TOP array' }

/** Designs the delays of this group's cabinets alone. The choices are saved with the group. */
export const autoDelaySection = (group: SubGroup) =>
  region(refresh => {
    const { subgrid } = group
    // Merges one choice into the stored subgrid, saves it and redraws this region, which is what
    // shows or hides the tuning row after a new goal. It doesn't start a search.
    const choose = (choice: Partial<Subgrid>) => {
      Object.assign(subgrid, choice)
      save()
      refresh()
    }
    // A goal that was never chosen displays as 'maxout' and hides the tuning row, as the optional
    // call gives undefined. The tuning handler stores null for an empty field, whose valueAsNumber
    // is NaN, and for 0 as well. It saves without a refresh, so nothing is redrawn between two
    // keys.
    return html`
      ${dropDown('Goal', 'Goal', GOALS, subgrid.autoDelayGoal ?? 'maxout', autoDelayGoal => choose({ autoDelayGoal }))}
      ${dropDown('Anchor', 'Anchor', ANCHORS, subgrid.autoDelayAnchor ?? 'firstSub', autoDelayAnchor =>
        choose({ autoDelayAnchor }),
      )}
      <label class="a3d-row" ?hidden=${!subgrid.autoDelayGoal?.startsWith('cardioid')}>
        <span>Tuning (Hz)</span>
        <input
          type="number"
          min="10"
          max="200"
          step="1"
          placeholder="broadband"
          title="Kosongkan untuk optimasi broadband di seluruh passband sub (default). Isi untuk fokuskan null cardioid di satu frekuensi spesifik (mis. 50) — rejection di frekuensi itu maksimal, tapi di luar itu bisa kurang rata."
          ${storedText(subgrid.autoDelayTuneHz || null)}
          @input=${(event: Event) => {
            subgrid.autoDelayTuneHz = fieldOf(event).valueAsNumber || null
            save()
          }}
        />
      </label>
      <div class="fields-2">
        <button
          type="button"
          class="btn-accent"
          title="Cari delay/polaritas HANYA untuk kabinet di grup ini — tidak menyentuh grup sub lain."
          @click=${() => run(group)}
        >▶ Jalankan</button>
        <button
          type="button"
          title="Nolkan delay semua kabinet di grup ini. Polaritas, arah hadap, dan mute tidak diubah."
          @click=${() => reset(group)}
        >↺ Reset delay</button>
      </div>
      ${region(refresh => {
        refreshLastRun = refresh
        return lastRun(group)
      })}
    `
  })

/**
 * Does nothing until the section has been rendered. The inner region then puts its own refresh
 * here, so a later render takes over from an earlier one.
 */
let refreshLastRun = () => {}
// The arrow function reads the variable when it is called. Passing refreshLastRun itself would
// hand over the empty function it holds at this point.
provide({ checkGroupDesign: () => refreshLastRun() })

/**
 * Runs the search for this group alone. The outcome goes to the subgrid, from where lastRun shows
 * it when the inspector is redrawn.
 */
function run(group: SubGroup): void {
  const { subgrid } = group
  // Clearing comes first, so a run that fails can't leave the result of an earlier one beside its
  // error.
  forgetLastRun(subgrid)
  // These defaults stand in for undefined but not for null, so a tuning frequency that was emptied
  // stays null, which means broadband.
  const {
    autoDelayGoal: goal = 'maxout',
    autoDelayAnchor: anchor = 'firstSub',
    autoDelayTuneHz: tuneHz = null,
  } = subgrid
  // Writes the defaults back: a group whose lists were never touched now stores the goal and
  // anchor that this run used.
  Object.assign(subgrid, { autoDelayGoal: goal, autoDelayAnchor: anchor, autoDelayTuneHz: tuneHz })
  save()
  const units = subgridUnits(group, MODELS)
  try {
    subgrid._lastAutoDelayResult = subComposerAuto({ units, goal, anchor, tuneHz })
    // Reached when the composer has returned without throwing. The basis is made from the same
    // units and anchor as the result, so the two belong together.
    subgrid._lastAutoDelayBasis = designBasis(units, anchor)
  } catch (error) {
    // A refusal arrives as an exception. Its text is stored like a result, and the redraw below
    // follows in both cases.
    subgrid._lastAutoDelayError = messageOf(error)
  }
  redraw.renderInsp()
}

/**
 * Clears the delays and the report of the last run, which would describe delays that are gone, and
 * then commits both changes together.
 */
function reset(group: SubGroup): void {
  resetGroupDelays(group)
  forgetLastRun(group.subgrid)
  commit()
  // Polarities stay as they were, so the user is told how many cabinets are still inverted. For
  // example, [false, true, true] gives 2. A group without elementPol gives undefined and one
  // without inverted cabinets gives 0; neither shows a message.
  const inverted = group.elementPol?.filter(Boolean).length
  if (inverted) toast(tr('subcomp_reset_inverted').replace('{n}', String(inverted)))
}

/**
 * Drops the result and the error together. The basis stays and is replaced by the next run that
 * succeeds.
 */
function forgetLastRun(subgrid: Subgrid): void {
  subgrid._lastAutoDelayResult = null
  subgrid._lastAutoDelayError = null
}

/** What the last design did, or why it was refused. */
function lastRun(group: SubGroup) {
  // An error takes precedence over a result. With neither, the note just says which cabinets a run
  // would use.
  const { result, error } = lastDesign(group)
  const count = cabinetCount(group)
  if (error) return html`<p class="note bad">${error}</p>`
  if (!result) {
    return html`<p class="note">Hanya memakai ${count} kabinet grup ini — grup sub lain (kalau ada) tidak ikut dihitung/diubah.</p>`
  }
  return html`<div class="note">
    <p>Hasil run terakhir (${GOAL_LABELS[result.goal]}${rangeOf(result)}): ${levelChanges(result, LEVELS)}</p>
    ${
      result.hitSearchLimit
        ? html`<p class="bad">Peringatan: pencarian menyentuh batas ${result.searchLimitMs?.toFixed(1)} ms; hasil perlu diperiksa.</p>`
        : nothing
    }
    ${remarks(result)}
    ${result.spacingWarning ? html`<p class="warn">⚠ ${result.spacingWarning}</p>` : nothing}
    <p>Hanya memakai ${count} kabinet grup ini — grup sub lain tidak ikut dihitung/diubah.</p>
  </div>`
}

/**
 * Words the frequencies a design was made for, with the separator in front so that it can follow
 * the goal's name directly. A tuning of 50 gives ' · tuning 50 Hz', and a range of 30 to 99.6
 * gives ' · broadband 30–100 Hz'. The tuning wins if both are present, and without either the text
 * is empty.
 */
function rangeOf({ tunedAtHz, optimizationRangeHz }: SubComposerResult): string {
  if (tunedAtHz) return ` · tuning ${tunedAtHz} Hz`
  const ends = optimizationRangeHz?.map(f => f.toFixed(0)).join('–')
  return ends ? ` · broadband ${ends} Hz` : ''
}

const FIRST_NOTE =
  'Dipakai SETELAH pola delay antar-kabinet (cardioid dll) selesai — ini cuma menggeser seluruh grup, tidak mengubah selisih antar kabinet.'

/** One delay for the whole group. Its buttons leave the panel as it is; `showCabinets` shows the new delays. */
export function groupDelaySection(group: SubGroup, showCabinets: () => void) {
  const field = createRef<HTMLInputElement>()
  // Stands outside the region's callback, so the message survives a refresh. Inside it, each
  // refresh would bring back the first note.
  let note = FIRST_NOTE
  return region(refresh => {
    // Replaces the group's offset instead of adding to it. The inspector isn't rendered again, so
    // the cabinet table has to be refreshed separately to show the new delays.
    const setOffset = (ms: number) => {
      delayGroup(group, { to: ms }, { renderInspector: false })
      showCabinets()
    }
    // Runs an action and shows the text it returns, or the message of what it threw. The refresh
    // follows either way, and also brings the field in line with the group's offset.
    const say = (text: () => string) => {
      try {
        note = text()
      } catch (error) {
        note = messageOf(error)
      }
      refresh()
    }
    const set = () =>
      say(() => {
        // An empty field counts as 0 and a negative offset is raised to 0: −3 becomes 0, while
        // 12.5 stays 12.5.
        const target = Math.max(0, field.value?.valueAsNumber || 0)
        setOffset(target)
        return `Offset grup diatur ke ${target.toFixed(1)}ms untuk semua kabinet; selisih delay antar-kabinet tetap.`
      })
    const align = () =>
      say(() => {
        // This call applies the offset as well as computing it, so just the table is left to
        // refresh. If it throws, the lines below are skipped and its message becomes the note.
        const aligned = alignToTop(group, { renderInspector: false })
        showCabinets()
        const { appliedMs, rawMs, clamped, top, distSub, distTop, others } = aligned
        // Other groups may have been moved with this one to keep a shared pattern together. They
        // are named, since their delays changed without being selected.
        const along = others.length
          ? ` Ikut digeser karena satu pola dengannya: ${others.map(({ name }) => name).join(', ')}.`
          : ''
        // The estimate couldn't be applied as it was, because the group already arrives after the
        // TOP. The message therefore gives both the estimate and the offset that was really set.
        if (clamped) {
          return `Perkiraan ${rawMs.toFixed(1)}ms: grup ini tiba lebih lambat daripada TOP "${top}", jadi offset grup diatur ke ${rounded(appliedMs, 1)} ms. Yang perlu delay supaya tiba bersamaan adalah speaker TOP, bukan grup sub ini.${along}`
        }
        return `Auto align mengatur offset grup ke ${appliedMs.toFixed(1)}ms (jarak sub ${distSub.toFixed(1)}m, TOP "${top}" ${distTop.toFixed(1)}m). Edit kolom untuk mengganti nilai offset ini.${along}`
      })
    return html`
      <label class="a3d-row">
        <span>Delay grup (ms)</span>
        <input type="number" step="0.1" ${storedText(groupDelayOffset(group).toFixed(1))} ${ref(field)} />
      </label>
      <div class="fields-2">
        <button
          type="button"
          title="Atur offset waktu total untuk seluruh grup. Nilai ini menggantikan offset sebelumnya, bukan menambahkannya lagi."
          @click=${set}
        >Atur delay</button>
        <button
          type="button"
          title="Hitung offset grup agar gelombang sub tiba bersamaan dengan TOP di titik penonton. Hasil langsung diterapkan dan bisa diganti lewat kolom Delay grup."
          @click=${align}
        >📐 Auto align ke TOP</button>
      </div>
      <p class="note" role="status">${note}</p>
    `
  })
}

/*
 * Renders two lists of number fields, the delays of subwoofer cabinets and the crossover corners
 * of driver groups, and applies what is typed into them. Each field carries in data attributes the
 * address of its value, which the matching revApply function reads back. The values themselves
 * live in the Array project and in page.driverGroups; nothing is kept here. Both lists show a note
 * when there is nothing to edit.
 */
import { html } from 'lit-html'
import { tr } from '../../shell/i18n/tr'
import { storedText } from '../../shell/input/stored-text'
import { messageOf } from '../../shell/message-of'
import { page, publish } from '../../shell/page'
import { toast } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { isMultiWayActive } from '../form-values'

/** A dictionary text. It follows the language by its key, so its content is set whole and not as a part of the template. */
const note = (key: string) => html`<p class="note" data-i18n=${key} .innerHTML=${tr(key)}></p>`

/** Delays between the cabinets of each subwoofer group of the Array project. */
export function renderDriverAlignmentPanel(): void {
  renderInto('revDriverAlignList', alignmentContent())
}

function alignmentContent() {
  const project = page.Array3D?.getRawProject()
  // Undefined while the Array view or its project is absent, empty when no group qualifies; each
  // case has its own note below. A group of a single cabinet is left out, having nothing to delay
  // against.
  const groups = project?.spk.filter(({ subgrid, elementX }) => subgrid && (elementX?.length ?? 0) > 1)
  if (!groups) return note('rev_open_array_tab_first')
  if (!groups.length) {
    return html`<p class="note">Belum ada grup sub (multi-kabinet) di desain ini — buat di tab Array > ⚙ Pengaturan desain > Sub Designer dulu.</p>`
  }
  return groups.map(
    ({ id, name, elementX = [], elementDelayMs }) => html`
      <fieldset class="cabinet-delays">
        <legend>${name}</legend>
        ${elementX.map(
          (_, cabinet) => html`
            <label class="field-inline"
              >Kabinet ${cabinet + 1}
              <input
                type="number"
                min="0"
                step="0.1"
                data-change="revApplyDriverDelay"
                data-id=${id}
                data-group=${name}
                data-cabinet=${cabinet}
                ${storedText((elementDelayMs?.[cabinet] ?? 0).toFixed(1))}
              />
              ms</label
            >
          `,
        )}
      </fieldset>
    `,
  )
}

function revApplyDriverDelay(input: HTMLInputElement): void {
  const { Array3D } = page
  if (!Array3D) {
    toast(tr('rev_array_not_ready'))
    return
  }
  const { id, group = '', cabinet } = input.dataset
  const elementIndex = Number(cabinet)
  try {
    const address = { name: group, id: Number(id), elementIndex }
    // An empty or unreadable entry counts as 0 ms.
    const { delayMs } = Array3D.setElementDelay({ ...address, delayMs: Number(input.value) || 0 })
    // Shows the delay that setElementDelay returned, which need not be the one typed. If it
    // throws, the field keeps the typed text and the toast tells why.
    input.value = delayMs.toFixed(1)
    toast(`✓ ${group} kabinet ${elementIndex + 1}: delay ${input.value}ms`)
  } catch (error) {
    toast(`⚠ ${messageOf(error)}`)
  }
}

const CORNERS = { crossoverLow: 'XO Low', crossoverHigh: 'XO High' } as const
type Corner = keyof typeof CORNERS

/** The crossover of each driver group: the same fields as in the Simulation view. */
export function renderCrossoverPanel(): void {
  // Outside multi-way mode the list is empty even if groups exist, which brings up the note.
  const groups = isMultiWayActive() ? (page.driverGroups ?? []) : []
  const rows = groups.map(
    (group, index) => html`
      <div class="crossover-row">
        <b>${group.label || `Grup ${index + 1}`}</b>
        ${(Object.keys(CORNERS) as Corner[]).map(
          corner => html`
            <label class="field-inline"
              >${CORNERS[corner]}
              <input
                type="number"
                min="0"
                step="10"
                placeholder="—"
                data-change="revApplyCrossover"
                data-index=${index}
                data-corner=${corner}
                ${storedText(group[corner])}
              />
              Hz</label
            >
          `,
        )}
      </div>
    `,
  )
  renderInto('revCrossoverList', rows.length ? rows : note('rev_mw_not_active'))
}

async function revApplyCrossover(input: HTMLInputElement): Promise<void> {
  if (!page.updateDriverGroupField) {
    toast(tr('rev_mw_not_ready'))
    return
  }
  const index = Number(input.dataset.index)
  const corner = input.dataset.corner as Corner
  const sending = page.updateDriverGroupField(index, corner, input.value, true)
  // Read after the update has been called, so that the toast can name the stored value, and before
  // the wait, so that a later change can't alter the text.
  const group = page.driverGroups?.[index]
  // As it is stored: "1.800" reads like 1800.
  const text = `✓ ${group?.label || 'Grup'} ${CORNERS[corner]}: ${group?.[corner] ?? '—'}Hz`
  // What a connected device hasn't taken is no success; Live Control tells why.
  if (sending && (await sending) === false) return
  toast(text)
}

/**
 * The data-change attributes in the templates carry the names of the two revApply functions, so a
 * new name has to be given in both places.
 */
const published = publish({
  renderDriverAlignmentPanel,
  revApplyDriverDelay,
  renderCrossoverPanel,
  revApplyCrossover,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

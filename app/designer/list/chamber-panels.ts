/*
 * Renders two panels: one where the type of each chamber is chosen, and one that shows what the
 * chamber model has made of the design. A choice is written into chambersConfig, and
 * syncToSimulation then refreshes the chamber records and starts a simulation. The summary only
 * reads the finished model, and shows either a block for each chamber or a warning with the reason
 * why the model is invalid.
 */
import { html, nothing } from 'lit-html'
import type { Chamber, ChamberTypes, InvalidChamberModel } from '../../../contract/chamber-model'
import { CHAMBER_MODEL } from '../../chambers/chamber-state'
import { isMultiWayActive } from '../../design/form-values'
import { publish } from '../../shell/page'
import { renderInto } from '../../shell/render-into'
import { acousticDivider, chambersConfig } from '../design-state'
import { syncToSimulation } from '../hand-off'
import { choice } from './fields'

/**
 * The ids are keys of chambersConfig and of the model's chambers, and have to match both; the
 * names are only shown.
 */
export const CHAMBER_NAMES = { 'chamber-a': 'Chamber A', 'chamber-b': 'Chamber B' }

const TYPE_NAMES = { sealed: 'Sealed', ported: 'Ported' }

/**
 * Typed by the error codes of the contract, so a code added there doesn't compile until it has its
 * text here.
 */
const CHAMBER_ERROR_TEXT: Record<InvalidChamberModel['error'], string> = {
  MULTIPLE_ACOUSTIC_DIVIDERS: 'More than one Acoustic Divider is not supported.',
  DIVIDER_POSITION_INVALID: 'Divider position leaves no air space on one side.',
  BRACE_CROSSES_DIVIDER: 'A structural brace crosses the Acoustic Divider.',
  CHAMBER_VOLUME_NON_POSITIVE: "A chamber's computed volume is zero or negative.",
  MISSING_OWNERSHIP: 'A driver or port has no Chamber assigned.',
  INVALID_CHAMBER_ID: 'A driver or port is assigned to an unknown chamber.',
  SEALED_CHAMBER_WITH_PORT: 'A Sealed chamber cannot own a Port.',
}

/**
 * A chamber with no stored type counts as sealed, in the choice as well as in the summary.
 */
const typeOf = (id: string): ChamberTypes[string] => chambersConfig[id] ?? 'sealed'

/** Both rows always: a type declared now waits for its divider. */
export function updateChamberTypePanel(): void {
  const rows = Object.entries(CHAMBER_NAMES).map(
    ([id, name]) => html`<label class="field-inline"><span>${name}</span>
      ${choice('Chamber type', Object.entries(TYPE_NAMES), typeOf(id), value => setChamberType(id, value))}</label>`,
  )
  renderInto('chamberTypeList', rows)
}

function setChamberType(id: string, value: string): void {
  // Any other word would make the saved project unreadable.
  if (value !== 'sealed' && value !== 'ported') return
  chambersConfig[id] = value
  // The choice is drawn from the record again before the simulation is started, so it doesn't wait
  // for the reply.
  updateChamberTypePanel()
  syncToSimulation()
}

/** Shows the chamber model and computes nothing. Driver groups have their own volumes and don't use it. */
function updateChamberSummaryPanel(): void {
  const card = document.getElementById('chamberSummaryCard')
  if (!card) return
  // An import follows the variable of its module, so this is the model as it stands at the call.
  // If there is none yet, the warning below shows UNKNOWN and no reason.
  const model = CHAMBER_MODEL
  // A hidden card is also emptied, so no figures of a former divider stay in the page.
  card.hidden = isMultiWayActive() || !acousticDivider()
  renderInto(
    'chamberSummaryPanel',
    card.hidden ? nothing : model?.valid ? model.chambers.map(block) : warning(model),
  )
}

/**
 * The type comes from chambersConfig and not from the model. A count of 0 is falsy and shows as a
 * dash, while two ports show as 2; a volume of 12.34 shows as 12.3 L.
 */
const block = ({ id, actualVb, driverIds, portIds }: Chamber) => html`<div>
  <h4>${CHAMBER_NAMES[id]}</h4>
  <dl class="rows">
    <dt>Type</dt><dd>${TYPE_NAMES[typeOf(id)]}</dd>
    <dt>Volume</dt><dd>${actualVb.toFixed(1)} L</dd>
    <dt>Driver</dt><dd>${driverIds.length || '—'}</dd>
    <dt>Port</dt><dd>${portIds.length || '—'}</dd>
  </dl>
</div>`

const warning = (model: InvalidChamberModel | undefined) => html`<div class="banner warn">
  <h4 class="warn">⚠ CHAMBER MODEL INVALID</h4>
  <p class="num">${model?.error ?? 'UNKNOWN'}</p>
  <p>${model ? whyInvalid(model) : nothing}</p>
  <p class="note">Simulation: whole-cabinet fallback (unchanged)</p>
</div>`

export const whyInvalid = (model: InvalidChamberModel) => CHAMBER_ERROR_TEXT[model.error] + detailOf(model)

/**
 * The field that a variant carries tells which detail it has. A missing list with a driver 1 and a
 * port 2 gives " (driver #1, port #2)", with the leading space that sets it off from the sentence.
 * A model with neither field adds nothing.
 */
function detailOf(model: InvalidChamberModel): string {
  if ('elementId' in model) return ` (element #${model.elementId})`
  return 'missing' in model ? ` (${model.missing.map(({ kind, id }) => `${kind} #${id}`).join(', ')})` : ''
}

const published = publish({ updateChamberTypePanel, setChamberType, updateChamberSummaryPanel })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

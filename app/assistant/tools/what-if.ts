import type { FormField } from '../../../contract/assistant/form-tools'
import type { ArgumentsOf } from '../../../contract/assistant/tools'
import type { DriverGroup } from '../../../contract/driver-group'
import type { MultiwayReply } from '../../../contract/multiway-request'
import type { Port, SimulateReply } from '../../../contract/simulation'
import { isPanel } from '../../../core/geometry/interior/panel-record'
import { given } from '../../../core/given'
import { interiorOf } from '../../chambers/chamber-state'
import { boxDims } from '../../design/box-dims'
import type { Form } from '../../design/form-values'
import { boxOf, getOpts } from '../../design/present-design'
import { simData } from '../../design/simulation'
import { driverParams, portRecord } from '../../design/simulation-request'
import { DS } from '../../designer/design-state'
import { resizedWith } from '../../designer/edits/shelf-shape'
import { stored } from '../../multiway/results/stored-result'
import { requestFor } from '../../multiway/simulation'
import { g } from '../../shell/page-helpers'
import { post } from '../../shell/server/design-server'
import { staleMultiWay, staleSingleDriver, withCaveat } from '../state/caveats'
import { multiWayComparison, singleDriverComparison } from '../state/comparison'
import { heldText } from './form-writing'
import { slotNote, whyUnread } from './idle-fields'

// Variants go to the server as the live design does, and their results are kept nowhere.

const failed = (error?: string) => `What-if simulation gagal: ${error || 'unknown error'}`

/** The form's fields for the overrides that set_box, set_port and set_dimensions take as well. */
const FIELDS = new Map<string, FormField>([
  ['type', 'boxType'],
  ['volume', 'boxVolume'],
  ['tuningFreq', 'tuningFreq'],
  ['alignment', 'alignment'],
  ['diameter', 'portDiam'],
  ['count', 'portCount'],
  ['lengthMm', 'portLengthMm'],
  ['W', 'boxW'],
  ['H', 'boxH'],
  ['D', 'boxD'],
  ['wallThick', 'wallThick'],
])

/** A misspelt override, say, is passed over without a word. */
const whySame = (live: object | null, variant: object) =>
  JSON.stringify(live) === JSON.stringify(variant)
    ? 'Hasil simulasinya persis sama dengan hasil live: varian ini tidak mengubah apa pun.'
    : undefined

/** The form as those tools would leave it. */
function variantForm(overrides: object): Form {
  const texts = new Map<string, string>()
  for (const [name, value] of Object.entries(overrides)) {
    const id = FIELDS.get(name)
    if (id) texts.set(id, heldText(id, value))
  }
  return id => texts.get(id) ?? g(id)
}

/** The designer's elements, whose panels follow a new size of the shell. */
const variantElements = (form: Form) =>
  DS.elements.map(element => ({
    ...element,
    ...(isPanel(element) && resizedWith(element, boxDims(), boxDims(form))),
  }))

/** Braces and a divider take their litres of it. */
const variantBox = (form: Form, { boxOverrides }: ArgumentsOf<'simulate_whatif'>) => ({
  ...boxOf(form, interiorOf(form, variantElements(form))),
  ...given({ internal: boxOverrides?.internal }),
})

/** Of a slot the diameter is the height, unless the model gives that by itself. The server refuses another shape. */
function variantPort(form: Form, { portOverrides }: ArgumentsOf<'simulate_whatif'>): Port {
  const { shape, widthMm, heightMm } = given(portOverrides)
  return { ...portRecord(form), ...given({ shape: shape as Port['shape'], widthMm, heightMm }) }
}

/** Why the simulated litres are others than those that were asked for. */
const whyOtherLitres = (
  asked: number | null | undefined,
  { volume, internal }: ReturnType<typeof variantBox>,
) =>
  asked == null || internal?.segments || volume === asked
    ? undefined
    : `Volume ${asked} L dihitung seperti set_box: ${volume.toFixed(1)} L bersih di belakang driver, setelah batas slider, brace dan sekat.`

export async function whatIfSingleDriver(args: ArgumentsOf<'simulate_whatif'>): Promise<string> {
  const [ofBox, ofPort] = [given(args.boxOverrides), given(args.portOverrides)]
  const ofShell = given(args.dimensionOverrides)
  const form = variantForm({ ...ofBox, ...ofPort, ...ofShell })
  const [box, port] = [variantBox(form, args), variantPort(form, args)]
  const reply = await post<SimulateReply>('/simulate', {
    driver: driverParams(id => String(args.driverOverrides?.[id] ?? g(id))),
    box,
    port,
    options: { ...getOpts(), ...ofShell },
  })
  if (!reply.success) return failed(reply.error)
  const overrides = { ...given(args.driverOverrides), ...ofBox, ...ofPort }
  const fields = Object.keys(overrides).map(name => FIELDS.get(name) ?? name)
  const caveats = [
    staleSingleDriver(),
    whyOtherLitres(ofBox.volume, box),
    reply.data.metrics.f3Note,
    slotNote(fields, port),
    whyUnread(fields, box, port) ?? whySame(simData, reply.data),
  ]
  return caveats.reduce<string>(withCaveat, singleDriverComparison(simData, reply.data))
}

export async function whatIfMultiWay(groups: DriverGroup[]): Promise<string> {
  const reply = await post<MultiwayReply>('/simulate-multiway', requestFor(groups))
  if (!reply.success) return failed(reply.error)
  const comparison = withCaveat(multiWayComparison(stored.result, reply.data), staleMultiWay())
  return withCaveat(comparison, whySame(stored.result, reply.data))
}

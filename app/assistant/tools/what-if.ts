import type { FormField } from '../../../contract/assistant/form-tools'
import type { ArgumentsOf } from '../../../contract/assistant/tools'
import type { DriverGroup } from '../../../contract/driver-group'
import type { MultiwayReply } from '../../../contract/multiway-request'
import type { SimulateReply } from '../../../contract/simulation'
import { given } from '../../../core/given'
import { interiorOf } from '../../chambers/chamber-state'
import { boxOf, getOpts, getPort, simData } from '../../design/simulation'
import { driverParams } from '../../design/simulation-request'
import { stored } from '../../multiway/results/stored-result'
import { requestFor } from '../../multiway/simulation'
import { post } from '../../shell/design-server'
import { g } from '../../shell/page-helpers'
import { staleMultiWay, staleSingleDriver, withCaveat } from '../state/caveats'
import { multiWayComparison, singleDriverComparison } from '../state/comparison'
import { heldText } from './form-writing'
import { whyUnread } from './idle-fields'

// Variants go to the server as the live design does, and their results are kept nowhere.

const failed = (error?: string) => `What-if simulation gagal: ${error || 'unknown error'}`

/** The form's fields for the members that are named otherwise. */
const FIELDS: Record<string, string> = {
  type: 'boxType',
  volume: 'boxVolume',
  diameter: 'portDiam',
  count: 'portCount',
  lengthMm: 'portLengthMm',
}

/** A misspelt override, say, is passed over without a word. */
const whySame = (live: object | null, variant: object) =>
  JSON.stringify(live) === JSON.stringify(variant)
    ? 'Hasil simulasinya persis sama dengan hasil live: varian ini tidak mengubah apa pun.'
    : undefined

/** The box that set_box and set_dimensions would make of the overrides: braces and a divider take their litres. */
function variantBox({ boxOverrides, dimensionOverrides }: ArgumentsOf<'simulate_whatif'>) {
  const { type, volume, tuningFreq, alignment, internal } = given(boxOverrides)
  const { W, H, D, wallThick } = given(dimensionOverrides)
  const entered = Object.entries(
    given({ boxType: type, boxVolume: volume, tuningFreq, alignment, boxW: W, boxH: H, boxD: D, wallThick }),
  )
  const texts = new Map(entered.map(([id, value]) => [id, heldText(id as FormField, value)]))
  const form = (id: string) => texts.get(id) ?? g(id)
  return { ...boxOf(form, interiorOf(form)), ...given({ internal }) }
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
  const box = variantBox(args)
  const port = { ...getPort(), ...ofPort }
  const reply = await post<SimulateReply>('/simulate', {
    driver: driverParams(id => String(args.driverOverrides?.[id] ?? g(id))),
    box,
    port,
    options: { ...getOpts(), ...given(args.dimensionOverrides) },
  })
  if (!reply.success) return failed(reply.error)
  const overrides = { ...given(args.driverOverrides), ...ofBox, ...ofPort }
  const fields = Object.keys(overrides).map(name => FIELDS[name] ?? name)
  const caveats = [
    staleSingleDriver(),
    whyOtherLitres(ofBox.volume, box),
    reply.data.metrics.f3Note,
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

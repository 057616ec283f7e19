import type { ArgumentsOf } from '../../../contract/assistant/tools'
import type { DriverGroup } from '../../../contract/driver-group'
import type { MultiwayReply } from '../../../contract/multiway-request'
import type { SimulateReply } from '../../../contract/simulation'
import { given } from '../../../core/given'
import { getBox, getOpts, getPort, simData } from '../../design/simulation'
import { driverParams } from '../../design/simulation-request'
import { stored } from '../../multiway/results/stored-result'
import { requestFor } from '../../multiway/simulation'
import { post } from '../../shell/design-server'
import { g } from '../../shell/page-helpers'
import { staleMultiWay, staleSingleDriver, withCaveat } from '../state/caveats'
import { multiWayComparison, singleDriverComparison } from '../state/comparison'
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

export async function whatIfSingleDriver(args: ArgumentsOf<'simulate_whatif'>): Promise<string> {
  const [ofBox, ofPort] = [given(args.boxOverrides), given(args.portOverrides)]
  const box = { ...getBox(), ...ofBox }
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
  const comparison = withCaveat(singleDriverComparison(simData, reply.data), staleSingleDriver())
  return withCaveat(comparison, whyUnread(fields, box, port) ?? whySame(simData, reply.data))
}

export async function whatIfMultiWay(groups: DriverGroup[]): Promise<string> {
  const reply = await post<MultiwayReply>('/simulate-multiway', requestFor(groups))
  if (!reply.success) return failed(reply.error)
  const comparison = withCaveat(multiWayComparison(stored.result, reply.data), staleMultiWay())
  return withCaveat(comparison, whySame(stored.result, reply.data))
}

import type { ArgumentsOf } from '../../../contract/assistant/tools'
import type { DriverGroup } from '../../../contract/driver-group'
import type { MultiwayReply } from '../../../contract/multiway-request'
import type { SimulateReply } from '../../../contract/simulation'
import { given } from '../../../core/given'
import { getBox, getOpts, getPort, simData } from '../../design/simulation'
import { driverParams } from '../../design/simulation-request'
import { groupToApiPayload } from '../../multiway/groups/payload'
import { stored } from '../../multiway/results/stored-result'
import { post } from '../../shell/design-server'
import { g } from '../../shell/page-helpers'
import { staleMultiWay, staleSingleDriver, withCaveat } from '../state/caveats'
import { multiWayComparison, singleDriverComparison } from '../state/comparison'

// Variants go to the server as the live design does, and their results are kept nowhere.

const failed = (error?: string) => `What-if simulation gagal: ${error || 'unknown error'}`

export async function whatIfSingleDriver(args: ArgumentsOf<'simulate_whatif'>): Promise<string> {
  const reply = await post<SimulateReply>('/simulate', {
    driver: driverParams(id => String(args.driverOverrides?.[id] ?? g(id))),
    box: { ...getBox(), ...given(args.boxOverrides) },
    port: { ...getPort(), ...given(args.portOverrides) },
    options: { ...getOpts(), ...given(args.dimensionOverrides) },
  })
  if (!reply.success) return failed(reply.error)
  return withCaveat(singleDriverComparison(simData, reply.data), staleSingleDriver())
}

export async function whatIfMultiWay(groups: DriverGroup[]): Promise<string> {
  const reply = await post<MultiwayReply>('/simulate-multiway', {
    groups: groups.map(groupToApiPayload),
    options: { arraySummation: true },
  })
  if (!reply.success) return failed(reply.error)
  return withCaveat(multiWayComparison(stored.result, reply.data), staleMultiWay())
}

import type { GROUP_TOOLS } from '../../../contract/assistant/group-tools'
import type { ArgumentsOf } from '../../../contract/assistant/tools'
import type { DriverGroup } from '../../../contract/driver-group'
import { sweepCardioidDelay } from '../../multiway/delay-sweep'
import { applyGeometryVolumeToGroup, loadGroupDriverPreset } from '../../multiway/editor/group-edits'
import { driverGroups } from '../../multiway/groups/driver-groups'
import { completeGroups } from '../../multiway/groups/resent-groups'
import { applyDriverGroups } from '../../multiway/replacement'
import { publish } from '../../shell/page'
import { checkedArguments } from './checked-arguments'
import type { Handlers } from './handler'
import { whatIfMultiWay, whatIfSingleDriver } from './what-if'

/** The multi-way design reads groups with fallbacks, and names what a group must not lack. */
const asGroups = (sent: unknown[]) => sent as DriverGroup[]

const indexOf = (groupLabel: string) => driverGroups.findIndex(({ label }) => label === groupLabel)

/** The groups that set_driver_groups would make of these. */
const hypothetical = (sent: unknown[]) => completeGroups(asGroups(sent), driverGroups)

const whatIf = (args: ArgumentsOf<'simulate_whatif'>) =>
  args.groups?.length ? whatIfMultiWay(hypothetical(args.groups)) : whatIfSingleDriver(args)

export const groupHandlers: Handlers<keyof typeof GROUP_TOOLS> = {
  set_driver_groups: ({ groups }) => applyDriverGroups(asGroups(groups)),

  load_group_driver_preset({ groupLabel, presetKey }) {
    if (indexOf(groupLabel) < 0) throw new Error(`Grup "${groupLabel}" tidak ditemukan`)
    return loadGroupDriverPreset(indexOf(groupLabel), presetKey)
  },

  apply_chamber_geometry_volume({ groupLabel, volumeL }) {
    if (indexOf(groupLabel) < 0) throw new Error(`Grup "${groupLabel}" tidak ditemukan.`)
    if (!volumeL || volumeL < 0) throw new Error('volumeL wajib diisi (> 0).')
    return applyGeometryVolumeToGroup(indexOf(groupLabel), volumeL)
  },

  sweep_cardioid_delay: ({ groups, targetLabel, delayValues }) =>
    sweepCardioidDelay(hypothetical(groups), targetLabel, delayValues),

  simulate_whatif: whatIf,
}

const published = publish({
  simulateWhatIf: async (args?: unknown) => whatIf(checkedArguments('simulate_whatif', args)),
})
type Published = typeof published
declare module '../../shell/page' {
  interface Page extends Published {}
}

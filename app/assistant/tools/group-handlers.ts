/*
 * Changes the driver groups for the model, or tries out variants of them. Edits of one group first
 * resolve its label to an index, while a full replacement goes ahead only if the user hasn't
 * changed the groups since they were last read. The delay sweep and the multi-way what-if work on
 * sent groups that are completed from the live ones, and don't go through applyDriverGroups. The
 * what-if is also published on the page, behind a check of its arguments.
 */
import type { GROUP_TOOLS } from '../../../contract/assistant/group-tools'
import type { ArgumentsOf } from '../../../contract/assistant/tools'
import type { DriverGroup } from '../../../contract/driver-group'
import { sweepCardioidDelay } from '../../multiway/delay-sweep'
import { applyGeometryVolumeToGroup, loadGroupDriverPreset } from '../../multiway/editor/group-edits'
import { driverGroups } from '../../multiway/groups/driver-groups'
import { completeGroups } from '../../multiway/groups/resent-groups'
import { applyDriverGroups } from '../../multiway/replacement'
import { inLanguage } from '../../shell/i18n/tr'
import { publish } from '../../shell/page'
import { hasUserChangedGroups } from '../state/read-groups'
import { checkedArguments } from './checked-arguments'
import type { Handlers } from './handler'
import { whatIfMultiWay, whatIfSingleDriver } from './what-if'

/** The multi-way design reads groups with fallbacks, and names what a group must not lack. */
const asGroups = (sent: unknown[]) => sent as DriverGroup[]

/**
 * An id wins over a label, even if a group with that label stands earlier in the list. Among equal
 * labels the first is taken, and -1 means that neither matched.
 */
function indexOf(groupLabel: string): number {
  const index = driverGroups.findIndex(({ id }) => id === groupLabel)
  return index < 0 ? driverGroups.findIndex(({ label }) => label === groupLabel) : index
}

/** The turn's snapshot tells the model not to read again. */
const CHANGED_BY_USER = {
  id: 'Pengguna sudah mengubah grup driver sejak terakhir dibaca, jadi tidak ada yang diganti. Snapshot giliran ini tidak berlaku lagi: panggil get_design_state sekarang, lalu kirim ulang semua grup dari hasilnya.',
  en: "The user has changed the driver groups since they were last read, so nothing was replaced. This turn's snapshot no longer holds: call get_design_state now, then resend all groups as it reports them.",
}

/** The groups that set_driver_groups would make of these. */
const hypothetical = (sent: unknown[]) => completeGroups(asGroups(sent), driverGroups)

/**
 * Missing or empty groups mean the single-driver variant, which reads the other overrides.
 */
const whatIf = (args: ArgumentsOf<'simulate_whatif'>) =>
  args.groups?.length ? whatIfMultiWay(hypothetical(args.groups)) : whatIfSingleDriver(args)

export const groupHandlers: Handlers<keyof typeof GROUP_TOOLS> = {
  set_driver_groups({ groups }) {
    // get_design_state notes the groups as read. Without this guard, a list based on an older
    // reading would overwrite the user's edits.
    if (hasUserChangedGroups()) throw new Error(inLanguage(CHANGED_BY_USER))
    return applyDriverGroups(asGroups(groups))
  },

  load_group_driver_preset({ groupLabel, presetKey }) {
    // Keeps an index of -1 from reaching the edit below.
    if (indexOf(groupLabel) < 0) throw new Error(`Grup "${groupLabel}" tidak ditemukan`)
    return loadGroupDriverPreset(indexOf(groupLabel), presetKey)
  },

  apply_chamber_geometry_volume({ groupLabel, volumeL }) {
    if (indexOf(groupLabel) < 0) throw new Error(`Grup "${groupLabel}" tidak ditemukan.`)
    // The first test catches 0, null, a missing value and NaN, the second negative numbers.
    if (!volumeL || volumeL < 0) throw new Error('volumeL wajib diisi (> 0).')
    return applyGeometryVolumeToGroup(indexOf(groupLabel), volumeL)
  },

  // targetLabel is handed on as sent, without the lookup by indexOf.
  sweep_cardioid_delay: ({ groups, targetLabel, delayValues }) =>
    sweepCardioidDelay(hypothetical(groups), targetLabel, delayValues),

  simulate_whatif: whatIf,
}

const published = publish({
  // Being async, it turns a throw from the argument check into a rejected promise, so a caller has
  // one way of failure to handle.
  simulateWhatIf: async (args?: unknown) => whatIf(checkedArguments('simulate_whatif', args)),
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

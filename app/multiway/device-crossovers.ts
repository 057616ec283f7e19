import type { DriverGroup } from '../../contract/driver-group'
import { isMultiWayActive } from '../design/form-values'
import { inLanguage } from '../shell/i18n/tr'
import { page, publish } from '../shell/page'
import { rebuildCards } from './editor/field-edit'
import { driverGroups } from './groups/driver-groups'
import { areFirstGroups, modeMemory, textOfDrivers } from './mode'

/** The fields of a group that a connected device follows. */
export const LIVE_LINKED_CROSSOVER_FIELDS = ['crossoverLow', 'crossoverHigh', 'crossoverOrder', 'delayMs']

/** Those of a mode that is off are no part of the cabinet, and those that it began with nobody's design yet. */
const designedGroups = () => (isMultiWayActive() && !areFirstGroups() ? driverGroups : [])

const isFollowed = () => designedGroups().length > 0 && page.__liveControlSyncGroupCrossover !== undefined

type HeldCrossover = Pick<DriverGroup, 'crossoverLow' | 'crossoverHigh' | 'crossoverOrder' | 'delayMs'>

/** Makes a design of groups in which nobody has entered anything, with what a device holds for each. */
function takeHeldCrossovers(held: HeldCrossover[]): void {
  for (const [index, { crossoverLow, crossoverHigh, ...others }] of held.entries()) {
    // An empty field in the card.
    const corners = { crossoverLow: crossoverLow || null, crossoverHigh: crossoverHigh || null }
    Object.assign(driverGroups[index], corners, others)
  }
  // Also where it holds the start values.
  modeMemory.firstGroups = ''
  modeMemory.firstDrivers = textOfDrivers()
  rebuildCards()
}

/**
 * Sends every group's crossover and delay to the device, when one is connected. Live Control tells how that went.
 *
 * @returns whether a device follows them
 */
export function sendGroupCrossovers(): boolean {
  for (const index of designedGroups().keys()) page.__liveControlSyncGroupCrossover?.(index)
  // Also without any group: rows that the design has lost must say so.
  page.__onMultiwayDataUpdated?.()
  return isFollowed()
}

const KEEPS_ITS_OWN = {
  id: 'Kontroler tetap memakai crossover-nya sendiri. Yang berbeda di desain ini menunggu "Send" di Live Control.',
  en: 'The controller keeps its own crossovers. Where this design has others, they wait for "Send" in Live Control.',
}

/** For the mode's check box, which sends nothing: a look at the other mode must not retune a running system. */
export const ownCrossoversNotice = () => (isFollowed() ? `⚠ ${inLanguage(KEEPS_ITS_OWN)}` : '')

const published = publish({
  LIVE_LINKED_CROSSOVER_FIELDS,
  designedGroups,
  takeHeldCrossovers,
  sendGroupCrossovers,
})
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

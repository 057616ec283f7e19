import { page, publish } from '../shell/page'
import { driverGroups } from './groups/driver-groups'
import { isMultiWayActive } from './mode'

/** The fields of a group that a connected device follows. */
export const LIVE_LINKED_CROSSOVER_FIELDS = ['crossoverLow', 'crossoverHigh', 'crossoverOrder', 'delayMs']

/**
 * Sends every group's crossover and delay to the device, when one is connected. Live Control tells how that went. The
 * groups of a mode that is switched off are no part of the cabinet.
 */
export function sendGroupCrossovers(): void {
  const indices = isMultiWayActive() ? driverGroups.keys() : []
  for (const index of indices) page.__liveControlSyncGroupCrossover?.(index)
  // Also without any group: rows that the design has lost must say so.
  page.__onMultiwayDataUpdated?.()
}

const published = publish({ LIVE_LINKED_CROSSOVER_FIELDS, sendGroupCrossovers })
type Published = typeof published
declare module '../shell/page' {
  interface Page extends Published {}
}

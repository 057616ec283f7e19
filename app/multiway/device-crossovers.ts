import { page, publish } from '../shell/page'
import { driverGroups } from './groups/driver-groups'

/** The fields of a group that a connected device follows. */
export const LIVE_LINKED_CROSSOVER_FIELDS = ['crossoverLow', 'crossoverHigh', 'crossoverOrder', 'delayMs']

/** Sends a group's crossover and delay to the device, when one is connected. Nobody waits for it. */
export function sendCrossover(index: number): void {
  Promise.resolve(page.__liveControlSyncGroupCrossover?.(index)).catch(error =>
    console.warn(`[Multi-way] crossover of group ${index} not sent:`, error),
  )
}

export function sendCrossovers(): void {
  for (const index of driverGroups.keys()) sendCrossover(index)
}

const published = publish({ LIVE_LINKED_CROSSOVER_FIELDS, sendGroupCrossovers: sendCrossovers })
type Published = typeof published
declare module '../shell/page' {
  interface Page extends Published {}
}

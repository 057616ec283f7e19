import type { DesignElement } from '../../contract/design-element'
import { isMultiWayActive } from '../design/form-values'
import { publish } from '../shell/page'
import { textOfGroups } from './groups/compared-groups'
import { driverGroups } from './groups/driver-groups'

/** Sets the check box without applying the mode. */
export function tickMultiWay(on: boolean): void {
  const box = document.getElementById('mwEnabled') as HTMLInputElement | null
  if (box) box.checked = on
}

/** What the mode switch remembers from one use to the next. */
export const modeMemory = {
  /** The single cabinet's driver, ports and braces as they stood when multi-way mode was entered. */
  snapshot: null as DesignElement[] | null,
  /** The ports, braces and dividers of the multi-way cabinet as they stood when that mode was left. */
  multiWaySnapshot: null as DesignElement[] | null,
  /** The mode that was applied last: it tells in which direction the check box has moved. */
  wasActive: false,
  /** From entering the mode until the single cabinet's ports and braces have been taken out. */
  isStripDue: false,
  /** The groups in which nothing was entered since the mode began with them, as text: they are no work. */
  firstGroups: '',
  /** The same without their crossovers, once these were tuned on a device. */
  firstDrivers: '',
}

/** Whether nothing was entered yet in the groups that the mode began with, nor in those that were added to them. */
export const areFirstGroups = () => textOfGroups(driverGroups) === modeMemory.firstGroups

const NO_CROSSOVER = { crossoverLow: null, crossoverHigh: null, crossoverOrder: 4, delayMs: 0 }
export const textOfDrivers = () => textOfGroups(driverGroups.map(group => ({ ...group, ...NO_CROSSOVER })))

/** Whether nothing was entered yet in those groups but what was tuned on a device. */
const areFirstDrivers = () => areFirstGroups() || textOfDrivers() === modeMemory.firstDrivers

/** Adds or removes groups, which is no entry in the others. */
export function changeGroupCount(change: () => void): void {
  const areFirst = areFirstGroups()
  change()
  if (areFirst) modeMemory.firstGroups = textOfGroups(driverGroups)
}

const published = publish({
  isMultiWayActive,
  areFirstGroups,
  areFirstDrivers,
  tickMultiWay,
  get __singleModeSnapshot() {
    return modeMemory.snapshot
  },
  set __singleModeSnapshot(elements) {
    modeMemory.snapshot = elements
  },
  get __multiModeSnapshot() {
    return modeMemory.multiWaySnapshot
  },
  set __multiModeSnapshot(elements) {
    modeMemory.multiWaySnapshot = elements
  },
  get __mwPrevActive() {
    return modeMemory.wasActive
  },
  set __mwPrevActive(active) {
    modeMemory.wasActive = active
  },
  get __mwJustEnteredMultiway() {
    return modeMemory.isStripDue
  },
  set __mwJustEnteredMultiway(due) {
    modeMemory.isStripDue = due
  },
})
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

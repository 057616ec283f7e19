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
  /** The two groups that the mode began with, as text: as long as nothing was entered there, they are no work. */
  firstGroups: '',
}

/** Whether nothing was entered yet in the groups that the mode began with. */
export const areFirstGroups = () => textOfGroups(driverGroups) === modeMemory.firstGroups

const published = publish({
  isMultiWayActive,
  areFirstGroups,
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

import { page } from '../../shell/page'

/** What a control passes on: its text, or the state of a check box. */
export type Entered = string | number | boolean | null

/** What is stored for it. A number field that was emptied, or holds no number, gives null. */
export function storedValue(entered: Entered, isNumber: boolean): Entered {
  if (!isNumber) return entered
  const number = Number.parseFloat(String(entered))
  return Number.isFinite(number) ? number : null
}

/** For an edit that changes what a card consists of; it marks the results stale too. The cards import the edits. */
export const rebuildCards = (): void => page.renderDriverGroups?.()

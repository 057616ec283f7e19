import type { SubGroup } from '../../../model/array-project'
import { redraw } from '../../redraw'
import { paintCabinetSelectionDom } from '../../select'
import { type ClickKeys, clearMultiSel, range, selection } from '../../selection'

/** Selects a range of cabinets by dragging the mouse over their buttons. `show` draws what depends on their number. */
export class CabinetSweep {
  readonly #group: SubGroup
  readonly #show: () => void
  #isArmed = false

  constructor(group: SubGroup, show: () => void) {
    this.#group = group
    this.#show = show
  }

  press(index: number, keys: ClickKeys): void {
    this.#isArmed = true
    if (keys.shiftKey || keys.ctrlKey || keys.metaKey) return
    // The numbers of another speaker's cabinets mean nothing here.
    if (selection.multiSelGroupId !== this.#group.id) clearMultiSel()
    selection.multiSelGroupId = this.#group.id
    selection.multiSelAnchor = index
  }

  enter(index: number, { buttons }: MouseEvent): void {
    // The button may have been released outside the table.
    if (buttons === 0) this.#isArmed = false
    const { multiSelGroupId, multiSelAnchor } = selection
    if (!this.#isArmed || multiSelGroupId !== this.#group.id || multiSelAnchor === null) return
    selection.multiSelCabinets = range(multiSelAnchor, index)
    selection.selCabinet = { id: this.#group.id, index }
    this.#show()
    paintCabinetSelectionDom()
  }

  release(): void {
    if (!this.#isArmed) return
    this.#isArmed = false
    redraw.markSpeakers()
    redraw.drawResp()
    if (selection.soloMode) redraw.scheduleMap()
  }
}

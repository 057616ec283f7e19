import { isPanel } from '../../core/geometry/interior/panel-record'
import { shellOf } from '../../core/geometry/shell/walls'
import { refreshChamberVolumeState } from '../chambers/chamber-state'
import { boxDims, emptySize, SIZE_FIELDS } from '../design/box-dims'
import { schedSim } from '../design/simulation'
import { page, publish } from '../shell/page'
import { DS } from './design-state'
import { applyEdit, hasCavity } from './edits/edit'
import { resizedWith } from './edits/shelf-shape'
import { showChange } from './sheets/repaint'

/** As it was entered last, or came with the project. */
let box = boxDims()

/** An opened project keeps its panels as they are. */
const noteBox = () => {
  box = boxDims()
}

/** After a new size was entered, the panels that belong to the former one follow. */
export function followBox(): void {
  // Nothing fits into a slip such as a width of 5 mm, and the next size still has to follow the last one.
  if (emptySize() || !hasCavity(boxDims()) || !shellOf(boxDims())) return
  const former = box
  noteBox()
  // The cabinet of the other mode is the same box.
  const all = [DS.elements, page.__singleModeSnapshot, page.__multiModeSnapshot].flatMap(parts => parts ?? [])
  const followers = all.filter(
    element => isPanel(element) && applyEdit(element, resizedWith(element, former, box)),
  )
  if (!followers.length) return
  refreshChamberVolumeState()
  showChange()
  schedSim()
}

for (const id of SIZE_FIELDS) {
  document.getElementById(id)?.addEventListener('change', followBox)
}

const published = publish({ noteBox })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

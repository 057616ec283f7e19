import { isPanel, thicknessOf } from '../../core/geometry/interior/panel-record'
import { refreshChamberVolumeState } from '../chambers/chamber-state'
import { boxDims } from '../design/box-dims'
import { numberIn } from '../design/form-values'
import { schedSim } from '../design/simulation'
import { page, publish } from '../shell/page'
import { g } from '../shell/page-helpers'
import { DS } from './design-state'
import { showChange } from './sheets/repaint'

/** As it was entered last, or came with the project; mm. */
let wall = boxDims().T

/** An opened project keeps its panels as they are. */
const noteWall = () => {
  wall = boxDims().T
}

/** After a new thickness was entered: panels as thick as the walls were are cut from the same board, and follow. */
export function followWall(): void {
  const entered = numberIn(g, 'wallThick')
  if (!(entered > 0)) return
  // The cabinet of the other mode has the same walls.
  const all = [DS.elements, page.__singleModeSnapshot, page.__multiModeSnapshot].flatMap(parts => parts ?? [])
  const followers = all.filter(element => isPanel(element) && thicknessOf(element) === wall)
  wall = entered
  for (const panel of followers) panel.thickMm = entered
  refreshChamberVolumeState()
  showChange()
  schedSim()
}

document.getElementById('wallThick')?.addEventListener('change', followWall)

const published = publish({ noteWall })
type Published = typeof published
declare module '../shell/page' {
  interface Page extends Published {}
}

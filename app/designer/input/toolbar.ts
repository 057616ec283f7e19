/*
 * Arms the tools that place elements and puts the view check boxes into effect. An add function
 * stores a type in the addMode of the front or the plan sheet; the next press on that sheet reads
 * it, places the element and clears it. The check boxes write into DS, after which the sheets are
 * redrawn.
 */
import { ET } from '../../../contract/design-element'
import { isPortBuilt } from '../../design/present-design'
import { tr } from '../../shell/i18n/tr'
import { publish } from '../../shell/page'
import type { View } from '../../symbols/sheet/mapping'
import { DS } from '../design-state'
import { redrawAllViews } from '../sheets/repaint'
import { setCursor, vState } from '../sheets/views'
import { showDesignerHint } from './hint'

/** The next press on that sheet places one element. Until then the mode stays armed. */
function addElementMode(type: string, view: View, hint: string): void {
  // Each sheet has its own slot: another tool for the same sheet replaces the first, while one
  // armed on the other sheet stays armed.
  vState[view].addMode = type
  setCursor(view, 'crosshair')
  showDesignerHint(hint)
}

const onFront = (type: string, what: string) =>
  addElementMode(type, 'front', `Click in FRONT CUT view to place ${what}`)
const onPlan = (type: string, what: string) =>
  addElementMode(type, 'plan', `Click in PLAN view to place ${what}`)

/** A port that the design has no use for would not be seen. */
export function addPort(): void {
  if (isPortBuilt()) onFront(ET.PORT, 'a Port')
  else {
    // A press with the port tool armed also ends up here when the design no longer has a port. The
    // tool is dropped, so that the next press can grab again.
    vState.front.addMode = null
    showDesignerHint(tr('des_no_port'))
  }
}

/** What each check box writes. */
const VIEW_OPTIONS: Record<string, (isTicked: boolean) => Partial<typeof DS>> = {
  // Snapping is kept as a step and not as a flag: ticked gives 10 mm, cleared gives 0, which the
  // arrow keys take as steps of 1 mm.
  mvSnap: isTicked => ({ snapMm: isTicked ? 10 : 0 }),
  // From here on the parameter is named after the field it fills, so ticking this box writes
  // showDims: true into DS.
  mvDims: showDims => ({ showDims }),
  mvGrid: showGrid => ({ showGrid }),
  mvWireframe2D: wireframe2D => ({ wireframe2D }),
  mvShowIds: showElementIds => ({ showElementIds }),
  mvHeatmap: showHeatmap => ({ showHeatmap }),
}

for (const [id, option] of Object.entries(VIEW_OPTIONS)) {
  const box = document.querySelector<HTMLInputElement>(`#${id}`)
  box?.addEventListener('change', () => {
    Object.assign(DS, option(box.checked))
    redrawAllViews()
  })
}

const published = publish({
  showDesignerHint,
  addElementMode,
  // Any subtype other than 'h' arms a V_SHELF, and on the plan instead of the front.
  addBrace: (subtype: string) =>
    subtype === 'h' ? onFront(ET.H_BRACE, 'H-Brace') : onPlan(ET.V_SHELF, 'V-Shelf/Partition'),
  addPort,
  addTerminal: () => onFront(ET.TERMINAL, 'a Terminal Cup'),
  addDamping: () => onPlan(ET.DAMPING, 'a Damping Zone'),
  addReflector: () => onPlan(ET.REFLECTOR, 'a Reflector Panel'),
  addHardware: () =>
    onFront(ET.HARDWARE, 'Mounting Hardware (pick kind after placing, in the Element List panel)'),
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

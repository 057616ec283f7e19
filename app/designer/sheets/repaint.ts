import { boxDims, emptySize } from '../../design/box-dims'
import { isMultiWayActive } from '../../design/form-values'
import { page, publish } from '../../shell/page'
import { afterFirstPicture } from '../../shell/timing/first-picture'
import { oncePerFrame } from '../../shell/timing/once-per-frame'
import { builtElements } from '../design-state'
import { syncToSimulation } from '../hand-off'
import { drawView } from '../painting/sheet-painter'
import { VIEW_NAMES } from './views'

/** Shows the design as it is now: on the sheets, in the cut list, in the facing field and in the element list. */
export function redrawAllViews(): void {
  afterFirstPicture(paintSheets)
  page.renderCutList?.()
  page.syncDriverFacingUI?.()
  keepListsCurrent()
}

function paintSheets(): void {
  for (const view of VIEW_NAMES) drawView(view)
}

let listed = ''

/** Drags, keys, the box's size and the markers change the lists' millimetres too. A mere hover changes none. */
function keepListsCurrent(): void {
  const now = JSON.stringify([
    builtElements(),
    boxDims(),
    emptySize(),
    isMultiWayActive() && page.driverGroups,
  ])
  if (now !== listed) {
    page.updateChangedChips?.()
    page.updateBOMPreview?.()
  }
  listed = now
}

/** A pointer reports moves faster than frames are shown. */
export const schedDragRedraw: () => void = oncePerFrame(redrawAllViews)

/** How a command without acoustic effect ends. */
export function showChange(): void {
  redrawAllViews()
  page.updateElementPanel?.()
}

/** How a command ends that changes geometry or ownership. */
export function commitChange(): void {
  showChange()
  syncToSimulation()
}

const published = publish({ redrawAllViews, schedDragRedraw })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

// The interior designer: four sheets at true scale, and the list of what stands on them.
import { isMultiWayActive } from '../design/form-values'
import '../symbols/main'
import { refreshChamberVolumeState } from '../chambers/chamber-state'
import './designer.css'
import { updateBOMPreview } from '../design/bill/bom-preview'
import { SIZE_FIELDS } from '../design/box-dims'
import { syncNetworkDucts } from '../design/network/segment-markers'
import { getBox } from '../design/present-design'
import { isStartDesign, runSimulation, simulateStartDesign } from '../design/simulation'
import { openedFile, restoreDesigner } from '../project/restore-state'
import { noteKept } from '../project/unsaved-work'
import { page, publish } from '../shell/page'
import { initDefaultElements } from './default-set'
import './driver-facing'
import { followDrivers } from './follow-drivers'
import { setupDesignerDeleteKey, setupDesignerNudgeKeys } from './input/keys'
import { setupViewInteraction } from './input/sheet-listeners'
import './input/toolbar'
import './painting/published-painters'
import { schedDragRedraw, showChange } from './sheets/repaint'
import { observeDesignerGridResize, schedFit } from './sheets/sheet-grid'
import { canvasOf, VIEW_NAMES } from './sheets/views'
import './follow-box'

// A project may have been opened while this code was on its way.
restoreDesigner(openedFile)

/** The elements of a project opened before the boot stay. A list that isn't empty is no sign of one. */
function furnish(): void {
  const simulatedLitres = getBox().volume
  const simulate = isStartDesign() ? simulateStartDesign : runSimulation
  if (openedFile.designerElements) refreshChamberVolumeState()
  else {
    initDefaultElements()
    // Entered only now, so that leaving the mode brings driver, port and brace back.
    if (isMultiWayActive()) page.toggleMultiWayMode?.()
    syncNetworkDucts()
  }
  updateBOMPreview()
  // The first simulation went out before there was a brace to take up room.
  if (!isMultiWayActive() && getBox().volume !== simulatedLitres) simulate()
  noteKept()
}

function initDesignerEditor(): void {
  if (!canvasOf('plan')) return
  furnish()
  followDrivers()
  for (const view of VIEW_NAMES) setupViewInteraction(view)
  schedFit()
  // Once more, for a layout that hadn't settled.
  setTimeout(schedFit, 400)
  showChange()
  observeDesignerGridResize()
  setupDesignerDeleteKey()
  setupDesignerNudgeKeys()
  // A size that the server refuses brings no reply, and so no repaint.
  for (const id of SIZE_FIELDS) {
    document.getElementById(id)?.addEventListener('input', schedDragRedraw)
  }
}

const published = publish({ initDesignerEditor })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

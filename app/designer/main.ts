import { updateBOMPreview } from '../design/bill/bom-preview'
import { syncNetworkDucts } from '../design/network/segment-markers'
import { isMultiWay } from '../design/simulation'
import { neighbours } from '../project/neighbours'
import { openedFile, restoreDesigner } from '../project/restore-state'
import { publish } from '../shell/page'
import { initDefaultElements } from './default-set'

// A project may have been opened while this code was on its way.
restoreDesigner(openedFile)

/** The elements of a project opened before the boot stay. A list that isn't empty is no sign of one. */
function furnish(): void {
  if (!openedFile.designerElements) {
    initDefaultElements()
    // Entered only now, so that leaving the mode brings driver, port and brace back.
    if (isMultiWay()) neighbours.toggleMultiWayMode?.()
    syncNetworkDucts()
  }
  updateBOMPreview()
}

export function initDesignerEditor(): void {
  furnish()
}

const published = publish({ initDesignerEditor })
type Published = typeof published
declare module '../shell/page' {
  interface Page extends Published {}
}

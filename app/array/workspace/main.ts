// The Array workspace, piece by piece. What needs no 3-D library stands here and works at once; all else is listed in
// main-3d.ts.
import './array.css'
import { page } from '../../shell/page'
import { painted } from '../../shell/timing/wait'
import './array-interface/main'
import './maps/coverage-maps'
import './design-file/export-design'
import './design-file/open-design'
import './inspector/main'
import './lists/main'
import './maps/map-scale'
import './polar/import-polar-file'
import { buildQuorselModel } from './project-cabinet'
import { finishSaving, undoLastChange } from './project-store'
import { redraw } from './redraw'
import './response/main'
import './scene/floating-window'
import './scene/named-views'
import './solo-mode'
import './sub-designer/composer-panel'
import './toolbar/main'
import { viewportCanvas } from './viewport-canvas'

page.QuorselSystemSync?.subscribe(() => {
  redraw.scheduleMap()
  redraw.drawResp()
  redraw.renderInsp()
})

document.getElementById('a3d-undoBtn')?.addEventListener('click', undoLastChange)
window.addEventListener('pagehide', finishSaving)

buildQuorselModel()
redraw.populateModelDropdown()
redraw.renderLists()
redraw.renderInsp()

// The 3-D library is the largest piece of the window. It comes when everything else has been painted.
if (viewportCanvas) painted().then(() => import('./main-3d'))

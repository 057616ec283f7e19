/*
 * Starts the design page: imports without a name load modules for their side effects, and once the
 * content is ready the charts are scheduled, the material card and box diagram filled and a
 * simulation begun.
 */
import './design.css'
import { onContentReady } from '../shell/start-up'
import { afterFirstPicture } from '../shell/timing/first-picture'
import './bill/bom-preview'
import { redrawBoxDiagram } from './box-diagram'
import './box-dims'
import './box-form'
import './left-rail'
import './line-array-reference/main'
import { updateMatInfo } from './material-card'
import './results/metrics-panel'
import './network/segment-editor'
import './results/panel-resonance-table'
import { initCharts } from './results/response-charts'
import { simulateStartDesign } from './simulation'

onContentReady(() => {
  afterFirstPicture(initCharts)
  updateMatInfo()
  redrawBoxDiagram()
  simulateStartDesign()
})

import './design.css'
import { onContentReady } from '../shell/start-up'
import './box-form'
import './left-rail'
import './line-array-reference-page'
import { updateFinishSug, updateMatInfo } from './material-card'
import './results/metrics-panel'
import { neighbours } from './neighbours'
import './results/panel-resonance-table'
import { initCharts } from './results/response-charts'
import { runSimulation } from './simulation'

onContentReady(() => {
  initCharts()
  updateMatInfo()
  updateFinishSug()
  neighbours.redrawBoxDiagram?.()
  runSimulation()
})

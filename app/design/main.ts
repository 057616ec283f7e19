import './design.css'
import { onContentReady } from '../shell/start-up'
import './box-form'
import './left-rail'
import { updateFinishSug, updateMatInfo } from './material-card'
import './metrics-panel'
import { neighbours } from './neighbours'
import './panel-resonance-table'
import { initCharts } from './response-charts'
import { runSimulation } from './simulation'

onContentReady(() => {
  initCharts()
  updateMatInfo()
  updateFinishSug()
  neighbours.redrawBoxDiagram?.()
  runSimulation()
})

/*
 * Starts the audio simulation and publishes its functions through the shell's page object.
 * Playback, displays, measurement files and charts are gathered into one object for `publish`, and
 * the type of the result is merged into `Page`. Other modules can thus call these functions
 * through `page` without importing them, as the measurement list does to redraw the chart
 * controls.
 */
import './audiosim.css'
import { publish } from '../shell/page'
import { onContentReady } from '../shell/start-up'
import { renderMeasurementChartControls } from './charts/analysis-card'
import { renderImpulseResponse, renderMagnitudePhase, renderTransferFunction } from './charts/analysis-charts'
import { drawLineChart } from './charts/line-chart'
import { attachPanZoom } from './charts/pan-zoom'
import { drawSpectrumLine, getAudioSimSpectrum, startSpectrumAnimation } from './displays/live-spectrum'
import { computeAudioMetrics } from './displays/metric-boxes'
import { drawPredictedSpectrum, updateSpectrumFromSim } from './displays/predicted-spectrum'
import { drawWaveform } from './displays/waveform'
import {
  deleteMeasurement,
  measurements,
  renderMeasurementList,
  replaceMeasurements,
} from './files/dataset-list'
import * as importDialog from './files/import-dialog'
import * as libraries from './libraries'
import { acceptDroppedAudio, loadAudioFile } from './playback/audio-file'
import { connectArrayAwareOutput, disconnectAllGraphNodes } from './playback/audio-graph'
import { generatePinkNoise, generateSineSweep, generateWhiteNoise } from './playback/generated-signals'
import * as player from './playback/player'
import { applyFilter, onVoicingSlider } from './playback/voicing-controls'
import { getSimF3 } from './present-design'

onContentReady(() => {
  // The upload zone must exist by now, as the `!` skips the check for null.
  acceptDroppedAudio(document.getElementById('uploadZone')!)
  setTimeout(drawPredictedSpectrum, 1000)
})

const published = publish({
  // Hearing the design
  ...player,
  loadAudioFile,
  applyFilter,
  onVoicingSlider,
  getSimF3,
  connectArrayAwareOutput,
  disconnectAllGraphNodes,
  generatePinkNoise,
  generateWhiteNoise,
  generateSineSweep,
  startSpectrumAnimation,
  drawSpectrumLine,
  drawPredictedSpectrum,
  updateSpectrumFromSim,
  drawWaveform,
  computeAudioMetrics,
  getAudioSimSpectrum,

  // Measurement files
  ...libraries,
  ...importDialog,
  // A getter, because deleting and replacing put a new array into the variable of `dataset-list`.
  // A plain property would keep the array of the moment this object was built.
  get measurements() {
    return measurements
  },
  // An imported binding can't be assigned from here, so the module that owns the list has to do
  // it.
  set measurements(datasets) {
    replaceMeasurements(datasets)
  },
  renderMeasurementList,
  deleteMeasurement,
  renderMeasurementChartControls,
  renderMagnitudePhase,
  renderTransferFunction,
  renderImpulseResponse,
  drawLineChart,
  attachPanZoom,
})
/**
 * Keeps the type of `page` in step with the object above: a function added there needs no second
 * declaration.
 */
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

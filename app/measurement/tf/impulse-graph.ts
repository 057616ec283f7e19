// The impulse response around the microphone's delay, which lies at time 0.
import { magnitudeDb } from '../../../core/signal/decibels'
import { rule } from '../../display/surface'
import { g } from '../../shell/page-helpers'
import { engineRate } from '../audio/engine'
import { atLag, impulseResponseFromH, strongestLag } from '../dsp/impulse-response'
import { TF_FFT_SIZE } from '../dsp/running-estimate'
import { delayInPlace } from '../dsp/transfer-function'
import { polarityText } from '../figures'
import { numberIn, setPressed, showText } from '../form'
import { drawCrosshair } from '../graph/crosshair'
import {
  drawLevelGrid,
  type Graph,
  plotSpan,
  type Scale,
  setupCanvas,
  strokeLine,
  strokeRestingLine,
  write,
  yWithin,
  zoomed,
} from '../graph/graph'
import { chartInk, curveInk } from '../graph/ink'
import type { MicSlot } from '../mic-slot'
import { M } from '../state'
import { isMicTfLive } from './live-tf'
import { perReading } from './per-reading'

/** The energy-time curve shows so many dB below the peak. */
const ETC_RANGE = 40
/**
 * The setting of this cache is the microphone's delay in ms. A new reading or another delay
 * computes the response again, while a change of range, scale or view only draws the same samples
 * differently.
 */
const tfImpulseDrawCache = perReading()

/**
 * Keeps the sign and the fraction: at 48000 Hz, 5 ms is 240 samples and 0.01 ms is 0.48. A caller
 * that needs a whole lag rounds it.
 */
const samplesIn = (ms: number) => (ms * engineRate()) / 1000

/**
 * The buttons hold the view themselves: heightsFor asks the ETC button at each draw, and takes the
 * linear view unless that one is pressed. Nothing is redrawn here.
 */
export function setTfIrView(mode: string): void {
  setPressed('meas-tf-irLinear', mode === 'linear')
  setPressed('meas-tf-irEtc', mode === 'etc')
}

function impulseOf({ tfLastRead: reading, delayMs }: MicSlot): Float64Array | null {
  if (!reading) return null
  return tfImpulseDrawCache(reading, delayMs, () => {
    // delayInPlace writes into the arrays it gets. The reading is also the source of the phase and
    // magnitude graph, so it is copied first.
    const [hRe, hIm] = [reading.hRe.slice(), reading.hIm.slice()]
    // The minus sign moves the response earlier by the microphone's delay, which puts a sound that
    // arrives after exactly that delay at lag 0.
    delayInPlace({ hRe, hIm }, -samplesIn(delayMs), TF_FFT_SIZE)
    return impulseResponseFromH(hRe, hIm, TF_FFT_SIZE)
  })
}

/**
 * Zero lies midway between top and bottom. The margins of 10 and 16 pixels are the same in the ETC
 * levels and the crosshair, so change them together.
 */
const amplitudeScale = ({ height }: Graph, full: number): Scale => ({
  min: -full,
  max: full,
  top: 10,
  bottom: height - 16,
})

function drawGrid(graph: Graph, rangeMs: number): void {
  const { left, right } = plotSpan(graph.width)
  // Drawn at a full scale of 1 whatever the curve uses, so the three lines are the top, the middle
  // and the bottom of the plot.
  drawLevelGrid(graph, { left, right }, amplitudeScale(graph, 1), [-1, 0, 1])
  for (const share of [-1, -0.5, 0, 0.5, 1]) {
    // A share of -1 falls on the left edge, 0 on the middle and 1 on the right edge; 0.5 lies
    // three quarters of the way across.
    const x = left + ((right - left) * (share + 1)) / 2
    graph.pen.fillStyle = chartInk(0.1)
    rule(graph, x, 10, graph.height - 26, true)
    // Zoomed in, whole milliseconds would give several lines the same label.
    write(graph, (share * rangeMs).toFixed(rangeMs < 5 ? 1 : 0), x, graph.height - 4, { align: 'center' })
  }
}

/** Where a sample is drawn, in the chosen view and scale. */
function heightsFor(graph: Graph, peak: number): (sample: number) => number {
  if (document.getElementById('meas-tf-irEtc')?.ariaPressed === 'true') {
    // The peak touches the top: one at -6 dB gives a scale from -46 to -6 dB.
    const levels = {
      min: magnitudeDb(peak) - ETC_RANGE,
      max: magnitudeDb(peak),
      top: 10,
      bottom: graph.height - 16,
    }
    // A level has no sign, so this view can't show polarity as the linear one does.
    return sample => yWithin(levels, magnitudeDb(Math.abs(sample)))
  }
  // An empty field or 0 scales to the peak itself. The floor of 1e-9 keeps the scale from having
  // no height when every sample is 0.
  const amplitudes = amplitudeScale(graph, Number(g('meas-tf-irScale')) || Math.max(peak, 1e-9))
  return sample => yWithin(amplitudes, sample)
}

/** Through every sample: at one sample a pixel, a peak that is one sample wide could fall between two pixels. */
function drawResponse(graph: Graph, mic: MicSlot, impulse: Float64Array, rangeMs: number): void {
  const { left, right } = plotSpan(graph.width)
  // The peak is sought within the shown range, so zooming in can choose another one, and with it
  // another automatic scale and status text.
  const peakLag = strongestLag(impulse, Math.ceil(samplesIn(rangeMs)))
  const peak = Math.abs(atLag(impulse, peakLag))
  const heightOf = heightsFor(graph, peak)
  // Rounded down so that no point falls outside the plot. At 44100 Hz, 5 ms is 220.5 samples: 441
  // points from lag -220 to 220, the first just inside the left edge.
  const reach = Math.floor(samplesIn(rangeMs))
  const x = (i: number) => left + ((right - left) * (1 + (i - reach) / samplesIn(rangeMs))) / 2
  const stroke = { colour: curveInk('mic', 0.9), width: 1 }
  strokeLine(graph, 2 * reach + 1, x, i => heightOf(atLag(impulse, i - reach)), stroke)

  // The peak's time counts from the compensated delay: lag 24 at 48000 Hz reads 0.50 ms, and 0.00
  // means that the peak lies at the delay in use.
  const facts = [
    `IR  ${mic.label}`,
    isMicTfLive(mic) ? 'live' : 'IR terakhir (beku)',
    `Kompensasi ${mic.delayMs.toFixed(2)}ms`,
    `Puncak relatif ${(peakLag / samplesIn(1)).toFixed(2)}ms`,
    `${magnitudeDb(peak).toFixed(1)}dB`,
    `polaritas ${mic.arrivalUnknown ? '—' : polarityText(mic.polarity)}`,
  ]
  showText('meas-tf-irStatus', facts.join(' · '))
}

function drawRest(graph: Graph, mic: MicSlot): void {
  const { pen } = graph
  const middle = yWithin(amplitudeScale(graph, 1), 0)
  const { left, right } = plotSpan(graph.width)
  strokeRestingLine(graph, middle, curveInk('mic', 0.35))
  pen.fillStyle = curveInk('mic', 0.6)
  pen.beginPath()
  pen.arc((left + right) / 2, middle, 2.5, 0, 2 * Math.PI)
  pen.fill()
  showText('meas-tf-irStatus', `IR — ${mic.label} · belum ada data`)
}

export function drawTfIr(mic: MicSlot): void {
  const graph = setupCanvas('meas-tf-irCanvas')
  if (!graph) return
  // This is half the width: the plot runs from -rangeMs to rangeMs.
  const rangeMs = zoomed(numberIn('meas-tf-irRange', 20), M.tfIrXZoom)
  const isZoomed = Math.abs(M.tfIrXZoom - 1) > 0.001
  showText('meas-tf-irZoomLabel', isZoomed ? `Rentang ±${rangeMs.toFixed(rangeMs < 10 ? 1 : 0)} ms` : '')
  drawGrid(graph, rangeMs)
  // Fetched once, so that the curve and the crosshair's readout speak of the same samples.
  const impulse = impulseOf(mic)
  if (impulse) drawResponse(graph, mic, impulse, rangeMs)
  else drawRest(graph, mic)

  const readout = (x: number) => {
    const { left, right } = plotSpan(graph.width)
    // The inverse of the curve's x: with a range of 20 ms, three quarters of the way across is (2
    // * 0.75 - 1) * 20 = 10 ms.
    const ms = ((2 * (x - left)) / (right - left) - 1) * rangeMs
    if (!impulse) return [`${ms.toFixed(2)} ms`, 'Belum ada data']
    const sample = atLag(impulse, Math.round(samplesIn(ms)))
    return [`${ms.toFixed(2)} ms`, `${sample.toFixed(3)} (${magnitudeDb(Math.abs(sample)).toFixed(1)}dB)`]
  }
  drawCrosshair(graph, readout, 10, graph.height - 16)
}

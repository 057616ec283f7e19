import { drawFrequencyGrid, OCTAVE_LINES } from '../../../display/frequency-axis'
import { fitCanvasToDisplay, isLaidOut, rule, type Surface } from '../../../display/surface'
import { fitting, setFont } from '../../../display/text/faces'
import { cssVar } from '../../../shell/css-var'
import type { ArrayMic } from '../../model/array-project'
import { preparedPowerResponse, preparedResponse, RF } from '../../model/prediction/response-curve'
import { ELS } from '../active-speakers'
import { P } from '../project-store'
import {
  axisOf,
  drawnTrace,
  hasLegendRow,
  type ResponseGraph,
  responseGraph,
  STEP_DB,
  xOf,
  yOf,
} from './response-graph'

export const plotCanvas = document.getElementById('a3d-resp') as HTMLCanvasElement

/** What the last drawing showed, for the readout under the pointer; null without a microphone. */
export let respGraph: ResponseGraph | null = null

let prepared: { setup: string; responses: ReturnType<typeof preparedResponse>[] } | undefined

/** Coherent and power sum. They outlive the drawing, so that the next one computes only the speakers that changed. */
function responsesAt({ x, y, z }: ArrayMic) {
  const { walls } = P
  const setup = JSON.stringify([x, y, z, walls])
  if (prepared?.setup !== setup) {
    const responses = [preparedResponse, preparedPowerResponse].map(prepare => prepare([x, y, z], { walls }))
    prepared = { setup, responses }
  }
  return prepared.responses
}

/** Predicts and draws the response at a microphone. Returns false while the card isn't shown. */
export function drawPlot(mic: ArrayMic | undefined): boolean {
  if (!isLaidOut(plotCanvas)) return false
  const surface = fitCanvasToDisplay(plotCanvas)
  const { pen, width: w, height: h } = surface
  respGraph = null
  pen.lineJoin = 'round'
  pen.textBaseline = 'middle'
  if (mic) {
    const traces = P.traces.filter(({ visible }) => visible).map(drawnTrace)
    const [coh, pw] = responsesAt(mic).map(response => response(ELS))
    respGraph = responseGraph({ w, h }, coh, pw, traces)
    drawGrid(surface, respGraph)
    drawCurves(surface, respGraph)
    drawHeading(surface, respGraph, mic.name)
  } else {
    const hint = 'Tambahkan mikrofon untuk melihat respons frekuensi di titik itu.'
    setFont(pen, 12)
    pen.fillStyle = cssVar('--t2')
    pen.fillText(hint, 14, 40, w - 28)
  }
  return true
}

function drawGrid(surface: Surface, graph: ResponseGraph): void {
  const { pen } = surface
  const { L, R, T, B, top, bot } = graph
  const [line, text] = [cssVar('--border'), cssVar('--t2')]
  const below = B + 12
  setFont(pen, 12)
  drawFrequencyGrid(surface, axisOf(graph), {
    lines: OCTAVE_LINES,
    top: T,
    bottom: B,
    labelY: below,
    lineColour: line,
    labelColour: text,
  })
  pen.fillStyle = text
  pen.textAlign = 'right'
  pen.fillText('Hz', L - 6, below)
  for (let level = bot; level <= top; level += STEP_DB) {
    const y = yOf(graph, level)
    pen.fillStyle = line
    rule(surface, L, y, R - L)
    pen.fillStyle = text
    // The uppermost figure keeps clear of the heading.
    pen.fillText(String(level), L - 6, Math.max(T + 4, y))
  }
}

/** The coherent curve lies on top. */
function drawCurves({ pen }: Surface, graph: ResponseGraph): void {
  const draw = (curve: readonly number[], color: string, width: number, dashes: number[]) => {
    pen.beginPath()
    for (const [i, f] of RF.entries()) pen.lineTo(xOf(graph, f), yOf(graph, curve[i]))
    pen.strokeStyle = color
    pen.lineWidth = width
    pen.setLineDash(dashes)
    pen.stroke()
  }
  draw(graph.pw, cssVar('--t2'), 1.5, [4, 4])
  for (const { curve, color } of graph.visTraces) draw(curve, color, 1.3, [2, 2])
  draw(graph.coh, cssVar('--accent'), 2, [])
}

const LEGEND = [
  { text: 'Koheren (live)', color: '--accent' },
  { text: 'Daya (garis putus)', color: '--t2' },
]
const GAP = 12
/** Of the heading's row: close to the upper edge, clear of the highest level's figure. */
const MIDDLE = 9

/** Title and legend, left of the button that lies over the row. */
function drawHeading(surface: Surface, graph: ResponseGraph, micName: string): void {
  const { R, T } = graph
  const { pen } = surface
  const button = document.getElementById('a3d-autoFixBtn')
  const end = (button?.offsetLeft ?? R) - GAP
  const start = 10
  pen.textAlign = 'left'
  setFont(pen, 12)
  const widths = LEGEND.map(({ text }) => pen.measureText(text).width)
  const width = widths.reduce((sum, width) => sum + width, GAP)

  const titleFor = (name: string) => `Respons di mikrofon "${name}", dB SPL`
  const setTitleFont = (size: number) => setFont(pen, size, 600)
  const sizeWithin = (room: number) =>
    [13, 12, 11, 10].find(size => {
      setTitleFont(size)
      return pen.measureText(titleFor(micName)).width <= room
    })
  // The title gets smaller before the legend leaves its side, and before the name is cut.
  const besideLegend = sizeWithin(end - start - 2 * GAP - width)
  setTitleFont(besideLegend ?? sizeWithin(end - start) ?? 10)
  pen.fillStyle = cssVar('--t1')
  pen.fillText(fitting(micName, pen, end - start, titleFor), start, MIDDLE)

  setFont(pen, 12)
  // Without room beside the title it stands below, or in the plot, where the treble leaves the most.
  const fits = besideLegend !== undefined
  let x = (fits ? end : R - 6) - width
  const y = fits ? MIDDLE : hasLegendRow(graph) ? T - MIDDLE : T + 12
  if (!fits) {
    pen.fillStyle = cssVar('--bg1')
    pen.fillRect(x - 6, y - 9, width + 12, 18)
  }
  for (const [i, { text, color }] of LEGEND.entries()) {
    pen.fillStyle = cssVar(color)
    pen.fillText(text, x, y)
    x += widths[i] + GAP
  }
}

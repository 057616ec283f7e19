/*
 * Draws a crosshair and a small box of levels at the pointer, on a canvas of its own above the
 * response plot. The pointer listeners store the position and call the drawing; it is exported
 * too, for a redraw without a pointer event. One frequency is worked out from the pointer's x and
 * handed to both the crosshair and the readings, so the dot and the figures agree.
 */
import type { Point } from '../../../../core/geometry/outline'
import { clamp, rounded } from '../../../../core/numbers'
import { fitCanvasToDisplay, isLaidOut, type Surface } from '../../../display/surface'
import { setFont } from '../../../display/text/faces'
import { cssVar } from '../../../shell/css-var'
import { dB } from './decibels'
import { plotCanvas, respGraph } from './plot'
import { frequencyAt, type ResponseGraph, responseAtFrequency, yOf } from './response-graph'

/** Lies over the plot, which so stays as it is while the pointer moves. */
const respHoverCanvas = document.querySelector<HTMLCanvasElement>('.a3d-respHover')!

/** Where the pointer is over the plot, in CSS pixels. */
let respHover: Point | null = null

plotCanvas.addEventListener('pointermove', ({ offsetX, offsetY }) => {
  respHover = { x: offsetX, y: offsetY }
  drawResponseHover()
})
plotCanvas.addEventListener('pointerleave', () => {
  respHover = null
  drawResponseHover()
})

/** Reads the drawn curves under the pointer; nothing is predicted for it. */
export function drawResponseHover(): void {
  if (!isLaidOut(respHoverCanvas)) return
  // Comes before the exits below: when the pointer has left, this is the only step that touches
  // the canvas.
  const surface = fitCanvasToDisplay(respHoverCanvas)
  if (!respGraph || !respHover) return
  const { x, y } = respHover
  const { L, R, T, B } = respGraph
  // The margins around the plot give no reading. On a canvas of 652 × 212 the pointer must be
  // within x 40 to 640 and y 22 to 190.
  if (x < L || x > R || y < T || y > B) return
  const frequency = frequencyAt(respGraph, x)
  drawCrosshair(surface, respGraph, respHover, frequency)
  drawReadings(surface, respGraph, respHover, frequency)
}

function drawCrosshair({ pen }: Surface, graph: ResponseGraph, { x, y }: Point, frequency: number): void {
  pen.beginPath()
  pen.moveTo(x, graph.T)
  pen.lineTo(x, graph.B)
  pen.moveTo(graph.L, y)
  pen.lineTo(graph.R, y)
  pen.strokeStyle = cssVar('--t2')
  pen.setLineDash([4, 3])
  pen.stroke()

  pen.beginPath()
  // The dot sits on the coherent curve, not at the pointer's height. Where nothing sounds, `yOf`
  // puts it on the lower edge.
  pen.arc(x, yOf(graph, responseAtFrequency(graph.coh, frequency)), 3.5, 0, 2 * Math.PI)
  pen.fillStyle = cssVar('--accent')
  pen.fill()
  pen.strokeStyle = '#fff'
  // The dashes would otherwise stay on the pen, for this ring and for the box that `drawReadings`
  // strokes next.
  pen.setLineDash([])
  pen.stroke()
}

const ROW = 16
const TRACES_READ = 3

function drawReadings(surface: Surface, graph: ResponseGraph, pointer: Point, frequency: number): void {
  const { pen } = surface
  const rows = [
    { label: 'Koheren', color: cssVar('--accent'), curve: graph.coh },
    { label: 'Daya', color: cssVar('--t2'), curve: graph.pw },
    ...graph.visTraces.slice(0, TRACES_READ),
  ].map(({ label, color, curve }) => ({
    color,
    text: `${label.length > 18 ? `${label.slice(0, 17)}…` : label}: ${dB(responseAtFrequency(curve, frequency))}`,
  }))
  // Must precede the measuring, which goes by the pen's current font.
  setFont(pen, 11)
  const widest = Math.max(...rows.map(({ text }) => pen.measureText(text).width))
  const w = clamp(widest + 20, 132, 190)
  const h = ROW * rows.length + 27
  const { x, y } = placeBeside(pointer, w, h, graph)

  pen.beginPath()
  pen.roundRect(x, y, w, h, 5)
  pen.fillStyle = cssVar('--bg2')
  pen.fill()
  pen.strokeStyle = cssVar('--border2')
  pen.stroke()

  pen.textBaseline = 'middle'
  for (const [i, { color, text }] of rows.entries()) {
    const middle = y + 30 + ROW * i
    pen.beginPath()
    pen.arc(x + 9, middle, 2.5, 0, 2 * Math.PI)
    pen.fillStyle = color
    pen.fill()
    pen.fillStyle = cssVar('--t1')
    pen.fillText(text, x + 16, middle, w - 20)
  }
  setFont(pen, 11, 600)
  pen.fillText(frequencyText(frequency), x + 7, y + 13)
}

const BESIDE = 12
const MARGIN = 4

/** Right below the pointer, on its other side where there is no room, and always within the plot's canvas. */
function placeBeside({ x, y }: Point, w: number, h: number, graph: ResponseGraph): Point {
  // With a canvas 652 wide and a box of 150, a pointer at x = 500 would need 662 of the 648 there
  // are, so the box starts at 500 − 12 − 150 = 338.
  const toTheRight = x + BESIDE + w <= graph.w - MARGIN
  const below = y + BESIDE + h <= graph.B
  // The outer maximum wins when a box is larger than the room: it then starts at the margin and
  // runs over the far edge.
  const within = (start: number, length: number, room: number) =>
    Math.max(MARGIN, Math.min(room - MARGIN - length, start))
  return {
    x: within(toTheRight ? x + BESIDE : x - BESIDE - w, w, graph.w),
    y: within(below ? y + BESIDE : y - BESIDE - h, h, graph.h),
  }
}

/** "63 Hz", "1.25 kHz", "12.5 kHz" */
function frequencyText(frequency: number): string {
  if (frequency < 1000) return `${Math.round(frequency)} Hz`
  return `${rounded(frequency / 1000, frequency < 10_000 ? 2 : 1)} kHz`
}

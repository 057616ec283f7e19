import type { ChartArea, Plugin } from 'chart.js'
import { clamp } from '../../../core/numbers'
import { type Pen, strokeSegments } from '../../display/ink'
import { type Hold, nearest, type Pointer, pointOn, takeHold } from '../../display/pointer'
import { setFont } from '../../display/text/faces'
import { writeClear } from '../../display/text/lettering'
import { page, publish } from '../../shell/page'
import { show } from '../../shell/page-helpers'
import { fontScale } from '../../shell/theme'
import { showCorners } from '../editor/corner-fields'
import { driverGroups } from '../groups/driver-groups'
import { combined } from './chart-slot'
import { type CrossoverPoint, crossoverPoints } from './crossover-points'

/** A line is caught up to 8 px away, that distance included. */
const REACH = 8 + 1e-9

let isEnabled: boolean = page.__mwDragXoEnabled ?? false
/** Its corners are those of the press: one that the line only passes isn't taken along. */
let dragged: CrossoverPoint | null = null
/** The press that holds the line, and what the line's corners were before it came. */
let grip: { pointerId: number; hold: Hold; corners: (number | null)[] } | null = null

const toggle = document.getElementById('mwXoDragToggle') as HTMLInputElement | null
const getCrossoverDragPoints = (): CrossoverPoint[] => crossoverPoints(driverGroups)

export const xoDragLinesPlugin: Plugin<'line'> = {
  id: 'xoDragLines',
  afterDraw({ ctx: pen, chartArea, scales, width }) {
    if (!isEnabled) return
    const lines = getCrossoverDragPoints()
      .map(({ freq }) => ({ freq, x: scales.x.getPixelForValue(freq) }))
      .filter(({ x }) => x >= chartArea.left && x <= chartArea.right)
    pen.save()
    for (const line of lines) drawLine(pen, chartArea, line)
    labelLines(pen, { ...chartArea, right: width }, lines)
    pen.restore()
  },
}

interface Line {
  freq: number
  x: number
}

const isDragged = ({ freq }: Line) => dragged && Math.round(dragged.freq) === Math.round(freq)
const colourOf = (line: Line) => (isDragged(line) ? '#ff3366' : '#2dd4bf')

function drawLine(pen: Pen, { top, bottom }: ChartArea, line: Line): void {
  const look = { color: colourOf(line), width: isDragged(line) ? 2.5 : 2, dash: [5, 3] }
  strokeSegments(pen, [[line.x, top, line.x, bottom]], look)
}

/** To the right of its line where the canvas has room, and a row lower where its neighbour's label is in the way. */
function labelLines(pen: Pen, { top, right }: ChartArea, lines: Line[]): void {
  setFont(pen, 11)
  const rowEnds: number[] = []
  for (const line of lines.toSorted((a, b) => a.x - b.x)) {
    const text = `${Math.round(line.freq)}Hz`
    const { width } = pen.measureText(text)
    const left = line.x + 4 + width > right ? line.x - 4 - width : line.x + 4
    const free = rowEnds.findIndex(end => end < left)
    const row = free < 0 ? rowEnds.length : free
    rowEnds[row] = left + width + 4
    pen.fillStyle = colourOf(line)
    writeClear(pen, text, left, top + 14 * fontScale() * (row + 1))
  }
}

function showDragMode(): void {
  if (toggle) toggle.checked = isEnabled
  const { canvas } = combined
  if (!canvas) return
  canvas.style.cursor = isEnabled ? 'ew-resize' : 'default'
  canvas.style.touchAction = isEnabled ? 'pan-y' : ''
}

function setDragMode(enabled: boolean): void {
  isEnabled = enabled
  showDragMode()
  combined.chart?.draw()
}

/** The toggle appears with the first chart. */
export function ensureXoDragToggle(): void {
  show('mwXoDragLabel', true)
  showDragMode()
}

/** They ask for the chart each time, so a drag goes on when a result replaces it. */
export function ensureXoDragListeners(): void {
  const { canvas } = combined
  if (!canvas || canvas.dataset.xoDragBound) return
  canvas.dataset.xoDragBound = '1'
  canvas.addEventListener('pointerdown', press)
  // Only the mouse's own event can keep the drag from selecting text.
  canvas.addEventListener('mousedown', event => dragged && event.preventDefault())
  window.addEventListener('pointermove', move)
  window.addEventListener('pointerup', release)
  window.addEventListener('pointercancel', putBack)
}

const pointOnChart = (pointer: Pointer) =>
  combined.chart && pointOn(combined.chart.canvas, combined.chart, pointer)

function press(event: PointerEvent): void {
  const { chart } = combined
  if (!isEnabled || !chart || event.button !== 0 || !event.isPrimary) return
  const { x, y } = pointOnChart(event)!
  if (y < chart.chartArea.top || y > chart.chartArea.bottom) return
  const placeOf = ({ freq }: CrossoverPoint) => ({ x: chart.scales.x.getPixelForValue(freq), y })
  // Of two lines as near the later one is caught.
  dragged = nearest(getCrossoverDragPoints().reverse(), placeOf, { x, y }, REACH)
  const corners = dragged?.refs.map(({ idx, field }) => driverGroups[idx][field])
  const hold = dragged && takeHold(placeOf(dragged), event, pointOnChart)
  grip = hold && corners ? { pointerId: event.pointerId, hold, corners } : null
  chart.draw()
}

function move(event: PointerEvent): void {
  const { chart } = combined
  if (!dragged || !chart || event.pointerId !== grip?.pointerId) return
  const to = grip.hold(event)
  const freq = to && chart.scales.x.getValueForPixel(to.x)
  if (!freq || !Number.isFinite(freq)) return
  const hertz = clamp(Math.round(freq), 20, 19_000)
  dragged.freq = hertz
  setCorners(dragged, () => hertz)
}

function setCorners({ refs }: CrossoverPoint, hertzOf: (ref: number) => number | null): void {
  for (const [i, { idx, field }] of refs.entries()) {
    if (driverGroups[idx]) driverGroups[idx][field] = hertzOf(i)
    showCorners(idx)
  }
  combined.chart?.draw()
  page.markMultiwayResultsStale?.()
}

/** The browser has taken the finger for scrolling. That is no edit, and must not retune a connected device. */
function putBack({ pointerId }: PointerEvent): void {
  if (!dragged || pointerId !== grip?.pointerId) return
  const [point, { corners }] = [dragged, grip]
  dragged = null
  setCorners(point, ref => corners[ref])
}

/** Written once more as an edit, which a connected device follows. */
function release(event: PointerEvent): void {
  if (!dragged || event.pointerId !== grip?.pointerId) return
  const { freq, refs } = dragged
  dragged = null
  for (const { idx, field } of grip.hold(event) ? refs : [])
    page.updateDriverGroupField?.(idx, field, freq, true)
  page.renderCrossoverPanel?.()
  combined.chart?.draw()
}

toggle?.addEventListener('change', () => setDragMode(toggle.checked))

const published = publish({
  get __mwDragXoEnabled(): boolean {
    return isEnabled
  },
  set __mwDragXoEnabled(enabled) {
    setDragMode(enabled)
  },
  get __mwXoDragState() {
    return dragged
  },
  getCrossoverDragPoints,
  xoDragLinesPlugin,
  ensureXoDragToggle,
  ensureXoDragListeners,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

import type { Plugin } from 'chart.js'
import { clamp } from '../../../core/numbers'
import { setFont } from '../../display/faces'
import { nearest, pointOn } from '../../display/pointer'
import { page, publish } from '../../shell/page'
import { show } from '../../shell/page-helpers'
import { showCorners } from '../editor/corner-fields'
import { driverGroups } from '../groups/driver-groups'
import { combined } from './chart-slot'
import { type CrossoverPoint, crossoverPoints } from './crossover-points'

/** A line is caught up to 8 px away, that distance included. */
const REACH = 8 + 1e-9

let isEnabled: boolean = page.__mwDragXoEnabled ?? false
/** Its corners are those of the press: one that the line only passes isn't taken along. */
let dragged: CrossoverPoint | null = null
/** The pointer that holds the line, and what the line's corners were before it came. */
let grip: { pointerId: number; corners: (number | null)[] } | null = null

const toggle = document.getElementById('mwXoDragToggle') as HTMLInputElement | null
const getCrossoverDragPoints = (): CrossoverPoint[] => crossoverPoints(driverGroups)

export const xoDragLinesPlugin: Plugin<'line'> = {
  id: 'xoDragLines',
  afterDraw({ ctx: pen, chartArea, scales }) {
    if (!isEnabled) return
    pen.save()
    pen.setLineDash([5, 3])
    setFont(pen, 11)
    for (const { freq } of getCrossoverDragPoints()) {
      const x = scales.x.getPixelForValue(freq)
      if (x < chartArea.left || x > chartArea.right) continue
      const isDragged = dragged && Math.round(dragged.freq) === Math.round(freq)
      pen.strokeStyle = pen.fillStyle = isDragged ? '#ff3366' : '#2dd4bf'
      pen.lineWidth = isDragged ? 2.5 : 2
      pen.beginPath()
      pen.moveTo(x, chartArea.top)
      pen.lineTo(x, chartArea.bottom)
      pen.stroke()
      pen.fillText(`${Math.round(freq)}Hz`, x + 4, chartArea.top + 12)
    }
    pen.restore()
  },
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

function press(event: PointerEvent): void {
  const { chart } = combined
  if (!isEnabled || !chart || event.button !== 0 || !event.isPrimary) return
  const { x, y } = pointOn(chart.canvas, chart, event)
  if (y < chart.chartArea.top || y > chart.chartArea.bottom) return
  const placeOf = ({ freq }: CrossoverPoint) => ({ x: chart.scales.x.getPixelForValue(freq), y })
  // Of two lines as near the later one is caught.
  dragged = nearest(getCrossoverDragPoints().reverse(), placeOf, { x, y }, REACH)
  const corners = dragged?.refs.map(({ idx, field }) => driverGroups[idx][field])
  grip = corners ? { pointerId: event.pointerId, corners } : null
  chart.draw()
}

function move(event: PointerEvent): void {
  const { chart } = combined
  if (!dragged || !chart || event.pointerId !== grip?.pointerId) return
  const freq = chart.scales.x.getValueForPixel(pointOn(chart.canvas, chart, event).x)
  if (freq === undefined || !Number.isFinite(freq)) return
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
function release({ pointerId }: PointerEvent): void {
  if (!dragged || pointerId !== grip?.pointerId) return
  const { freq, refs } = dragged
  dragged = null
  for (const { idx, field } of refs) page.updateDriverGroupField?.(idx, field, freq, true)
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
type Published = typeof published
declare module '../../shell/page' {
  interface Page extends Published {}
}

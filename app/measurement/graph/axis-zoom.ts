// Zoom along one axis of a graph, by a drag with the right button or by two fingers.
import { clamp } from '../../../core/numbers'
import { M, PANELS } from '../state'
import { onRightDrag } from './right-drag'

/**
 * Turns right-button drags and two-finger pinches into zoom factors kept in the shared state M.
 * ZOOMS ties a canvas id to the factor it controls; each canvas gets its own drag, while the touch
 * listeners sit once on the workspace and look the canvas up by its id. Both gestures scale the
 * factor they began with, so rounding does not build up from move to move.
 */
interface Zoom {
  /** The time axis zooms sideways, a level axis upwards. */
  isTime?: boolean
  get(): number
  set(factor: number): void
}

const zoomIn = <Key extends string>(record: Partial<Record<Key, number>>, key: Key): Zoom => ({
  // A factor not yet set counts as 1, no zoom.
  get: () => record[key] ?? 1,
  set(factor) {
    record[key] = clamp(factor, 0.25, 16)
  },
})

/**
 * Both EQ level graphs share one factor, so zooming either zooms the other.
 */
const ZOOMS: Record<string, Zoom> = {
  ...Object.fromEntries(PANELS.map(panel => [`meas-rta-canvas-${panel}`, zoomIn(M.rtaYZoom, panel)])),
  'meas-tf-canvas': zoomIn(M, 'tfMagYZoom'),
  'meas-tf-irCanvas': { ...zoomIn(M, 'tfIrXZoom'), isTime: true },
  'meas-xover-canvas': zoomIn(M, 'xoverYZoom'),
  'meas-eq-canvasBefore': zoomIn(M, 'eqYZoom'),
  'meas-eq-canvasAfter': zoomIn(M, 'eqYZoom'),
}

function markGesture(isGoing: boolean, isSideways = false): void {
  document.body.classList.toggle('meas-axis-zoom-dragging', isGoing)
  document.body.classList.toggle('meas-axis-zoom-x', isSideways)
}

function zoomByDrag(canvas: HTMLElement, zoom: Zoom): void {
  onRightDrag(canvas, () => {
    const from = zoom.get()
    markGesture(true, zoom.isTime)
    return {
      // Exponential, so equal distances multiply by equal factors and dragging back restores the
      // start. An `up` of 58 about doubles the zoom (e^0.696); the fine mode needs about 173.
      move: ({ right, up, isFine }) =>
        zoom.set(from * Math.exp((zoom.isTime ? right : up) * (isFine ? 0.004 : 0.012))),
      end: () => markGesture(false),
    }
  })
}

const spread = ([a, b]: TouchList) => Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY)

/** One finger is left to the page, which scrolls by it. */
function zoomByPinch(area: HTMLElement): void {
  let pinch: { zoom: Zoom; from: number; distance: number } | null = null
  const end = () => {
    if (pinch) markGesture(false)
    pinch = null
  }
  const begin = (event: TouchEvent) => {
    // A third finger also arrives here and so ends the pinch.
    end()
    const zoom = ZOOMS[(event.target as Element).id]
    if (!zoom || event.touches.length !== 2) return
    event.preventDefault()
    // The 1 avoids a division by zero when both fingers report the same place.
    pinch = { zoom, from: zoom.get(), distance: spread(event.touches) || 1 }
    markGesture(true)
  }
  const move = (event: TouchEvent) => {
    if (!pinch || event.touches.length !== 2) return
    event.preventDefault()
    // From a factor of 2, spreading the fingers from 100 to 150 px gives 3.
    pinch.zoom.set((pinch.from * spread(event.touches)) / pinch.distance)
  }
  // preventDefault has no effect in a passive listener, and the page would scroll or zoom along.
  area.addEventListener('touchstart', begin, { passive: false })
  area.addEventListener('touchmove', move, { passive: false })
  area.addEventListener('touchend', end)
  area.addEventListener('touchcancel', end)
}

export function initGraphAxisZoom(): void {
  for (const [id, zoom] of Object.entries(ZOOMS)) {
    const canvas = document.getElementById(id)
    if (canvas) zoomByDrag(canvas, zoom)
  }
  const workspace = document.getElementById('meas-root')
  if (workspace) zoomByPinch(workspace)
}

import { panned, type Viewport, wholeRange, zoomed } from './viewport'

/** What the latest render left with a canvas. Canvases that move together hold the same viewport. */
interface Chart {
  viewport: Viewport
  redraw: () => void
}

const charts = new WeakMap<HTMLCanvasElement, Chart>()

export const viewportOf = (canvas: HTMLCanvasElement) => charts.get(canvas)?.viewport ?? wholeRange()

/** Some browsers count a wheel step in lines. */
const LINE_PX = 33

/** Wheel, drag and double-click call this `redraw` from now on. Without `sharedVp` the canvas keeps its viewport. */
export function attachPanZoom(canvas: HTMLCanvasElement, redraw: () => void, sharedVp?: Viewport): void {
  if (!charts.has(canvas)) listenTo(canvas)
  charts.set(canvas, { viewport: sharedVp ?? viewportOf(canvas), redraw })
}

function listenTo(canvas: HTMLCanvasElement): void {
  canvas.title = 'Scroll untuk zoom, drag untuk geser, dobel-klik untuk reset'
  const change = (next: (viewport: Viewport) => Viewport) => {
    const { viewport, redraw } = charts.get(canvas)!
    Object.assign(viewport, next(viewport))
    redraw()
  }
  const shareAt = ({ clientX }: MouseEvent) => {
    const { left, width } = canvas.getBoundingClientRect()
    return (clientX - left) / (width || 1)
  }

  const onWheel = (event: WheelEvent) => {
    event.preventDefault()
    const wheelPx = event.deltaY * (event.deltaMode === event.DOM_DELTA_PIXEL ? 1 : LINE_PX)
    change(viewport => zoomed(viewport, shareAt(event), wheelPx))
  }
  canvas.addEventListener('wheel', onWheel, { passive: false })
  canvas.addEventListener('dblclick', () => change(wholeRange))

  let drag: { pointerId: number; at: number } | undefined
  canvas.addEventListener('pointerdown', event => {
    if (event.button === 0) drag = { pointerId: event.pointerId, at: shareAt(event) }
  })
  window.addEventListener('pointermove', event => {
    if (!drag || drag.pointerId !== event.pointerId) return
    const moved = shareAt(event) - drag.at
    drag.at += moved
    change(viewport => panned(viewport, moved))
  })
  for (const end of ['pointerup', 'pointercancel']) {
    window.addEventListener(end, () => {
      drag = undefined
    })
  }
}

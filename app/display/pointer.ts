import type { Point } from '../../core/geometry/outline'

/** A mouse event or a touch. */
export interface Pointer {
  clientX: number
  clientY: number
  /** 0 is the main one; a touch has none. */
  button?: number
}

/** A drag begins so far from its press, px on the screen. */
const DRAG_PX = 3

/** Whether the pointer has left the spot of its press: then it drags, and doesn't just slip in a click. */
export const hasLeft = (press: Pointer, now: Pointer) =>
  Math.hypot(now.clientX - press.clientX, now.clientY - press.clientY) >= DRAG_PX

/** Where the pointer is on a canvas, in the units in which the canvas is `width` by `height`. */
export function pointOn(
  canvas: Element,
  { width, height }: { width: number; height: number },
  pointer: Pointer,
): Point {
  const shown = canvas.getBoundingClientRect()
  return {
    x: ((pointer.clientX - shown.left) * width) / shown.width,
    y: ((pointer.clientY - shown.top) * height) / shown.height,
  }
}

/** Where the pointer is in an SVG drawing's own units, however that is scaled and centred; null while it has no size. */
export function pointInDrawing(drawing: SVGSVGElement, pointer: Pointer): Point | null {
  const fit = drawing.getScreenCTM()
  if (!fit?.a || !fit.d || drawing.clientWidth === 0) return null
  return { x: (pointer.clientX - fit.e) / fit.a, y: (pointer.clientY - fit.f) / fit.d }
}

/** The nearest of `items` closer than `reach` pixels to a point; of two as near the earlier one. */
export function nearest<T>(
  items: readonly T[],
  place: (item: T) => Point,
  point: Point,
  reach: number,
): T | null {
  let found: T | null = null
  let least = reach
  for (const item of items) {
    const at = place(item)
    const distance = Math.hypot(at.x - point.x, at.y - point.y)
    if (distance < least) [found, least] = [item, distance]
  }
  return found
}

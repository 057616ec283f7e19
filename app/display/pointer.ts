import type { Point } from '../../core/geometry/outline'

/** A mouse event or a touch. */
export interface Pointer {
  clientX: number
  clientY: number
  /** 0 is the main one; a touch has none. */
  button?: number
}

/** So far a click may slip, px on the screen. */
const SLIP_PX = 4

/** Whether the pointer has left the spot of its press: then it drags, and doesn't just slip in a click. */
export const hasLeft = (press: Pointer, now: Pointer) =>
  Math.hypot(now.clientX - press.clientX, now.clientY - press.clientY) > SLIP_PX

/** Where a held thing goes with the pointer. Null while that may still be a click. */
export type Hold = (now: Pointer) => Point | null

/** Takes hold of a thing, which then keeps its distance from the pointer. `placeOf` gives a pointer's place in the thing's own units. */
export function takeHold(thing: Point, press: Pointer, placeOf: (pointer: Pointer) => Point | null): Hold {
  const from = placeOf(press)
  let hasMoved = false
  return now => {
    hasMoved ||= hasLeft(press, now)
    const to = hasMoved && placeOf(now)
    return from && to ? { x: thing.x + to.x - from.x, y: thing.y + to.y - from.y } : null
  }
}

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

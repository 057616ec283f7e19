/*
 * Finds what lies under a point of a sheet: a handle of the selected element, or the body of a
 * visible one. Positions are in canvas px, so a pointer goes through getCanvasPos first. Three
 * finders built by finderOf look for hole, corner and span handles; handleUnder chooses among
 * their hits and returns the grab that a press writes into vState, with the cursor to show for it.
 */
import type { DesignElement } from '../../../contract/design-element'
import type { Point } from '../../../core/geometry/outline'
import { type Pointer, pointOn } from '../../display/pointer'
import { publish } from '../../shell/page'
import { handleAt, type SpanHandle } from '../../symbols/handles'
import { getCornerHandles, getHoleHandles, getSpanHandles } from '../../symbols/registry'
import { type GeomCtx, geomCtxOf, type View } from '../../symbols/sheet/mapping'
import { DS, visibleElements } from '../design-state'
import { elementAt, isPreciseMarkerType } from '../sheets/hit-test'
import { canvasOf, type HandleHit, type NO_GRAB, presentSheet } from '../sheets/views'

/** In the canvas's own pixels, of which a dense display has two for one. */
export const getCanvasPos = (canvas: HTMLCanvasElement, point: Pointer): Point =>
  pointOn(canvas, canvas, point)

/** Nine display pixels, in canvas px. */
function handleHitTolerancePx(canvas: HTMLCanvasElement | null): number {
  const shown = canvas?.getBoundingClientRect().width
  // A canvas 1600 px wide that is shown 800 wide gives 9 * 1600 / 800 = 18. A hidden one is shown
  // 0 wide and would divide by zero, so it gets the plain 9.
  return canvas && shown ? (9 * canvas.width) / shown : 9
}

/**
 * The common shape of the three registry lookups: one finder serves them all, and each hit keeps
 * its own type of handle.
 */
type HandlesOf<Handle> = (type: string, el: DesignElement, view: View, geomCtx: GeomCtx) => Handle[]

/** Only the selected element offers handles, and only while it is seen. */
const finderOf =
  <Handle extends Point>(handlesOf: HandlesOf<Handle>) =>
  (view: View, pos: Point): HandleHit<Handle> | null => {
    const el = visibleElements().find(({ id }) => id === DS.selected)
    if (!el) return null
    const handles = handlesOf(el.type, el, view, geomCtxOf(presentSheet(view), el, true))
    const handle = handleAt(handles, pos, handleHitTolerancePx(canvasOf(view)))
    return handle ? { el, handle } : null
  }

const findHoleHandleAt = finderOf(getHoleHandles)
const findCornerHandleAt = finderOf(getCornerHandles)
const findSpanHandleAt = finderOf(getSpanHandles)

export const findHitElement = (view: View, pos: Point) =>
  elementAt(presentSheet(view), visibleElements(), pos)

const SPAN_CURSORS: Record<SpanHandle['axis'], string> = {
  x: 'ew-resize',
  y: 'ns-resize',
  rotate: 'grab',
  freepoint: 'move',
  rotlen: 'nesw-resize',
}

/** The handle that a press would grab, and the cursor that says so. A hole goes before an edge that isn't hit squarely. */
export function handleUnder(
  view: View,
  pos: Point,
): { grab: Partial<typeof NO_GRAB>; cursor: string } | undefined {
  // Both are looked up before either is chosen, since a hole handle and a span handle can be
  // within reach of the same press.
  const resizingHole = findHoleHandleAt(view, pos)
  const resizingHandle = findSpanHandleAt(view, pos)
  const near = [resizingHole, resizingHandle].flatMap(hit => hit?.handle ?? [])
  // The offset from the handle to the press, which dragTo takes off again: pressed at x 52 on a
  // handle at 50, the grip is 2.
  const gripBy = ({ handle }: HandleHit<Point>) => ({ x: pos.x - handle.x, y: pos.y - handle.y })
  // Both hits are already within reach, so handleAt gets no limit here and only has to choose
  // between them. It is given the handle objects themselves, so identity tells which one won. A
  // hole that loses falls through to the corner and then to the span.
  if (resizingHole && handleAt(near, pos, Infinity) === resizingHole.handle) {
    const { rangeXLo, rangeXHi } = resizingHole.handle
    // A range without width leaves the hole no way to go sideways, and the cursor shows up and
    // down only.
    const cursor = rangeXLo === rangeXHi ? 'ns-resize' : 'move'
    return { grab: { resizingHole, grip: gripBy(resizingHole) }, cursor }
  }
  // A corner goes before a span handle even if that one is nearer, because only the hole and the
  // span were weighed against each other.
  const resizingCorner = findCornerHandleAt(view, pos)
  if (resizingCorner) return { grab: { resizingCorner, grip: gripBy(resizingCorner) }, cursor: 'move' }
  if (!resizingHandle) return undefined
  // An axis that the table doesn't know gets the up-and-down cursor.
  const cursor = SPAN_CURSORS[resizingHandle.handle.axis] ?? SPAN_CURSORS.y
  return { grab: { resizingHandle, grip: gripBy(resizingHandle) }, cursor }
}

const published = publish({
  getCanvasPos,
  handleHitTolerancePx,
  findHoleHandleAt,
  findCornerHandleAt,
  findSpanHandleAt,
  findHitElement,
  isPreciseMarkerType,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

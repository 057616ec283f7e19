import { type Axis, type Place, SHARE_FIELD } from '../../../core/geometry/interior/element-place'
import type { Rect } from '../../../core/geometry/outline'
import { type GeomCtx, scaleOf, toCanvas, type View } from '../sheet/mapping'

/** A straight port along one of the cabinet's axes. */
export interface Tube {
  place: Place
  axis: Axis
  /** mm */
  width: number
  height: number
  length: number
}

/** Which of the cabinet's axes runs along the screen's x, and which along its y. A view looks along the third. */
const VIEW_AXES: Partial<Record<View, Record<'x' | 'y', Axis>>> = {
  front: { x: 'x', y: 'y' },
  back: { x: 'x', y: 'y' },
  plan: { x: 'x', y: 'z' },
  side: { x: 'z', y: 'y' },
}

/** A tube seen from its side, px. */
export interface TubeShape {
  /** The screen's axis along which it lies. */
  along: 'x' | 'y'
  body: Rect
  /** What of it lies beyond the far wall, if that can be seen. */
  overshoot?: Rect
}

/** The tube runs from the anchor away from the nearer wall. Undefined where the sheet looks down its bore. */
export function tubeGeom(tube: Tube, geomCtx: Omit<GeomCtx, 'isSel'>): TubeShape | undefined {
  const axes = VIEW_AXES[geomCtx.view]
  const along = (['x', 'y'] as const).find(onScreen => axes?.[onScreen] === tube.axis)
  if (!axes || !along) return undefined
  const { pt } = geomCtx
  const scale = scaleOf(geomCtx)
  const across = axes[along === 'x' ? 'y' : 'x'] === 'y' ? tube.height : tube.width
  const radius = Math.max(6, (across / 2) * scale)
  const length = tube.length * scale
  const [toFirstWall, toSecondWall] = [0, 1].map(
    share => toCanvas(geomCtx, { ...tube.place, [SHARE_FIELD[tube.axis]]: share })[along] - pt[along],
  )
  // Midway between the walls rounding must not decide: the one at 0 is then the port's own.
  const toFarWall = Math.abs(toFirstWall) <= Math.abs(toSecondWall) + 1e-6 ? toSecondWall : toFirstWall

  /** The piece between two distances from the anchor. */
  const piece = (from: number, to: number): Rect => {
    const start = pt[along] + (toFarWall < 0 ? -to : from)
    return along === 'x'
      ? { x: start, y: pt.y - radius, w: to - from, h: 2 * radius }
      : { x: pt.x - radius, y: start, w: 2 * radius, h: to - from }
  }
  const room = Math.abs(toFarWall)
  return { along, body: piece(0, length), overshoot: length - room > 0.5 ? piece(room, length) : undefined }
}

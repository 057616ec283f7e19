import { type DesignElement, ET } from '../../../contract/design-element'
import { toDegrees } from '../../../core/geometry/angles'
import {
  type Axis,
  LENGTH_FIELD,
  type Place,
  SHARE_FIELD,
} from '../../../core/geometry/interior/element-place'
import { anchorOf, isTransverse } from '../../../core/geometry/interior/panel-record'
import { atWall } from '../../../core/geometry/interior/whole-divider'
import type { Point } from '../../../core/geometry/outline'
import { clamp } from '../../../core/numbers'
import type {
  CornerHandle,
  EndHandle,
  FaceRanges,
  HoleHandle,
  SpanHandle,
  TurnedEndHandle,
} from '../../symbols/handles'
import { type Sheet, sharesRect, toCanvas, toNorm } from '../../symbols/sheet/mapping'
import type { Edit } from './edit'
import {
  insideWalls,
  keptWhole,
  withCorner,
  withPlanPoints,
  withPlanPointsMoved,
  withTightEndsAtWalls,
} from './shelf-shape'
import { axisOfField, halfOf, middleOf, spanAbout } from './span'

// What one move of the pointer makes of the element that it holds. Positions are canvas px.

/** A share on the millimetre grid that starts at the inner wall. */
export function snapped(share: number, sizeMm: number, snapMm: number): number {
  if (!snapMm || !sizeMm) return share
  const step = snapMm / sizeMm
  return Math.round(share / step) * step
}

/**
 * Where a drag that began at `from` takes a coordinate on the grid. The grid starts at a wall, so a slip of the hand
 * would take a driver off the centre line, and often no line of the grid would bring it back.
 */
function dragged(from: number, to: number, sizeMm: number, snapMm: number): number {
  if (Math.abs(to - from) * sizeMm < snapMm / 2) return from
  return Math.abs(to - 0.5) * sizeMm <= snapMm / 2 ? 0.5 : insideWalls(snapped(to, sizeMm, snapMm))
}

const GROUP_KINDS: string[] = [ET.GROUP_DRIVER, ET.GROUP_PORT, ET.GROUP_DUCT, ET.GROUP_HORN]

const isLateral = (element: DesignElement) => element.type === ET.V_SHELF && !isTransverse(element)

/** A marker moves only when it has a driver group to write the move to. */
const isPinned = ({ fixed, groupMarker, type, groupIndex }: DesignElement) =>
  fixed && groupMarker && !(GROUP_KINDS.includes(type) && typeof groupIndex === 'number')

/** How far from its anchor an element is taken hold of. A drag keeps that distance. */
export function gripOn(element: DesignElement, sheet: Sheet, press: Point): Point {
  const anchor = anchorOf(element)
  // The plan moves a lateral shelf by the middle of its depth pair.
  const isByPair = sheet.view === 'plan' && isLateral(element) && !element.planPoints
  const held = toCanvas(sheet, isByPair ? { ...anchor, nz: middleOf(element, 'z') } : anchor)
  return { x: press.x - held.x, y: press.y - held.y }
}

const CUT_INTO_PANELS: string[] = [ET.DRIVER, ET.GROUP_DRIVER, ET.PORT, ET.GROUP_PORT, ET.TERMINAL]

/** What is cut into a panel and is brought to the baffle or the back is in it. */
function inItsPanel({ type }: DesignElement, nz: number): number {
  if (!CUT_INTO_PANELS.includes(type)) return nz
  return nz === insideWalls(0) ? 0 : nz === insideWalls(1) ? 1 : nz
}

/** Takes the anchor from where the drag began to a point. Only the plan moves a shelf across its own plane. */
export function bodyDragged(
  element: DesignElement,
  sheet: Sheet,
  pointer: Point,
  snapMm: number,
  start: Place = anchorOf(element),
): Edit | undefined {
  if (isPinned(element)) return undefined
  const { view, bd } = sheet
  const to = toNorm(sheet, pointer)
  const onGrid = (axis: Axis) =>
    dragged(start[SHARE_FIELD[axis]], to[SHARE_FIELD[axis]], bd[LENGTH_FIELD[axis]], snapMm)
  const [nx, ny, nz] = [onGrid('x'), onGrid('y'), inItsPanel(element, onGrid('z'))]
  const isShelf = element.type === ET.V_SHELF
  const runsDeep = isLateral(element)

  if (view === 'side') return isShelf && !runsDeep ? { ny } : { nz, ny }
  if (view !== 'plan') return isShelf ? { ny } : { nx, ny }
  if (!runsDeep) return { nx, nz }
  const at = anchorOf(element)
  const moved = element.planPoints
    ? withPlanPointsMoved(element.planPoints, to.nx - at.nx, to.nz - at.nz)
    : { nx, ...spanAbout('z', to.nz, halfOf(element, 'z')) }
  return { ...moved, ...keptWhole({ ...element, ...moved }, bd, snapMm) }
}

/** The pointer's share of a handle's range under this name. A range without length leaves the field alone. */
const shareAs = (field: string, px: number, lo: number, hi: number) =>
  lo === hi ? {} : { [field]: clamp((px - lo) / (hi - lo), 0, 1) }

const placeOnFace = (across: 'nx' | 'nz', face: FaceRanges, { x, y }: Point) => ({
  ...shareAs(across, x, face.rangeXLo, face.rangeXHi),
  ...shareAs('ny', y, face.rangeYLo, face.rangeYHi),
})

export function spanHandleDragged(
  panel: DesignElement,
  handle: SpanHandle,
  sheet: Sheet,
  pointer: Point,
): Edit | undefined {
  switch (handle.axis) {
    case 'rotate':
      return { angleDeg: toDegrees(Math.atan2(handle.pivotX - pointer.x, pointer.y - handle.pivotY)) }
    case 'freepoint': {
      if (!panel.planPoints) return undefined
      const { nx, nz } = toNorm(sheet, pointer)
      const { p1, p2 } = panel.planPoints
      return handle.point === 'p1' ? withPlanPoints({ nx, nz }, p2) : withPlanPoints(p1, { nx, nz })
    }
    case 'rotlen': {
      const moved = turnedEndDragged(handle, sheet, pointer)
      return { ...moved, ...withTightEndsAtWalls({ ...panel, ...moved }, sheet.bd) }
    }
    default:
      return endDragged(panel, handle, pointer)
  }
}

function endDragged(panel: DesignElement, handle: EndHandle, pointer: Point): Edit {
  const { axis, axisField, rangeLo, rangeHi } = handle
  if (rangeLo === rangeHi) return {}
  const px = axis === 'x' ? pointer.x : pointer.y
  const end = { [axisField]: clamp(atWall((px - rangeLo) / (rangeHi - rangeLo)), 0, 1) }
  const carriesAnchor = isLateral(panel) && axisOfField(axisField) === 'z'
  return carriesAnchor ? { ...end, nz: middleOf({ ...panel, ...end }, 'z') } : end
}

/** The end slides along the panel's line; the other end and the angle stay. */
function turnedEndDragged(
  { anchorX, anchorY, angleRad, dir }: TurnedEndHandle,
  sheet: Sheet,
  pointer: Point,
): Edit {
  const along = { x: -dir * Math.sin(angleRad), y: dir * Math.cos(angleRad) }
  const half = ((pointer.x - anchorX) * along.x + (pointer.y - anchorY) * along.y) / 2
  const centre = toNorm(sheet, { x: anchorX + half * along.x, y: anchorY + half * along.y })
  return { nx: centre.nx, ...spanAbout('z', centre.nz, half / sharesRect(sheet).h) }
}

export const cornerDragged = (shelf: DesignElement, handle: CornerHandle, pointer: Point) =>
  withCorner(shelf, handle.corner, placeOnFace('nz', handle, pointer))

export const holeDragged = ({ holes = [] }: DesignElement, handle: HoleHandle, pointer: Point): Edit => ({
  holes: holes.map((hole, i) =>
    i === handle.holeIdx ? { ...hole, ...placeOnFace('nx', handle, pointer) } : hole,
  ),
})

import type { BoxDims } from '../../../contract/box-dims'
import type { DesignElement, PlanPoint } from '../../../contract/design-element'
import { cavityIn } from '../../../core/geometry/interior/cavity'
import { type Axis, placeOf, SHARE_FIELD, storedSpan } from '../../../core/geometry/interior/element-place'
import { CORNER_NAMES, freeEndsOf, thicknessOf, turnOf } from '../../../core/geometry/interior/panel-record'
import { TOUCHES } from '../../../core/geometry/interior/plan-line'
import { endsInPlan, lateralStrip } from '../../../core/geometry/interior/shelf-in-plan'
import {
  closedGaps,
  gapsToWalls,
  isTight,
  type Run as Line,
} from '../../../core/geometry/interior/whole-divider'
import { depthInside } from '../../../core/geometry/outline'
import { shellOf } from '../../../core/geometry/shell/walls'
import { clamp, mean, sum } from '../../../core/numbers'
import { spansFully } from '../../chambers/dividers'
import { type Edit, hasCavity } from './edit'
import { axisOfField, endsAbout, halfOf, lengthAxisOf, middleOf, shareOf, spanAbout } from './span'

export type CornerKey = (typeof CORNER_NAMES)[number]

/** Keeps an anchor off the walls. */
export const insideWalls = (share: number) => clamp(share, 0.02, 0.98)

/** What replaces a shelf's depth pair, if it has free ends. */
const freeDepthOf = (shelf: DesignElement, axis: Axis) =>
  axis === 'z' && freeEndsOf(shelf) ? shelf.planPoints : undefined

/** From where to where a shelf runs, as its chip shows it. */
export function shownSpan(shelf: DesignElement, axis: Axis): [start: number, end: number] {
  const free = freeDepthOf(shelf, axis)
  return free ? [free.p1.nz, free.p2.nz] : storedSpan(shelf, axis)
}

/** One end of a span in millimetres from the inner wall. The anchor follows, so that a press finds the panel. */
export function withSpanEnd(shelf: DesignElement, field: string, mm: number, bd: BoxDims): Edit | undefined {
  const axis = axisOfField(field)
  const share = axis && shareOf(mm, axis, bd)
  if (!axis || share === undefined) return undefined
  const free = freeDepthOf(shelf, axis)
  if (free) {
    const moved = field === 'spanNzStart' ? 'p1' : 'p2'
    return { planPoints: { ...free, [moved]: { ...free[moved], nz: share } } }
  }
  return { [field]: share, [SHARE_FIELD[axis]]: middleOf({ ...shelf, [field]: share }, axis) }
}

/** The height at which the anchor of a shelf with free corners belongs. */
export function syncVShelfNyFromCorners({ corners, ny }: DesignElement): number {
  const heights = CORNER_NAMES.map(key => corners?.[key]?.ny).filter(height => typeof height === 'number')
  return heights.length ? mean(heights) : ny
}

export function withCorner(
  shelf: DesignElement,
  key: CornerKey,
  place: { nz?: number; ny?: number },
): Edit | undefined {
  if (!shelf.corners?.[key]) return undefined
  const corners = { ...shelf.corners, [key]: { ...shelf.corners[key], ...place } }
  return { corners, ny: syncVShelfNyFromCorners({ ...shelf, corners }) }
}

/** Free corners start on the rectangle, which stays stored beneath them. */
export function withCornersToggled(shelf: DesignElement): Edit {
  if (shelf.corners) return { corners: null, ny: middleOf(shelf, 'y') }
  const [front, back] = storedSpan(shelf, 'z')
  const [low, high] = storedSpan(shelf, 'y')
  const at = (nz: number, ny: number) => ({ nz, ny })
  return { corners: { c1: at(front, low), c2: at(back, low), c3: at(back, high), c4: at(front, high) } }
}

/** Free ends start on the line that the plan shows, which stays stored beneath them. */
export function withPlanFreeToggled(shelf: DesignElement, bd: BoxDims): Edit | undefined {
  if (shelf.planPoints) return { planPoints: null }
  if (!hasCavity(bd)) return undefined
  const [p1, p2] = endsInPlan(shelf, bd).map(({ x, y }) => ({ nx: x / bd.iW, nz: y / bd.iD }))
  return { planPoints: { p1, p2 } }
}

/** Front and side sheets draw a free shelf at `nx`. */
export const withPlanPoints = (p1: PlanPoint, p2: PlanPoint): Edit => ({
  planPoints: { p1, p2 },
  nx: (p1.nx + p2.nx) / 2,
})

export function withPlanPointsMoved(
  { p1, p2 }: Record<'p1' | 'p2', PlanPoint>,
  dnx: number,
  dnz: number,
): Edit {
  const moved = ({ nx, nz }: PlanPoint) => ({ nx: nx + dnx, nz: nz + dnz })
  return withPlanPoints(moved(p1), moved(p2))
}

/** Where a lateral shelf runs in plan, mm. */
interface Run extends Line {
  /** By how much its start and its end miss the wall; below 0 they run into it. */
  gaps: [atStart: number, atEnd: number]
}

/** Nothing for a shelf whose line misses the rectangular footprint. */
function runOf(shelf: DesignElement, bd: BoxDims): Run | undefined {
  if (!hasCavity(bd)) return undefined
  const { pivot: centre, length, radians } = lateralStrip(shelf, bd)
  const line = { centre, along: { x: -Math.sin(radians), y: Math.cos(radians) }, length }
  const gaps = gapsToWalls(line, bd)
  return gaps && { ...line, gaps }
}

/** Whether a divider closes its chamber, within the limits of the straight chamber calculator. */
export function isFullSpan(shelf: DesignElement, bd: BoxDims): boolean {
  const run = turnOf(shelf) ? runOf({ ...shelf, planPoints: null }, bd) : undefined
  const reaches = run
    ? run.gaps.every(gap => isTight(gap, run.length, run.gaps))
    : spansFully(shelf, lengthAxisOf(shelf))
  return reaches && spansFully(shelf, 'y')
}

/** A turned shelf made as long as its line runs inside the rectangular footprint; nothing when it misses that. */
export function extendedToWalls(shelf: DesignElement, bd: BoxDims): Edit | undefined {
  const run = runOf({ ...shelf, planPoints: null }, bd)
  return run && lengthenedBy(run.gaps, run, bd)
}

/** The same for an end that already counts as tight. It is meant to meet its wall, and would be cut short unnoticed. */
export function withTightEndsAtWalls(shelf: DesignElement, bd: BoxDims): Edit | undefined {
  const run = runOf(shelf, bd)
  const [atStart, atEnd] = run ? closedGaps(run.gaps, run.length) : [0, 0]
  return run && (atStart || atEnd) ? lengthenedBy([atStart, atEnd], run, bd) : undefined
}

function lengthenedBy([atStart, atEnd]: Run['gaps'], { centre, along, length }: Run, bd: BoxDims): Edit {
  const shift = (atEnd - atStart) / 2
  return {
    nx: (centre.x + shift * along.x) / bd.iW,
    ...spanAbout('z', (centre.y + shift * along.y) / bd.iD, (length + atStart + atEnd) / 2 / bd.iD),
  }
}

/**
 * What a new size of the box makes of a panel: one as thick as the walls were is cut from the same board, and a turned
 * one, whose length is a share of the depth, is fitted between the walls again.
 */
export function resizedWith(panel: DesignElement, former: BoxDims, bd: BoxDims): Edit | undefined {
  const isSameBoard = former.T !== bd.T && thicknessOf(panel) === former.T
  const isOtherPlan = former.iW !== bd.iW || former.iD !== bd.iD
  const refit = isOtherPlan && turnOf(panel) && !freeEndsOf(panel) ? refitted(panel, former, bd) : undefined
  return isSameBoard || refit ? { ...(isSameBoard && { thickMm: bd.T }), ...refit } : undefined
}

/** Both ends keep their share of the way from wall to wall, so that the former size brings the former panel back. */
function refitted(shelf: DesignElement, former: BoxDims, bd: BoxDims): Edit | undefined {
  const run = runOf(shelf, former)
  const line = run && { ...sameLine(run, former, bd), length: 0 }
  const footprint = line && gapsToWalls(line, bd)
  if (!run || !footprint) return undefined
  const [was, is] = [waysToWalls(run, former), waysToWalls(line, bd)]
  if (!(sum(was) > 0 && sum(is) > 0)) return undefined
  const [toStart, toEnd] = was.map((way, i) => {
    const missing = way - run.length / 2
    // The walls of a taper or a nose stand inside the footprint, and trim what reaches them.
    return missing < TOUCHES ? footprint[i] : is[i] - (missing * sum(is)) / sum(was)
  })
  return lengthenedBy([toStart, toEnd], { ...line, gaps: footprint }, bd)
}

/** A line of the same turn, as far from the box's middle in proportion. */
function sameLine({ centre, along }: Line, former: BoxDims, bd: BoxDims): Pick<Line, 'centre' | 'along'> {
  const reach = ({ iW, iD }: BoxDims) => Math.abs(along.y) * iW + Math.abs(along.x) * iD
  const aside = (centre.x - former.iW / 2) * along.y - (centre.y - former.iD / 2) * along.x
  const off = (aside * reach(bd)) / reach(former)
  return { centre: { x: bd.iW / 2 + off * along.y, y: bd.iD / 2 - off * along.x }, along }
}

/** How far it is from a line's centre to the walls before and behind it, mm. */
function waysToWalls({ centre, along }: Pick<Line, 'centre' | 'along'>, bd: BoxDims): number[] {
  const shell = shellOf(bd)
  const walls = shell ? cavityIn(shell, bd).walls : []
  const ways = (sign: number) =>
    walls.map(wall => {
      const approach = sign * (wall.x * along.x + wall.y * along.y)
      return approach > 1e-9 ? depthInside(wall, centre) / approach : Infinity
    })
  return [-1, 1].map(sign => Math.min(...ways(sign)))
}

/**
 * A shelf as long as its way from wall to wall, pushed back between them when a drag has let it slip along itself. By
 * so little that it still counts as tight, nobody would notice; but it would be cut short. Nor does a step of the grid
 * count: that alone moves a turned shelf along itself.
 */
export function keptWhole(shelf: DesignElement, bd: BoxDims, gridMm: number): Edit | undefined {
  const run = runOf(shelf, bd)
  if (!run || sum(run.gaps) > TOUCHES) return undefined
  const slip = Math.max(0, run.gaps[0]) - Math.max(0, run.gaps[1])
  if (slip === 0 || !(Math.abs(slip) <= gridMm || isTight(Math.abs(slip), run.length, run.gaps)))
    return undefined
  return nudged(shelf, (-slip * run.along.x) / bd.iW, (-slip * run.along.y) / bd.iD)
}

/** From wall to wall and from floor to ceiling. A turned shelf stays turned. */
export function withFullSpan(shelf: DesignElement, bd: BoxDims): Edit {
  const length = lengthAxisOf(shelf)
  return {
    corners: null,
    ...(turnOf(shelf) ? extendedToWalls(shelf, bd) : spanAbout(length, 0.5, 0.5)),
    ...spanAbout('y', 0.5, 0.5),
  }
}

/** Moved in plan by shares of the inner width and depth. Along its length a shelf may leave the cavity. */
export function nudged(shelf: DesignElement, dnx: number, dnz: number): Edit {
  const length = lengthAxisOf(shelf)
  if (length === 'z' && shelf.planPoints) return withPlanPointsMoved(shelf.planPoints, dnx, dnz)
  const [place, aside, along] = length === 'x' ? (['nz', dnz, dnx] as const) : (['nx', dnx, dnz] as const)
  return {
    [place]: insideWalls(placeOf(shelf)[place] + aside),
    ...(along !== 0 && spanAbout(length, middleOf(shelf, length) + along, halfOf(shelf, length))),
  }
}

/** Both ends moved outward by so many millimetres. */
export function lengthened(shelf: DesignElement, mm: number, bd: BoxDims): Edit | undefined {
  const length = lengthAxisOf(shelf)
  const share = shareOf(mm, length, bd)
  if (freeEndsOf(shelf) || share === undefined) return undefined
  const half = Math.max(0.005, halfOf(shelf, length) + share)
  return endsAbout(length, middleOf(shelf, length), half)
}

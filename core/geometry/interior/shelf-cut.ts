import type { BoxDims } from '../../../contract/box-dims'
import type { DesignElement, SidePoint } from '../../../contract/design-element'
import { clamp, toTenth } from '../../numbers'
import { toDegrees } from '../angles'
import { boundsOf, cutOff, depthInside, type Edge, type Point } from '../outline'
import { shellOf } from '../shell/walls'
import { type Cavity, cavityIn } from './cavity'
import { atShare, type Place, type Span } from './element-place'
import { type FacePoint, freeCornersOf, freeEndsOf, thicknessOf, turnOf } from './panel-record'
import { fitBetween, type PlanLine, planLine, TOUCHES } from './plan-line'
import { endsInPlan, reachingWalls, type Shelf } from './shelf-in-plan'
import { builtBeyond, builtSpan, type Divider } from './whole-divider'

type Panel = Shelf & Divider & Partial<Pick<DesignElement, 'thickMm'>> & { corners?: unknown }

/** The piece of wood that a shelf is, for the cut file and for the millimetres that the editor shows of it. */
interface ShelfCut {
  /** The stored line in plan, from whose start x counts. A hole's `u` is a share of its length. */
  line: PlanLine
  /** In mm along the line and above the floor at the front. Empty when the shelf lies outside the cabinet. */
  outline: Point[]
  /** The heights between which a hole's `v` runs, so many mm along the line. */
  edgesAt(x: number): Span
  /** What the workshop must know about its edges. */
  mitres: string[]
}

const heightShares = (shelf: Panel) => builtSpan(shelf, 'y').map(share => clamp(share, 0, 1))

export function shelfCut(shelf: Panel, cavity: Cavity): ShelfCut {
  const corners = freeCornersOf(shelf)
  return corners ? freeFace(shelf, corners, cavity) : standingPanel(shelf, cavity)
}

/** The corners of a shelf's face where the drawings show them: as it is cut. None when there is nothing to cut. */
export function cutFace(shelf: Panel, bd: BoxDims): Place[] {
  const shell = shellOf(bd)
  if (!shell) return []
  const { line, outline } = shelfCut(shelf, cavityIn(shell, bd))
  return outline.map(corner => {
    const { x, y } = line.at(corner.x)
    return { nx: x / bd.iW, ny: corner.y / bd.iH, nz: y / bd.iD }
  })
}

/** A shelf stands upright on its line, as high as the cabinet is there. An end at a wall is cut to meet it. */
function standingPanel(shelf: Panel, cavity: Cavity): ShelfCut {
  const ends = endsInPlan(shelf, cavity)
  const line = planLine(...ends)
  const [low, high] = heightShares(shelf)
  const heightAt = (share: number, x: number, aside = 0) => cavity.heightAt(share, line.at(x, aside).y)
  const edgesAt = (x: number): Span => [heightAt(low, x), heightAt(high, x)]

  const [before, beyond] = builtBeyond(shelf, ends, cavity)
  const built: typeof ends = [line.at(-before), line.at(line.length + beyond)]
  const reaching = reachingWalls(built, cavity.iW, cavity.overhangAt(cavity.iD))
  const thickness = thicknessOf(shelf)
  const fit = line.length > 1 && fitBetween(cavity.walls, planLine(...reaching), thickness)
  if (!fit) return { line, outline: [], edgesAt, mitres: [] }

  const carried = planLine(reaching[0], ends[0]).length
  const [from, to] = [fit.from - carried, fit.to - carried]
  /** Under a sloping ceiling the panel's two faces differ in height; the higher one counts. */
  const corner = (x: number, share: number, outer: typeof Math.max) => ({
    x,
    y: outer(heightAt(share, x, thickness / 2), heightAt(share, x, -thickness / 2)),
  })
  const lower = [from, to].map(x => corner(x, low, Math.min))
  const upper = [to, from].map(x => corner(x, high, Math.max))
  const bevels = [...(low <= 0 ? ['bottom'] : []), ...(high >= 1 ? ['top'] : [])].flatMap(edge =>
    bevelOf(edge, cavity, line),
  )
  return { line, outline: [...lower, ...upper], edgesAt, mitres: [...fit.mitres, ...bevels] }
}

/** Floor and ceiling of a wedge slope alike, and so does the edge of a shelf that stands across the slope. */
function bevelOf(edge: string, { lids: [lid] }: Cavity, { along }: PlanLine): string[] {
  const angle = toTenth(toDegrees(Math.asin(Math.abs((lid.x * along.x) / Math.hypot(lid.x, lid.y)))))
  return angle > 0 ? [`${edge} edge mitred ${angle} deg`] : []
}

/** A shelf whose four corners were moved one by one: as the side sheet shows it, less what lies in a wall. */
function freeFace(shelf: Panel, corners: SidePoint[], cavity: Cavity): ShelfCut {
  const ends = endsInPlan({ ...shelf, angleDeg: 0, planPoints: null }, cavity)
  const drawn = corners.map(({ nz, ny }) => ({ x: nz * cavity.iD, y: ny * cavity.iH }))
  const { minX: front, maxX: back } = boundsOf(drawn)
  // The corners of a turned or free shelf don't say where in plan they stand.
  const isStraight = !turnOf(shelf) && !freeEndsOf(shelf)
  const footing = planLine({ x: ends[0].x, y: front }, { x: ends[0].x, y: back })
  const fit = isStraight && footing.length > 1 && fitBetween(cavity.walls, footing, thicknessOf(shelf))
  const [from, to] = fit ? [front + fit.from, front + fit.to] : [0, cavity.iD]
  const limits: Edge[] = [...cavity.lids, { x: -1, y: 0, limit: -from }, { x: 1, y: 0, limit: to }]
  // Corners that were set on a wall by hand stay four.
  const crossed = limits.filter(limit => drawn.some(point => depthInside(limit, point) < -TOUCHES))
  const [low, high] = heightShares(shelf)
  return {
    line: planLine(...ends),
    outline: crossed.reduce(cutOff, drawn).map(({ x, y }) => ({ x: x - ends[0].y, y })),
    edgesAt: () => [low * cavity.iH, high * cavity.iH],
    mitres: fit ? fit.mitres : [],
  }
}

/** Where a hole is cut, in the outline's millimetres. */
export function holeOn({ line, edgesAt }: ShelfCut, { u, v }: FacePoint): Point {
  const x = u * line.length
  return { x, y: atShare(edgesAt(x), v) }
}

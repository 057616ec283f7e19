import { type DesignElement, ET, type PlanPoint, type SidePoint } from '../../../contract/design-element'
import { isRecord } from '../../is-record'
import { mean, storedNumber, storedSize } from '../../numbers'
import { toRadians } from '../angles'
import { type Place, placeOf } from './element-place'

// What the record of a brace or shelf means, whatever a project file left out of it or put into it.

type Stored<Field extends keyof DesignElement> = { [Name in Field]?: unknown }

export const isPanel = ({ type }: Stored<'type'>) => type === ET.H_BRACE || type === ET.V_SHELF

export const isAcousticDivider = ({ type, role }: Stored<'type' | 'role'>) =>
  type === ET.V_SHELF && role === 'acoustic_divider'

/** Simulated without a leak: the chambers' divider, and those that the window places between driver groups. */
export const isAirtight = (element: Stored<'type' | 'role' | 'mwAutoDivider'>) =>
  isAcousticDivider(element) || Boolean(element.mwAutoDivider)

export const isStructuralPanel = (element: Stored<'type' | 'role'>) =>
  isPanel(element) && !isAcousticDivider(element)

/** Parallel to the baffle. Every other shelf is lateral. */
export const isTransverse = ({ axis }: Stored<'axis'>) => axis === 'transverse'

/** mm */
export const thicknessOf = ({ thickMm }: Stored<'thickMm'>) => storedSize(thickMm, 18)

/** Degrees, clockwise in plan. Only a lateral shelf turns. */
export const turnOf = (shelf: Stored<'axis' | 'angleDeg'>) =>
  isTransverse(shelf) ? 0 : storedNumber(shelf.angleDeg, 0)

export const turnInRadians = (shelf: Stored<'axis' | 'angleDeg'>) => toRadians(turnOf(shelf))

/** The radius of every hole, mm. */
export const holeRadiusOf = ({ holeR, holeRWidthMm }: Stored<'holeR' | 'holeRWidthMm'>, innerWidth: number) =>
  Math.max(0, storedNumber(holeR, 0.07) * storedSize(holeRWidthMm, innerWidth))

/** Shares of a panel's own face: `u` from its front or left edge, `v` from its lower one. */
export interface FacePoint {
  u: number
  v: number
}

/** Older records hold a hole's height in `nz`. */
export function holesOf({ holes }: Stored<'holes'>): FacePoint[] {
  if (!Array.isArray(holes)) return []
  return holes.map(hole => ({
    u: storedNumber(hole?.nx, 0.5),
    v: storedNumber(hole?.ny, storedNumber(hole?.nz, 0.5)),
  }))
}

/** The named points of a lateral shelf's free outline. One that lacks a point is none. */
function pointsOf(shelf: Stored<'axis'>, outline: unknown, names: readonly string[]) {
  if (isTransverse(shelf) || !isRecord(outline)) return undefined
  const points = names.map(name => outline[name])
  return points.every(isRecord) ? points.map(placeOf) : undefined
}

/** `p1` and `p2`, which replace the shelf's position, depth span and turn. */
export const freeEndsOf = (shelf: Stored<'axis' | 'planPoints'>): PlanPoint[] | undefined =>
  pointsOf(shelf, shelf.planPoints, ['p1', 'p2'])

/** Where an element is taken hold of: a shelf with free ends between them, wherever its own fields say. */
export function anchorOf(element: Partial<Place> & Stored<'axis' | 'planPoints'>): Place {
  const [place, ends] = [placeOf(element), freeEndsOf(element)]
  return ends ? { ...place, nx: mean(ends.map(({ nx }) => nx)), nz: mean(ends.map(({ nz }) => nz)) } : place
}

export const CORNER_NAMES = ['c1', 'c2', 'c3', 'c4'] as const

/** `c1` to `c4`, which replace the rectangle of the shelf's spans. */
export const freeCornersOf = (shelf: Stored<'axis' | 'corners'>): SidePoint[] | undefined =>
  pointsOf(shelf, shelf.corners, CORNER_NAMES)

/** The outline of a brace that was drawn freely. */
export function freeOutlineOf({ polyPoints }: Stored<'polyPoints'>): PlanPoint[] | undefined {
  const isOutline = Array.isArray(polyPoints) && polyPoints.length >= 3 && polyPoints.every(isRecord)
  return isOutline ? polyPoints.map(placeOf) : undefined
}

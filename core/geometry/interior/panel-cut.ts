import type { DesignElement } from '../../../contract/design-element'
import { holds, type Point } from '../outline'
import { dot, type HalfSpace, type Plane } from '../space'
import { braceCut } from './brace-cut'
import type { Cavity } from './cavity'
import { placeOf } from './element-place'
import { holeRadiusOf, holesOf } from './panel-record'
import { holeOn, shelfCut } from './shelf-cut'

/** A brace or shelf, whatever its record lacks. */
export type Panel = Parameters<typeof braceCut>[0] &
  Parameters<typeof shelfCut>[0] &
  Pick<DesignElement, 'type'> & { holeRWidthMm?: unknown }

/** The piece of wood that a brace or shelf is, in mm. */
interface PanelCut {
  /** Empty when the panel lies outside the cabinet. */
  outline: Point[]
  holes: (Point & { radius: number })[]
  /** What the workshop must know about its edges. */
  mitres: string[]
  /** Where the outline lies in the cavity: x from the left wall, y from the floor, z from the baffle. */
  plane: Plane
}

export function panelCut(panel: Panel, cavity: Cavity): PanelCut {
  const { outline, holes, ...rest } =
    panel.type === 'h_brace' ? lying(panel, cavity) : standing(panel, cavity)
  const radius = holeRadiusOf(panel, cavity.iW)
  const drilled = radius > 0 ? holes.filter(hole => holds(outline, hole)) : []
  return { ...rest, outline: withoutRepeats(outline), holes: drilled.map(hole => ({ ...hole, radius })) }
}

function lying(brace: Panel, cavity: Cavity) {
  const origin = { x: 0, y: placeOf(brace).ny * cavity.iH, z: 0 }
  const plane = { origin, right: { x: 1, y: 0, z: 0 }, up: { x: 0, y: 0, z: 1 } }
  return { ...braceCut(brace, cavity), plane }
}

function standing(shelf: Panel, cavity: Cavity) {
  const cut = shelfCut(shelf, cavity)
  const { outline, mitres, line } = cut
  const start = line.at(0)
  const plane = {
    origin: { x: start.x, y: 0, z: start.y },
    right: { x: line.along.x, y: 0, z: line.along.y },
    up: { x: 0, y: 1, z: 0 },
  }
  return { outline, mitres, plane, holes: holesOf(shelf).map(hole => holeOn(cut, hole)) }
}

/** A double click leaves its point twice. */
const withoutRepeats = (outline: Point[]) =>
  outline.filter(({ x, y }, i) => {
    const before = outline.at(i - 1) as Point
    return Math.hypot(x - before.x, y - before.y) > 0.01
  })

/** What lies on either side of an upright panel's middle plane. */
export function sidesOf(shelf: Panel, cavity: Cavity): HalfSpace[] {
  const { origin, right } = panelCut(shelf, cavity).plane
  return [1, -1].map(side => {
    const normal = { x: -side * right.z, y: 0, z: side * right.x }
    return { normal, limit: dot(normal, origin) }
  })
}

import { sumOf } from '../../numbers'
import {
  areaOf,
  cutOff,
  depthInside,
  distanceToEdge,
  type Edge,
  holds,
  type Point,
  rectangle,
} from '../outline'
import { HAIR } from '../shell/walls'
import { cross, dot, type HalfSpace, inSpace, onSheet, traceOn } from '../space'
import { type Cavity, facesOf } from './cavity'
import { type Panel, panelCut, sidesOf } from './panel-cut'
import { isAirtight, thicknessOf } from './panel-record'

/** What every paper says of a panel that nearly closes the box: built so, it would tune lower than simulated. */
export const CUT_OPEN = 'simulated as open: cut away at least a third of its area'

/** As much of a chamber's cross-section as may be wood. */
const MOST_WOOD = 2 / 3

/** The cross-section of a chamber, and the panel's wood in it. */
type Chamber = [room: Point[], wood: Point[]]

/**
 * Whether a brace or structural shelf leaves less than a third of the cross-section free. The airtight dividers among
 * `elements` part that where they stand, so a brace from one of them to the wall closes its chamber.
 */
export function nearlyCloses(panel: Panel, elements: readonly Panel[], cavity: Cavity): boolean {
  if (isAirtight(panel)) return false
  const { plane, outline, holes } = panelCut(panel, cavity)
  const edgeOf = (side: HalfSpace) => traceOn(plane, side)
  const within = (chamber: Chamber, edge: Edge) => chamber.map(part => cutOff(part, edge)) as Chamber
  const inside = facesOf(cavity)
    .map(edgeOf)
    .reduce(within, [everywhere(cavity), outline])
  const dividers = elements.filter(isAirtight)
  // Twice: a divider may end at one that follows in the list.
  const chambers = [...dividers, ...dividers].reduce(
    (parts, divider) => {
      const edges = sidesOf(divider, cavity).map(edgeOf)
      const stretch = stretchThrough(panel, divider, cavity)
      const isParted = ([room]: Chamber) =>
        stretch.length > 0 &&
        pointsOn(room, edges[0]).every(end => distanceToEdge(stretch, end) <= thicknessOf(divider))
      return parts
        .flatMap(part => (isParted(part) ? edges.map(edge => within(part, edge)) : [part]))
        .filter(([room]) => areaOf(room) > 1)
    },
    [inside],
  )
  return chambers.some(([room, wood]) => {
    const drilled = holes.filter(hole => holds(wood, hole))
    const closed = areaOf(wood) - sumOf(drilled, ({ radius }) => Math.PI * radius ** 2)
    return closed - MOST_WOOD * areaOf(room) > 1
  })
}

/** From where to where a divider runs in the panel's plane; nothing when it ends at the panel or before it. */
function stretchThrough(panel: Panel, divider: Panel, cavity: Cavity): Point[] {
  const [sheet, cut] = [panelCut(panel, cavity).plane, panelCut(divider, cavity)]
  const normal = cross(sheet.right, sheet.up)
  const line = traceOn(cut.plane, { normal, limit: dot(normal, sheet.origin) })
  const beyond = cut.outline.map(corner => depthInside(line, corner))
  const wood = thicknessOf(panel) / 2 + HAIR
  if (!(Math.min(...beyond) < -wood && Math.max(...beyond) > wood)) return []
  return pointsOn(cut.outline, line).map(point => onSheet(sheet, inSpace(cut.plane, point)))
}

/** Where a line crosses an outline. */
const pointsOn = (outline: Point[], line: Edge) =>
  cutOff(outline, line).filter(point => Math.abs(depthInside(line, point)) < HAIR)

/** More than any cross-section. */
function everywhere({ iW, iH, iD }: Cavity): Point[] {
  const far = 10 * (iW + iH + iD)
  return rectangle({ minX: -far, minY: -far, maxX: far, maxY: far })
}

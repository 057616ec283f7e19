import { sumOf } from '../../numbers'
import { areaOf, cutOff, type Edge, holds, type Point, rectangle } from '../outline'
import { type HalfSpace, traceOn } from '../space'
import { type Cavity, facesOf } from './cavity'
import { type Panel, panelCut, sidesOf } from './panel-cut'
import { isAirtight } from './panel-record'

/** What every paper says of a panel that nearly closes the box: built so, it would tune lower than simulated. */
export const CUT_OPEN = 'simulated as open: cut away at least a third of its area'

/** As much of a chamber's cross-section as may be wood. */
const MOST_WOOD = 2 / 3

/** The cross-section of a chamber, and the panel's wood in it. */
type Chamber = [room: Point[], wood: Point[]]

/**
 * Whether a brace or structural shelf leaves less than a third of the cross-section free. The airtight dividers among
 * `elements` part that, so a brace from one of them to the wall closes its chamber.
 */
export function nearlyCloses(panel: Panel, elements: readonly Panel[], cavity: Cavity): boolean {
  if (isAirtight(panel)) return false
  const { plane, outline, holes } = panelCut(panel, cavity)
  const edgeOf = (side: HalfSpace) => traceOn(plane, side)
  const within = (chamber: Chamber, edge: Edge) => chamber.map(part => cutOff(part, edge)) as Chamber
  const inside = facesOf(cavity)
    .map(edgeOf)
    .reduce(within, [everywhere(cavity), outline])
  const chambers = elements.filter(isAirtight).reduce(
    (parts, divider) => {
      const edges = sidesOf(divider, cavity).map(edgeOf)
      return parts.flatMap(part => edges.map(edge => within(part, edge))).filter(([room]) => areaOf(room) > 1)
    },
    [inside],
  )
  return chambers.some(([room, wood]) => {
    const drilled = holes.filter(hole => holds(wood, hole))
    const closed = areaOf(wood) - sumOf(drilled, ({ radius }) => Math.PI * radius ** 2)
    return closed - MOST_WOOD * areaOf(room) > 1
  })
}

/** More than any cross-section. */
function everywhere({ iW, iH, iD }: Cavity): Point[] {
  const far = 10 * (iW + iH + iD)
  return rectangle({ minX: -far, minY: -far, maxX: far, maxY: far })
}

import type { BoxDims } from '../../../contract/box-dims'
import type { DesignElement } from '../../../contract/design-element'
import { clamp, toTenth } from '../../numbers'
import { toDegrees } from '../angles'
import { boundsOf, cutOff, distanceToEdge, type Edge, holds, type Point, rectangle, sizeOf } from '../outline'
import { shellOf } from '../shell/walls'
import { type Cavity, cavityIn } from './cavity'
import { atShare, placeOf, type SpanField, spanOf, storedSpan } from './element-place'
import { freeOutlineOf, holeRadiusOf, holesOf, thicknessOf } from './panel-record'
import { TOUCHES } from './plan-line'
import { inPlan, reachingWall } from './shelf-in-plan'

type Brace = Partial<Pick<DesignElement, 'ny' | 'thickMm' | SpanField>> & {
  polyPoints?: unknown
  holes?: unknown
  holeR?: unknown
}

/** The piece of wood that a brace is. It lies flat, so its outline is the one seen in plan. */
interface BraceCut {
  /** In mm from the left wall and the baffle. Empty when the brace lies outside the cabinet. */
  outline: Point[]
  /** The middle of each hole. */
  holes: Point[]
  /** What the workshop must know about its edges. */
  mitres: string[]
}

/** Where floor and ceiling slope, the brace's longer face counts: wood can be taken off but not put on. */
export function braceCut(brace: Brace, cavity: Cavity): BraceCut {
  const [height, half] = [placeOf(brace).ny * cavity.iH, thicknessOf(brace) / 2]
  const corners = cornersOf(brace, cavity)
  /** The face that is so many mm nearer to the lids than the brace's middle. */
  const face = (nearer: number) => {
    const ends = cavity.lids.map(
      ({ x, y, limit }): Edge => ({ x: 0, y: x, limit: limit - y * height - Math.abs(y) * nearer }),
    )
    return [...cavity.walls, ...ends].reduce(cutOff, corners)
  }
  const outline = face(-half)
  const mitres = mitresOf(cavity, depthOf(outline) - depthOf(face(half)))
  return { outline, holes: holesIn(outline, brace, cavity.iW), mitres }
}

/** mm of wood that a hole must leave beside it. */
const RIM = 5

/** They spread over the brace's depth, and one without room is left out. A brace that was drawn freely has none. */
function holesIn(outline: Point[], brace: Brace, iW: number): Point[] {
  const holes = freeOutlineOf(brace) ? [] : holesOf(brace)
  const { minY, maxY } = boundsOf(outline)
  const room = holeRadiusOf(brace, iW) + RIM
  return holes
    .map(({ u }, i) => ({ x: u * iW, y: atShare([minY, maxY], (i + 1) / (holes.length + 1)) }))
    .filter(hole => holds(outline, hole) && distanceToEdge(outline, hole) >= room)
}

/** The brace as the drawings show it: in a wedge, as deep as it is cut. */
export function fittedBrace<Stored extends Brace>(brace: Stored, bd: BoxDims): Stored {
  const shell = bd.tiltDeg ? shellOf(bd) : undefined
  const outline = shell ? braceCut(brace, cavityIn(shell, bd)).outline : []
  if (!outline.length) return brace
  const { minY, maxY } = boundsOf(outline)
  const [spanNzStart, spanNzEnd] = storedSpan(brace, 'z').map(share =>
    clamp(share, minY / bd.iD, maxY / bd.iD),
  )
  return { ...brace, spanNzStart, spanNzEnd }
}

function cornersOf(brace: Brace, cavity: Cavity): Point[] {
  const [[minX, maxX], [minY, maxY]] = (['x', 'z'] as const).map(axis =>
    spanOf(brace, axis).map(share => clamp(share, 0, 1)),
  )
  const whole = rectangle({ minX, maxX, minY, maxY }).map(({ x, y }) => ({ nx: x, nz: y }))
  return (freeOutlineOf(brace) ?? whole)
    .map(corner => inPlan(corner, cavity))
    .map(({ x, y }) => ({ x: reachingWall(x, cavity.iW, cavity.overhangAt(y)), y }))
}

const depthOf = (outline: Point[]) => sizeOf(boundsOf(outline)).height

/** Both lids of a wedge end a brace on the same side. `shorter` is by how many mm the other face is. */
function mitresOf({ lids }: Cavity, shorter: number): string[] {
  const lid = lids.find(({ x }) => x !== 0)
  if (!lid || !(shorter > TOUCHES)) return []
  const angle = toTenth(toDegrees(Math.atan(Math.abs(lid.y / lid.x))))
  const square = Number.isFinite(shorter) ? `, or square and ${Math.ceil(shorter)} mm shorter` : ''
  return [`${lid.x > 0 ? 'back' : 'front'} edge mitred ${angle} deg${square}`]
}

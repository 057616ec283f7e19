import { toDegrees } from '../angles'
import { depthInside, type Point } from '../outline'
import { dot, type HalfSpace, halfSpace, inset, moved, type Plane, traceOn } from '../space'
import { HAIR, type Shell, section, type Wall } from './walls'

/** Where a board ends at another wall. */
export interface BoardEnd extends HalfSpace {
  neighbour: Wall
}

/** The piece of wood that makes one wall. */
export interface Board {
  wall: Wall
  /** Of the outer face. An upright board is seen from outside; top and bottom have their front edge lowest. */
  plane: Plane
  /** The outer face, anticlockwise. */
  outline: Point[]
  /** `edges[i]` ends the board from corner i to the next. */
  edges: BoardEnd[]
}

/** How deep a covered edge enters the wall that covers it, mm. */
export type Sinking = (cover: Wall) => number

export const isLid = ({ type }: Wall) => type === 'top' || type === 'bottom'

export function boardOf(shell: Shell, wall: Wall, sinking?: Sinking): Board {
  const plane = planeOf(wall)
  const ends = endsOf(shell, wall, sinking)
  const outline = section(shell, plane, ends)
  const traces = ends.map(end => traceOn(plane, end))
  const edges = outline.map((corner, i) => {
    const next = outline[(i + 1) % outline.length]
    const gaps = traces.map(
      trace => Math.abs(depthInside(trace, corner)) + Math.abs(depthInside(trace, next)),
    )
    return ends[gaps.indexOf(Math.min(...gaps))]
  })
  return { wall, plane, outline, edges }
}

/** A board runs out to the outer face of a wall that it covers, and stops at the inner face of one that covers it. */
export const endsOf = ({ walls, T }: Shell, wall: Wall, sinking: Sinking = () => 0): BoardEnd[] =>
  walls
    .filter(other => other !== wall)
    .map(neighbour => {
      const { normal, limit } =
        neighbour.rank === wall.rank
          ? mitre(wall, neighbour)
          : inset(neighbour, neighbour.rank < wall.rank ? T - sinking(neighbour) : 0)
      return { normal, limit, neighbour }
    })

/** What is nearer to one wall's outer face than to the other's. */
const mitre = (wall: Wall, other: Wall) =>
  halfSpace(moved(other.normal, wall.normal, -1), other.limit - wall.limit)

function planeOf(wall: Wall): Plane {
  const { x, y, z } = wall.normal
  const origin = moved({ x: 0, y: 0, z: 0 }, wall.normal, wall.limit)
  return isLid(wall)
    ? { origin, right: { x: 1, y: 0, z: 0 }, up: { x: 0, y: -z * Math.sign(y), z: Math.abs(y) } }
    : { origin, right: { x: -z, y: 0, z: x }, up: { x: 0, y: 1, z: 0 } }
}

/** The plane of a board's inner face, with each point straight behind the same point of its outer face. */
export const innerPlane = ({ plane, wall }: Board, T: number): Plane => ({
  ...plane,
  origin: moved(plane.origin, wall.normal, -T),
})

/** An edge that isn't cut square. */
export interface Bevel {
  /** Which edge of its board: "top", "front", "left cheek", … */
  edge: string
  /** Off square */
  degrees: number
  /** How far the inner face reaches beyond the outer one at this edge, mm; below 0 it stops short. */
  innerLonger: number
}

export function bevelsOf({ wall, edges }: Board, T: number): Bevel[] {
  return edges.flatMap(end => {
    const angle = Math.asin(dot(end.normal, wall.normal))
    if (Math.abs(angle) < HAIR) return []
    const degrees = Math.abs(toDegrees(angle))
    return { edge: edgeName(wall, end), degrees, innerLonger: T * Math.tan(angle) }
  })
}

export function edgeName(wall: Wall, { normal, neighbour }: BoardEnd): string {
  if (isLid(wall) || isLid(neighbour)) return neighbour.id.replace('-', ' ')
  if (wall.type === 'front' || wall.type === 'back') return normal.x < 0 ? 'left' : 'right'
  // Along a side or a cheek, the back lies to the right on the right of the box and to the left on its left.
  return dot(normal, planeOf(wall).right) * wall.normal.x > 0 ? 'back' : 'front'
}

import { boundsOf, type Point, rectangle, sizeOf } from '../outline'
import type { Plane } from '../space'
import { clearAt, innerFaces, type Shell, section } from './walls'

type ShellView = 'plan' | 'front' | 'side' | 'back'

/** The walls' two faces in mm from the lower left corner of the view, y upward. */
export interface WallOutlines {
  width: number
  height: number
  outer: Point[]
  inner: Point[]
}

const origin = { x: 0, y: 0, z: 0 }
/** Through the middle of the box. The baffle is at the top of the plan and at the left of the side view. */
const CUTS: Record<'plan' | 'side', Plane> = {
  plan: { origin, right: { x: 1, y: 0, z: 0 }, up: { x: 0, y: 0, z: -1 } },
  side: { origin, right: { x: 0, y: 0, z: 1 }, up: { x: 0, y: 1, z: 0 } },
}

export function wallOutlines(shell: Shell, view: ShellView): WallOutlines {
  const [outer, inner] =
    view === 'plan' || view === 'side'
      ? [shell.walls, innerFaces(shell)].map(faces => section(shell, CUTS[view], faces))
      : [{ ...shell, T: 0 }, shell].map(faces => endFace(faces, view))
  const bounds = boundsOf(outer)
  const inView = ({ x, y }: Point) => ({ x: x - bounds.minX, y: y - bounds.minY })
  return { ...sizeOf(bounds), outer: outer.map(inView), inner: inner.map(inView) }
}

/** The opening between the walls at one end. Seen from the front, a nose shows the full width behind it. */
function endFace(shell: Shell, view: 'front' | 'back'): Point[] {
  const hasNose = shell.walls.some(({ type }) => type === 'cheek')
  const { width } = clearAt(shell, view === 'back' || hasNose ? shell.D : 0)
  const { height } = clearAt(shell, view === 'back' ? shell.D : 0)
  return rectangle({ minX: -width / 2, minY: -height / 2, maxX: width / 2, maxY: height / 2 })
}

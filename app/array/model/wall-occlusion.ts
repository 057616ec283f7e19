import type { ArrayWall } from './array-project'
import { D2R } from './propagation'
import type { Vector } from './vectors'

/** Whether the straight segment crosses a wall. One that starts or ends inside a wall counts as blocked. */
export const segmentBlockedByWalls = (p0: Vector, p1: Vector, walls: readonly ArrayWall[]) =>
  walls.some(wall => crosses(wall, p0, p1))

/** Slab test in the wall's own frame, where it is the box |x| ≤ w/2, |y| ≤ h/2, |z| ≤ d/2. */
function crosses(wall: ArrayWall, p0: Vector, p1: Vector): boolean {
  const from = inFrameOf(wall, p0)
  const to = inFrameOf(wall, p1)
  const half = [wall.w / 2, wall.h / 2, wall.d / 2]
  let [enter, leave] = [0, 1]
  for (let axis = 0; axis < 3; axis++) {
    const extent = to[axis] - from[axis]
    if (Math.abs(extent) < 1e-9) {
      if (Math.abs(from[axis]) > half[axis]) return false
      continue
    }
    const [a, b] = [(-half[axis] - from[axis]) / extent, (half[axis] - from[axis]) / extent]
    enter = Math.max(enter, Math.min(a, b))
    leave = Math.min(leave, Math.max(a, b))
    if (enter > leave) return false
  }
  return true
}

function inFrameOf(wall: ArrayWall, point: Vector): Vector {
  const [dx, dy, dz] = [point[0] - wall.x, point[1] - wall.y, point[2] - wall.z]
  const [sin, cos] = [Math.sin(wall.ry * D2R), Math.cos(wall.ry * D2R)]
  return [dx * cos - dz * sin, dy, dx * sin + dz * cos]
}

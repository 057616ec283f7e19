import type { PanelShape, ShellPanel } from '../../../contract/shell-panel'
import { rounded } from '../../numbers'
import { boundsOf, type Point, sizeOf } from '../outline'
import { type Board, boardOf, isLid } from './boards'
import { HAIR, type ShellSize, shellOf } from './walls'

/** The shell's panels with the sizes of their outer faces; none for a box without a cavity. */
export function buildPanels(size: ShellSize, material = 'mdf'): ShellPanel[] {
  const shell = shellOf(size)
  if (!shell) return []
  return shell.walls.map(wall => {
    const { id, name, type } = wall
    return { id, name, type, material, thickness_mm: size.T, ...shapeOf(boardOf(shell, wall)) }
  })
}

/** 313.5 must not come out as 313.499…, which would be shown a whole millimetre short. */
const exact = (mm: number) => rounded(mm, 9)

export function shapeOf({ wall, outline }: Board): PanelShape {
  if (wall.type === 'front' || wall.type === 'back') {
    const { width, height } = sizeOf(boundsOf(outline))
    return { shape: 'rectangle', dimensions_mm: { width: exact(width), height: exact(height) } }
  }
  // Every other panel runs toward the back: let y be that way and x across it.
  const corners = isLid(wall)
    ? outline
    : outline.map(({ x, y }) => ({ x: y, y: x * Math.sign(wall.normal.x) }))
  const { minY, maxY } = boundsOf(corners)
  const [front, back, depth] = [widthAt(corners, minY), widthAt(corners, maxY), exact(maxY - minY)]
  const shoulder = corners.find(({ y }) => y > minY + HAIR && y < maxY - HAIR)
  if (shoulder) {
    const nose_depth = exact(shoulder.y - minY)
    return { shape: 'polygon', dimensions_mm: { width_front: front, width_back: back, depth, nose_depth } }
  }
  if (Math.abs(front - back) < HAIR) {
    return {
      shape: 'rectangle',
      dimensions_mm: isLid(wall) ? { width: front, depth } : { height: front, depth },
    }
  }
  return isLid(wall)
    ? { shape: 'trapezoid', dimensions_mm: { width_front: front, width_back: back, depth } }
    : { shape: 'trapezoid', dimensions_mm: { height_front: front, height_back: back, depth } }
}

const widthAt = (corners: Point[], y: number) =>
  exact(sizeOf(boundsOf(corners.filter(corner => Math.abs(corner.y - y) < HAIR))).width)

/** "564 × 400", or "564/508 × 400" for a panel whose front and back edges differ; `show` writes one number. */
export function sizeText(
  { shape, dimensions_mm }: { shape: string; dimensions_mm: Record<string, number> },
  show: (mm: number) => number,
): string {
  const sizes = Object.values(dimensions_mm).map(show)
  return shape === 'rectangle' ? sizes.join(' × ') : `${sizes[0]}/${sizes[1]} × ${sizes[2]}`
}

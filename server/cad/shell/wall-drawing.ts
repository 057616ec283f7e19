import { Colors } from '@tarikjabiri/dxf'
import type { Point } from '../../../core/geometry/outline'
import type { WallOutlines } from '../../../core/geometry/shell/views'
import { addOutline, drawingWith, place } from '../dxf'

/**
 * The walls as an overlay that is exactly as large as their outer face. The designer stretches it over its own
 * drawing, so the lines keep their width in pixels, and the half of a line that lies beyond the edge still shows.
 */
export function wallsAsSvg({ width, height, outer, inner }: WallOutlines): string {
  const face = (outline: Point[], lineWidth: number) => {
    const points = outline.map(({ x, y }) => `${place(x)},${place(height - y)}`).join(' ')
    return `<polygon points="${points}" fill="none" stroke="#1668dc" stroke-width="${lineWidth}" vector-effect="non-scaling-stroke"/>`
  }
  const extent = `0 0 ${place(width)} ${place(height)}`
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${extent}" overflow="visible">${face(outer, 1.4)}${face(inner, 1)}</svg>`
}

const OUTER = { name: 'WALL_OUTER', color: Colors.Blue }
const INNER = { name: 'WALL_INNER', color: Colors.Cyan }

export function wallsAsDxf({ outer, inner }: WallOutlines): string {
  const dxf = drawingWith([OUTER, INNER])
  addOutline(dxf, outer, OUTER)
  addOutline(dxf, inner, INNER)
  return dxf.stringify()
}

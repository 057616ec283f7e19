import type { Mesh } from 'three'
import { braceCount } from '../../../cabinet-rules'
import type { Frame } from '../../frame'
import { box, SIDES, solid } from '../../solids'
import { MATERIALS } from './materials'
import { ring } from './round-shapes'

const HOLE = ring(0.1, 8, 24)

/** Of the form's bracing, not of the designer's. Each stands 1 cm clear of the walls. */
export function buildBraces({ W, H, D, T }: Frame, bracing: string): Mesh[] {
  const thickness = 0.75 * T
  const depth = D - 2 * T - 2
  const r = 1.5 * thickness
  const shelf = (y: number) => [
    box([W - 2 * T - 2, thickness, depth], [0, y, 0], MATERIALS.brace),
    ...[-W / 5, 0, W / 5].map(x =>
      solid(HOLE, [r, r, r], [x, y, 0], MATERIALS.braceHole).rotateX(Math.PI / 2),
    ),
  ]
  const diagonal = (way: number) =>
    box([Math.hypot(W, H), 0.8 * thickness, depth], [0, 0, 0], MATERIALS.diagonal).rotateZ(
      way * Math.atan(H / W),
    )
  const heights = [[], [0], [-H / 6, H / 6]][braceCount(bracing)]
  return [...heights.flatMap(shelf), ...(bracing === 'x' ? SIDES.map(diagonal) : [])]
}

import type { BoxDims } from '../../../contract/box-dims'
import type { ShellPanel, ShellPanelId } from '../../../contract/shell-panel'
import { cutOff, type Point, rectangle } from '../outline'
import { type HalfSpace, halfSpace, inset, type Plane, traceOn, type Vector } from '../space'

/** What the shell follows from. */
export type ShellSize = Pick<BoxDims, 'W' | 'H' | 'D' | 'T' | 'tiltDeg' | 'taperDeg' | 'backH' | 'backW'> &
  Partial<Pick<BoxDims, 'noseWidthMm' | 'noseLengthMm'>>

/** A wall as the half-space behind its outer face. */
export interface Wall extends HalfSpace, Pick<ShellPanel, 'id' | 'name' | 'type'> {
  /** A wall covers the edges of those with a higher rank, and is mitred to those of its own. */
  rank: number
}

/**
 * The cabinet as the space that all its walls enclose, in mm from the middle of the front face: x to the right,
 * y up, z toward the back. Every list, drawing and file of the shell is read off this.
 */
export interface Shell {
  walls: Wall[]
  /** Thickness of each wall, square to itself. */
  T: number
  D: number
  /** No part of the cabinet is further from the origin. */
  reach: number
}

/** Shorter than this, mm, a length is only the rounding of the arithmetic. */
export const HAIR = 1e-6

const PANELS: Record<ShellPanelId, Pick<Wall, 'name' | 'type' | 'rank'>> = {
  top: { name: 'Top', type: 'top', rank: 0 },
  bottom: { name: 'Bottom', type: 'bottom', rank: 0 },
  left: { name: 'Left Side', type: 'side', rank: 1 },
  right: { name: 'Right Side', type: 'side', rank: 1 },
  'left-cheek': { name: 'Left Cheek', type: 'cheek', rank: 1 },
  'right-cheek': { name: 'Right Cheek', type: 'cheek', rank: 1 },
  front: { name: 'Front', type: 'front', rank: 2 },
  back: { name: 'Back', type: 'back', rank: 2 },
}

const wall = (id: ShellPanelId, normal: Vector, limit: number): Wall => ({
  id,
  ...PANELS[id],
  ...halfSpace(normal, limit),
})

/** Two walls that stand `atFront` apart at the front, and `perMm` less for each mm of depth. */
const pair = (ids: ShellPanelId[], axis: Point, atFront: number, perMm: number): Wall[] =>
  ids.map((id, i) => {
    const sign = i === 0 ? 1 : -1
    return wall(id, { x: sign * axis.x, y: sign * axis.y, z: perMm / 2 }, atFront / 2)
  })

const UP = { x: 0, y: 1 }
const LEFT = { x: -1, y: 0 }

/** The walls in the order of the cut list; undefined when they leave no cavity at some depth. */
export function shellOf(size: ShellSize): Shell | undefined {
  const { W, H, D, T, tiltDeg, taperDeg, noseWidthMm: tip = 0, noseLengthMm: noseLength = 0 } = size
  const hasNose = noseLength > HAIR && W - tip > HAIR
  // A box has one shape: a tilt or a nose goes before a taper.
  const backH = tiltDeg ? size.backH : H
  const backW = taperDeg && !tiltDeg && !hasNose ? size.backW : W

  const lids = pair(['top', 'bottom'], UP, H, (H - backH) / D)
  const sides = hasNose && D - noseLength < HAIR ? [] : pair(['left', 'right'], LEFT, W, (W - backW) / D)
  const cheeks = hasNose ? pair(['left-cheek', 'right-cheek'], LEFT, tip, (tip - W) / noseLength) : []
  const front = wall('front', { x: 0, y: 0, z: -1 }, 0)
  // The tip of a nose is mitred to its cheeks; a pointed nose has none.
  const baffle = !hasNose ? [front] : tip > HAIR ? [{ ...front, rank: cheeks[0].rank }] : []
  const ends = [...baffle, wall('back', { x: 0, y: 0, z: 1 }, D)]
  const walls = tiltDeg || taperDeg ? [...ends, ...lids, ...sides] : [...lids, ...sides, ...ends]

  const shell = { walls: [...walls, ...cheeks], T, D, reach: W + H + D + Math.abs(backW) + Math.abs(backH) }
  // The sizes run straight from end to end, so the ends decide. A nose may close toward its tip.
  const widths = [hasNose ? D - T : 0, D].map(z => clearAt(shell, z).width)
  const heights = [0, D].map(z => clearAt(shell, z).height)
  const lengths = [...widths, ...heights, D - 2 * T, T]
  return lengths.every(length => length > HAIR && Number.isFinite(length)) ? shell : undefined
}

/** The distances between the inner faces of opposite walls at a depth, mm; below 0 where they have crossed. */
export function clearAt({ walls, T }: Shell, z: number): { width: number; height: number } {
  const across = (axis: 'x' | 'y') =>
    walls
      .filter(({ normal }) => normal[axis] > 0)
      .reduce(
        (least, { normal, limit }) => Math.min(least, (limit - T - normal.z * z) / normal[axis]),
        Infinity,
      )
  return { width: 2 * across('x'), height: 2 * across('y') }
}

/** The half-spaces whose common part is the cavity. */
export const innerFaces = ({ walls, T }: Shell): Wall[] => walls.map(one => inset(one, T))

/** The outline in which a plane cuts the common part of some half-spaces; anticlockwise. */
export function section({ reach }: Shell, plane: Plane, sides: HalfSpace[]): Point[] {
  const paper = rectangle({ minX: -reach, minY: -reach, maxX: reach, maxY: reach })
  const outline = sides.map(side => traceOn(plane, side)).reduce(cutOff, paper)
  // A plane that passes through a corner leaves that corner twice.
  return outline.filter(({ x, y }, i) => {
    const next = outline[(i + 1) % outline.length]
    return Math.hypot(next.x - x, next.y - y) > HAIR
  })
}

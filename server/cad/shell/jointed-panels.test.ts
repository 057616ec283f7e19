import { describe, expect, test } from 'vitest'
import type { BoxDims } from '../../../contract/box-dims'
import { areaOf, holds, type Point } from '../../../core/geometry/outline'
import { type Board, bevelsOf, boardOf, isLid } from '../../../core/geometry/shell/boards'
import { EXAMPLE_BOXES } from '../../../core/geometry/shell/example-boxes'
import { shellOf } from '../../../core/geometry/shell/walls'
import { dot, moved, type Vector } from '../../../core/geometry/space'
import type { FlatPanel } from '../panel-sheet'
import { jointedPanels } from './jointed-panels'

/** Whether a place lies `wall` mm or more inside the box, from the box's own figures. */
function isInside(
  { W, H, D, backW, backH, noseWidthMm, noseLengthMm }: BoxDims,
  { x, y, z }: Vector,
  wall: number,
) {
  const between = (offCentre: number, atFront: number, growth: number) =>
    Math.abs(offCentre) < (atFront + growth * z) / 2 - wall * Math.hypot(1, growth / 2)
  return (
    z > wall &&
    z < D - wall &&
    between(y, H, (backH - H) / D) &&
    between(x, W, (backW - W) / D) &&
    (!noseLengthMm || between(x, noseWidthMm, (W - noseWidthMm) / noseLengthMm))
  )
}

/** Places scattered evenly near the boards' edges, where panels can collide or leave a gap. */
function placesNearEdges(boards: Board[], T: number): Vector[] {
  const scatter = (n: number, root: number) => (n * Math.sqrt(root)) % 1
  return boards.flatMap(({ outline, plane, wall }) =>
    Array.from({ length: 2500 }, (_, n) => {
      const [a, b] = [outline[n % outline.length], outline[(n + 1) % outline.length]]
      const x = a.x + scatter(n + 1, 2) * (b.x - a.x) + T * (3 * scatter(n + 1, 3) - 1.5)
      const y = a.y + scatter(n + 1, 2) * (b.y - a.y) + T * (3 * scatter(n + 1, 5) - 1.5)
      return moved(
        moved(moved(plane.origin, plane.right, x), plane.up, y),
        wall.normal,
        T * (0.2 - 1.6 * scatter(n + 1, 7)),
      )
    }),
  )
}

/** A place as a board's drawing sees it, and how far below the outer face it lies. */
function onBoard({ plane, wall }: Board, place: Vector): Point & { depth: number } {
  const from = moved(place, plane.origin, -1)
  return { x: dot(from, plane.right), y: dot(from, plane.up), depth: -dot(from, wall.normal) }
}

/** How far toward each side of the box a place lies. */
const TOWARD: Record<string, (place: Vector) => number> = {
  front: ({ z }) => -z,
  back: ({ z }) => z,
  left: ({ x }) => -x,
  right: ({ x }) => x,
  bottom: ({ y }) => -y,
  top: ({ y }) => y,
}

/** Which of a board's edges a builder finds under a name: the furthest to that side, or the one at that cheek. */
function edgeCalled(name: string, { plane, outline, edges }: Board): number {
  if (!TOWARD[name]) return edges.findIndex(({ neighbour }) => neighbour.name.toLowerCase() === name)
  const places = outline.map((a, i) => {
    const b = outline[(i + 1) % outline.length]
    const across = moved(plane.origin, plane.right, (a.x + b.x) / 2)
    return TOWARD[name](moved(across, plane.up, (a.y + b.y) / 2))
  })
  return places.indexOf(Math.max(...places))
}

/** The solid that a builder makes from the outline and the stated bevels. */
function sawn(board: Board, T: number) {
  const longer = board.edges.map(() => 0)
  for (const { edge, innerLonger } of bevelsOf(board, T)) longer[edgeCalled(edge, board)] = innerLonger
  return (place: Vector) => {
    const { x, y, depth } = onBoard(board, place)
    const isBehindEdge = (a: Point, i: number) => {
      const b = board.outline[(i + 1) % board.outline.length]
      const outside = ((x - a.x) * (b.y - a.y) - (y - a.y) * (b.x - a.x)) / Math.hypot(b.x - a.x, b.y - a.y)
      return outside < (longer[i] * depth) / T
    }
    return depth > 0 && depth < T && board.outline.every(isBehindEdge)
  }
}

/** The solid that a router makes from the drawing; `flare` widens the sockets toward the outer face. */
const routed =
  (board: Board, { outline, pockets = [] }: FlatPanel, T: number, flare: number) =>
  (place: Vector) => {
    const { x, y, depth } = onBoard(board, place)
    const pared = isLid(board.wall) ? flare * (1 - depth / T) : 0
    const along = board.outline.length === 4 ? Math.sign(x) * slopeOfRightEdge(board) : 0
    const isLeft = [-pared, pared].every(shift => {
      const step = shift / Math.hypot(1, along)
      return holds(outline, { x: x + along * step, y: y + step })
    })
    const isInPocket = pockets.some(pocket => depth > T - pocket.depth && holds(pocket.outline, { x, y }))
    return depth > 0 && depth < T && isLeft && !isInPocket
  }

function slopeOfRightEdge({ outline }: Board): number {
  const [a, b] = outline.filter(({ x }) => x > 0)
  return b ? (b.x - a.x) / (b.y - a.y || 1) : 0
}

describe.each(Object.entries(EXAMPLE_BOXES))('%s', (name, box) => {
  const shell = shellOf(box)!
  const { T, D } = shell
  const boards = shell.walls.map(wall => boardOf(shell, wall))
  const places = placesNearEdges(boards, T)
  /** Where there is wood that shouldn't be, none where it should, or two panels at once. */
  const misfits = (among: Vector[], solids: ((place: Vector) => boolean)[]) =>
    among.filter(place => {
      const isWall = isInside(box, place, 0) && !isInside(box, place, T)
      return solids.filter(solid => solid(place)).length !== Number(isWall)
    })

  test('the sawn panels fill the walls, and no two overlap', () => {
    expect(
      misfits(
        places,
        boards.map(board => sawn(board, T)),
      ).slice(0, 3),
    ).toEqual([])
  })

  test.each(['dado', 'rabbet', 'finger', 'dovetail'] as const)('so they do with a %s joint', joint => {
    const panels = jointedPanels(shell, joint)
    const flare = joint === 'dovetail' ? T * Math.tan((12 * Math.PI) / 180) : 0
    const solids = boards.map((board, i) => routed(board, panels[i], T, flare))
    // A router cuts square, so the drawing alone says all only away from the bevelled ends.
    const isSquare = ({ z }: Vector) =>
      (name === 'plain' && !flare) || (z > box.noseLengthMm + 1.5 * T && z < D - 1.5 * T)
    expect(misfits(places.filter(isSquare), solids).slice(0, 3)).toEqual([])

    const volume = (cut: FlatPanel[]) =>
      cut
        .flatMap(({ outline, pockets = [] }) => [
          areaOf(outline) * T,
          ...pockets.map(one => -areaOf(one.outline) * one.depth),
        ])
        .reduce((sum, part) => sum + part)
    // Outer faces overstate a mitred panel a little; one missing groove would weigh more.
    const gained = volume(panels) / volume(jointedPanels(shell, 'butt')) - 1
    if (!flare) expect(Math.abs(gained)).toBeLessThan(box.noseLengthMm ? 1e-3 : 1e-4)
  })
})

test('labels give the size of the cut list, what the joint adds, and each bevel', () => {
  const labels = (joint: 'dado' | 'dovetail') =>
    jointedPanels(shellOf(EXAMPLE_BOXES.wedge)!, joint).map(panel => panel.labels)
  expect(labels('dado')[1]).toEqual([
    'Back  314 x 507.7 mm, 18 mm thick',
    'dado: +6 mm at bottom, left, right and top edges',
    'bottom and top edges bevelled 4.0 deg, inner face 2.5 mm longer (1.3 mm at each)',
  ])
  expect(labels('dado')[0].slice(-2)).toEqual([
    'no openings for driver and port here:',
    'the Engineering Drawing has their sizes and places',
  ])
  expect(labels('dovetail')[4]).toEqual([
    'Left Side  563.9/507.7 x 400 mm, 18 mm thick',
    'dovetail: +18 mm at bottom and top edges, tails of 12.0 deg',
  ])
})

import type { Partition } from '../../contract/cad'
import { areaOf, cutOff, holds, type Point } from '../../core/geometry/outline'
import { fitBetween, planLine } from '../../core/geometry/plan-line'
import { Refusal } from '../refusal'
import type { Cavity } from './cavity'
import type { FlatPanel } from './panel-sheet'

/** The panel that makes this brace or shelf fit into the cabinet. */
export function partitionPanel(partition: Partition, cavity: Cavity): FlatPanel {
  const name = `${partition.label} #${partition.id}`
  const { outline, holes, mitres = [] } = shapeOf(partition, cavity)
  if (areaOf(outline) < 1) throw new Refusal(`${name} has no area inside the cabinet, so it can't be cut.`)
  const radius = partition.holeR * cavity.width
  return {
    outline,
    holes: radius > 0 ? holes.filter(hole => holds(outline, hole)).map(hole => ({ ...hole, radius })) : [],
    mitred: mitres.length > 0,
    labels: [name, `${thicknessOf(partition)} mm thick`, ...mitres],
  }
}

interface Shape {
  outline: Point[]
  holes: Point[]
  mitres?: string[]
}

const thicknessOf = ({ thickMm }: Partition) => thickMm || 18

function shapeOf(partition: Partition, cavity: Cavity): Shape {
  if (partition.type === 'h_brace') return brace(partition, cavity)
  if (partition.axis !== 'transverse' && partition.corners)
    return freeFace(partition, partition.corners, cavity)
  return standingPanel(partition, cavity)
}

const ordered = (a: number, b: number): [number, number] => (a < b ? [a, b] : [b, a])
const withinWalls = (share: number) => Math.min(1, Math.max(0, share))
const between = ([from, to]: [number, number], share: number) => from + share * (to - from)

/** Older records hold a hole's height in `nz`. */
const heightOf = ({ ny, nz }: Partition['holes'][number]) => ny ?? nz ?? 0.5

/** A brace lies flat: its outline is the one seen in plan. */
function brace(partition: Partition, { width, depth, walls }: Cavity): Shape {
  const [x0, x1] = ordered(withinWalls(partition.spanNxStart), withinWalls(partition.spanNxEnd))
  const z = ordered(withinWalls(partition.spanNzStart), withinWalls(partition.spanNzEnd))
  const rectangle = [
    { nx: x0, nz: z[0] },
    { nx: x1, nz: z[0] },
    { nx: x1, nz: z[1] },
    { nx: x0, nz: z[1] },
  ]
  const free = (partition.polyPoints?.length ?? 0) >= 3 ? partition.polyPoints : undefined
  const corners = (free ?? rectangle).map(({ nx, nz }) => ({ x: nx * width, y: nz * depth }))
  // A brace drawn freely has no holes, whatever the record holds; those of any other spread over its depth.
  const holes = free ? [] : partition.holes
  return {
    outline: withoutRepeats(walls.reduce(cutOff, corners)),
    holes: holes.map(({ nx }, i) => ({
      x: nx * width,
      y: between(z, (i + 1) / (holes.length + 1)) * depth,
    })),
  }
}

/** A double click leaves its point twice. */
const withoutRepeats = (outline: Point[]) =>
  outline.filter(({ x, y }, i) => {
    const before = outline.at(i - 1) as Point
    return Math.hypot(x - before.x, y - before.y) > 0.01
  })

/** A shelf whose four corners were moved one by one, seen from the side. */
function freeFace(
  partition: Partition,
  { c1, c2, c3, c4 }: NonNullable<Partition['corners']>,
  { height, depth }: Cavity,
): Shape {
  const z = ordered(partition.spanNzStart, partition.spanNzEnd)
  const y = ordered(withinWalls(partition.spanNyStart), withinWalls(partition.spanNyEnd))
  return {
    outline: withoutRepeats([c1, c2, c3, c4].map(({ nz, ny }) => ({ x: nz * depth, y: ny * height }))),
    holes: partition.holes.map(hole => ({
      x: between(z, hole.nx) * depth,
      y: between(y, heightOf(hole)) * height,
    })),
  }
}

/** Both ends of a shelf's middle plane as seen in plan; `y` is depth. */
function endsInPlan(partition: Partition, { width, depth }: Cavity): [Point, Point] {
  const at = ({ nx, nz }: { nx: number; nz: number }): Point => ({ x: nx * width, y: nz * depth })
  if (partition.axis === 'transverse') {
    const [left, right] = ordered(partition.spanNxStart, partition.spanNxEnd)
    return [at({ nx: left, nz: partition.nz }), at({ nx: right, nz: partition.nz })]
  }
  if (partition.planPoints) return [at(partition.planPoints.p1), at(partition.planPoints.p2)]
  // The depth pair of a turned shelf gives its length and the depth about which it turns.
  const [front, back] = ordered(partition.spanNzStart, partition.spanNzEnd)
  const pivot = at({ nx: partition.nx, nz: (front + back) / 2 })
  const half = ((back - front) * depth) / 2
  const angle = (partition.angleDeg * Math.PI) / 180
  const [dx, dy] = [-Math.sin(angle) * half, Math.cos(angle) * half]
  return [
    { x: pivot.x - dx, y: pivot.y - dy },
    { x: pivot.x + dx, y: pivot.y + dy },
  ]
}

/** A shelf stands upright on its line, as high as the cabinet is there. */
function standingPanel(partition: Partition, cavity: Cavity): Shape {
  const line = planLine(...endsInPlan(partition, cavity))
  const thickness = thicknessOf(partition)
  const fit = line.length > 1 && fitBetween(cavity.walls, line, thickness)
  if (!fit) return { outline: [], holes: [] }

  const [low, high] = ordered(withinWalls(partition.spanNyStart), withinWalls(partition.spanNyEnd))
  /** Under a sloping ceiling the panel's two faces differ in height; the higher one counts. */
  const edge = (share: number, mm: number, outer: typeof Math.max) =>
    outer(...[1, -1].map(face => cavity.heightAt(share, line.at(mm, (face * thickness) / 2).y)))
  return {
    outline: [
      { x: fit.from, y: edge(low, fit.from, Math.min) },
      { x: fit.to, y: edge(low, fit.to, Math.min) },
      { x: fit.to, y: edge(high, fit.to, Math.max) },
      { x: fit.from, y: edge(high, fit.from, Math.max) },
    ],
    holes: partition.holes.map(hole => {
      const x = hole.nx * line.length
      return { x, y: cavity.heightAt(between([low, high], heightOf(hole)), line.at(x).y) }
    }),
    mitres: fit.mitres,
  }
}

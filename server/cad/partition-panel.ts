import type { Partition } from '../../contract/cad'
import type { SidePoint } from '../../contract/design-element'
import { type Axis, between, type Span, spanOf } from '../../core/geometry/element-place'
import { areaOf, cutOff, holds, type Point } from '../../core/geometry/outline'
import {
  freeCornersOf,
  freeOutlineOf,
  holeRadiusOf,
  holesOf,
  thicknessOf,
} from '../../core/geometry/panel-record'
import { fitBetween, planLine } from '../../core/geometry/plan-line'
import { endsInPlan, inPlan, reachingWall, reachingWalls } from '../../core/geometry/shelf-in-plan'
import { clamp } from '../../core/numbers'
import { Refusal } from '../refusal'
import type { Cavity } from './cavity'
import type { FlatPanel } from './panel-sheet'

/** The panel that makes this brace or shelf fit into the cabinet. */
export function partitionPanel(partition: Partition, cavity: Cavity): FlatPanel {
  const name = `${partition.label} #${partition.id}`
  const { outline, holes, mitres = [] } = shapeOf(partition, cavity)
  if (areaOf(outline) < 1) throw new Refusal(`${name} has no area inside the cabinet, so it can't be cut.`)
  const radius = holeRadiusOf(partition, cavity.iW)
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

function shapeOf(partition: Partition, cavity: Cavity): Shape {
  if (partition.type === 'h_brace') return brace(partition, cavity)
  const corners = freeCornersOf(partition)
  return corners ? freeFace(partition, corners, cavity) : standingPanel(partition, cavity)
}

function spanWithinWalls(partition: Partition, axis: Axis): Span {
  const [low, high] = spanOf(partition, axis)
  return [clamp(low, 0, 1), clamp(high, 0, 1)]
}

/** A brace lies flat: its outline is the one seen in plan. */
function brace(partition: Partition, cavity: Cavity): Shape {
  const [x, z] = [spanWithinWalls(partition, 'x'), spanWithinWalls(partition, 'z')]
  const rectangle = [
    { nx: x[0], nz: z[0] },
    { nx: x[1], nz: z[0] },
    { nx: x[1], nz: z[1] },
    { nx: x[0], nz: z[1] },
  ]
  const free = freeOutlineOf(partition)
  const corners = (free ?? rectangle)
    .map(corner => inPlan(corner, cavity))
    .map(({ x, y }) => ({ x: reachingWall(x, cavity.iW, cavity.overhangAt(y)), y }))
  // A brace drawn freely has no holes, whatever the record holds; those of any other spread over its depth.
  const holes = free ? [] : holesOf(partition)
  return {
    outline: withoutRepeats(cavity.walls.reduce(cutOff, corners)),
    holes: holes.map(({ u }, i) => inPlan({ nx: u, nz: between(z, (i + 1) / (holes.length + 1)) }, cavity)),
  }
}

/** A double click leaves its point twice. */
const withoutRepeats = (outline: Point[]) =>
  outline.filter(({ x, y }, i) => {
    const before = outline.at(i - 1) as Point
    return Math.hypot(x - before.x, y - before.y) > 0.01
  })

/** A shelf whose four corners were moved one by one, seen from the side. */
function freeFace(partition: Partition, corners: SidePoint[], { iH, iD }: Cavity): Shape {
  const [z, y] = [spanOf(partition, 'z'), spanWithinWalls(partition, 'y')]
  return {
    outline: withoutRepeats(corners.map(({ nz, ny }) => ({ x: nz * iD, y: ny * iH }))),
    holes: holesOf(partition).map(({ u, v }) => ({ x: between(z, u) * iD, y: between(y, v) * iH })),
  }
}

/** A shelf stands upright on its line, as high as the cabinet is there. */
function standingPanel(partition: Partition, cavity: Cavity): Shape {
  const ends = endsInPlan(partition, cavity)
  const stored = planLine(...ends)
  const reaching = reachingWalls(ends, cavity.iW, cavity.overhangAt(cavity.iD))
  const line = planLine(...reaching)
  const thickness = thicknessOf(partition)
  const fit = stored.length > 1 && fitBetween(cavity.walls, line, thickness)
  if (!fit) return { outline: [], holes: [] }

  const [low, high] = spanWithinWalls(partition, 'y')
  /** Under a sloping ceiling the panel's two faces differ in height; the higher one counts. */
  const edge = (share: number, mm: number, outer: typeof Math.max) =>
    outer(...[1, -1].map(face => cavity.heightAt(share, line.at(mm, (face * thickness) / 2).y)))
  // Holes stay where the sheets show them, however far the ends were carried.
  const carried = planLine(reaching[0], ends[0]).length
  return {
    outline: [
      { x: fit.from, y: edge(low, fit.from, Math.min) },
      { x: fit.to, y: edge(low, fit.to, Math.min) },
      { x: fit.to, y: edge(high, fit.to, Math.max) },
      { x: fit.from, y: edge(high, fit.from, Math.max) },
    ],
    holes: holesOf(partition).map(({ u, v }) => {
      const x = carried + u * stored.length
      return { x, y: cavity.heightAt(between([low, high], v), line.at(x).y) }
    }),
    mitres: fit.mitres,
  }
}

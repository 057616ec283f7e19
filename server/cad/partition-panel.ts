import type { Partition } from '../../contract/cad'
import type { Cavity } from '../../core/geometry/interior/cavity'
import { type Axis, between, type Span, spanOf } from '../../core/geometry/interior/element-place'
import { freeOutlineOf, holeRadiusOf, holesOf, thicknessOf } from '../../core/geometry/interior/panel-record'
import { holeOn, shelfCut } from '../../core/geometry/interior/shelf-cut'
import { inPlan, reachingWall } from '../../core/geometry/interior/shelf-in-plan'
import { areaOf, cutOff, holds, type Point } from '../../core/geometry/outline'
import { clamp } from '../../core/numbers'
import { Refusal } from '../refusal'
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
  const cut = shelfCut(partition, cavity)
  const holes = holesOf(partition).map(hole => holeOn(cut, hole))
  return { outline: withoutRepeats(cut.outline), holes, mitres: cut.mitres }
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

import type { Partition } from '../../contract/cad'
import { braceCut } from '../../core/geometry/interior/brace-cut'
import type { Cavity } from '../../core/geometry/interior/cavity'
import { between } from '../../core/geometry/interior/element-place'
import {
  freeOutlineOf,
  holeRadiusOf,
  holesOf,
  isAirtight,
  thicknessOf,
} from '../../core/geometry/interior/panel-record'
import { holeOn, shelfCut } from '../../core/geometry/interior/shelf-cut'
import { areaOf, boundsOf, holds, type Point } from '../../core/geometry/outline'
import { Refusal } from '../refusal'
import type { FlatPanel } from './panel-sheet'

/** The panel that makes this brace or shelf fit into the cabinet. */
export function partitionPanel(partition: Partition, cavity: Cavity): FlatPanel {
  const name = `${partition.label} #${partition.id}`
  const { outline, holes: places, mitres } = shapeOf(partition, cavity)
  if (areaOf(outline) < 1) throw new Refusal(`${name} has no area inside the cabinet, so it can't be cut.`)
  const radius = holeRadiusOf(partition, cavity.iW)
  const holes = radius > 0 ? places.filter(place => holds(outline, place)) : []
  // The hole may be wanted, for a driver or a cable.
  const isLeaky = holes.length > 0 && isAirtight(partition)
  return {
    outline,
    holes: holes.map(hole => ({ ...hole, radius })),
    mitred: mitres.length > 0,
    labels: [
      name,
      `${thicknessOf(partition)} mm thick`,
      ...mitres,
      ...(isLeaky ? ['simulated airtight, as if it had no hole'] : []),
    ],
  }
}

interface Shape {
  outline: Point[]
  holes: Point[]
  mitres: string[]
}

function shapeOf(partition: Partition, cavity: Cavity): Shape {
  if (partition.type === 'h_brace') return brace(partition, cavity)
  const cut = shelfCut(partition, cavity)
  const holes = holesOf(partition).map(hole => holeOn(cut, hole))
  return { outline: withoutRepeats(cut.outline), holes, mitres: cut.mitres }
}

/** A brace drawn freely has no holes, whatever the record holds; those of any other spread over its depth. */
function brace(partition: Partition, cavity: Cavity): Shape {
  const { outline, mitres } = braceCut(partition, cavity)
  const { minY, maxY } = boundsOf(outline)
  const holes = freeOutlineOf(partition) ? [] : holesOf(partition)
  return {
    outline: withoutRepeats(outline),
    holes: holes.map(({ u }, i) => ({
      x: u * cavity.iW,
      y: between([minY, maxY], (i + 1) / (holes.length + 1)),
    })),
    mitres,
  }
}

/** A double click leaves its point twice. */
const withoutRepeats = (outline: Point[]) =>
  outline.filter(({ x, y }, i) => {
    const before = outline.at(i - 1) as Point
    return Math.hypot(x - before.x, y - before.y) > 0.01
  })

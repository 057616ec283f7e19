import type { Partition } from '../../contract/cad'
import { braceCut } from '../../core/geometry/interior/brace-cut'
import type { Cavity } from '../../core/geometry/interior/cavity'
import { holeRadiusOf, holesOf, isAirtight, thicknessOf } from '../../core/geometry/interior/panel-record'
import { holeOn, shelfCut } from '../../core/geometry/interior/shelf-cut'
import { areaOf, holds, type Point } from '../../core/geometry/outline'
import { inLanguage } from '../language'
import { Refusal } from '../refusal'
import type { FlatPanel } from './panel-sheet'

/** The panel that makes this brace or shelf fit into the cabinet. */
export function partitionPanel(partition: Partition, cavity: Cavity): FlatPanel {
  const name = `${partition.label} #${partition.id}`
  const { outline, holes: places, mitres } = shapeOf(partition, cavity)
  if (areaOf(outline) < 1) {
    throw new Refusal(
      inLanguage({
        id: `${name} tidak punya luas di dalam kabinet, jadi tidak bisa dipotong.`,
        en: `${name} has no area inside the cabinet, so it can't be cut.`,
      }),
    )
  }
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
  if (partition.type === 'h_brace') {
    const { outline, ...rest } = braceCut(partition, cavity)
    return { outline: withoutRepeats(outline), ...rest }
  }
  const cut = shelfCut(partition, cavity)
  const holes = holesOf(partition).map(hole => holeOn(cut, hole))
  return { outline: withoutRepeats(cut.outline), holes, mitres: cut.mitres }
}

/** A double click leaves its point twice. */
const withoutRepeats = (outline: Point[]) =>
  outline.filter(({ x, y }, i) => {
    const before = outline.at(i - 1) as Point
    return Math.hypot(x - before.x, y - before.y) > 0.01
  })

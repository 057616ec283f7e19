/*
 * Turns one partition of a design into the flat panel that the sheet draws. `panelCut` works out
 * outline, holes and mitre notes against the cavity, and an outline with next to no area ends in a
 * `Refusal` in both languages. What a drawing can't show, such as thickness, mitres and warnings,
 * goes into the labels.
 */
import type { InternalPanelsRequest, Partition } from '../../contract/cad'
import type { Cavity } from '../../core/geometry/interior/cavity'
import { CUT_OPEN, nearlyCloses } from '../../core/geometry/interior/closing-panels'
import { panelCut } from '../../core/geometry/interior/panel-cut'
import { isAirtight, thicknessOf } from '../../core/geometry/interior/panel-record'
import { areaOf } from '../../core/geometry/outline'
import { Refusal } from '../refusal'
import type { FlatPanel } from './panel-sheet'

/** The panel that makes this brace or shelf of a design fit into the cabinet. */
export function partitionPanel(
  partition: Partition,
  cavity: Cavity,
  { elements, panelsAreOpen }: Pick<InternalPanelsRequest, 'elements' | 'panelsAreOpen'>,
): FlatPanel {
  const name = `${partition.label} #${partition.id}`
  const { outline, holes, mitres } = panelCut(partition, cavity)
  if (areaOf(outline) < 1) {
    throw new Refusal({
      id: `${name} tidak punya luas di dalam kabinet, jadi tidak bisa dipotong.`,
      en: `${name} has no area inside the cabinet, so it can't be cut.`,
    })
  }
  // The hole may be wanted, for a driver or a cable.
  const isLeaky = holes.length > 0 && isAirtight(partition)
  // `mitred` and the labels both come from `mitres`, so a panel drawn on the mitred layer also
  // says how its edges are cut. The name stays first, as the labels are written from the top down.
  return {
    outline,
    holes,
    mitred: mitres.length > 0,
    labels: [
      name,
      `${thicknessOf(partition)} mm thick`,
      ...mitres,
      ...(isLeaky ? ['simulated airtight, as if it had no hole'] : []),
      ...(panelsAreOpen && nearlyCloses(partition, elements, cavity) ? [CUT_OPEN] : []),
    ],
  }
}

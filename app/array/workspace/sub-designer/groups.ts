import type { SubGroup } from '../../model/array-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { noteDelayByHand } from '../../model/subwoofers/sub-alignment'
import { duplicateOf, newSubGroup } from '../../model/subwoofers/sub-group'
import * as common from '../../model/subwoofers/sub-group-delay'
import { regenerateSubgrid, wholeCounts } from '../../model/subwoofers/subgrid-layout'
import { autoAlignGroupToTop, joinTop } from '../../model/subwoofers/top-alignment'
import { demandPlaces } from '../../model/venue-limits'
import { acousticScene } from '../active-speakers'
import { addSpeakers } from '../add-speakers'
import { demandCount, demandRoomFor } from '../cabinet-allowance'
import { changed, commit, nextId, P } from '../project-store'
import { chooseObject, clearMultiSel, selection } from '../selection'

// What can be done with a sub group, each as one edit. Names may repeat, so these operations take the record. Those
// that add cabinets throw when the venue is full.

export interface CommitOptions {
  /** false for an edit from a field of the inspector, which would lose its focus. */
  renderInspector?: boolean
}

function finish({ renderInspector = true }: CommitOptions = {}): void {
  if (renderInspector) commit()
  else changed()
}

/** A new group: one row under the TOP speakers. */
export function addGroup(count: number): SubGroup {
  const group = newSubGroup(nextId(), count, P, MODELS)
  addSpeakers(group)
  return group
}

/** Places the cabinets by the grid. */
export function layOut(group: SubGroup, options?: CommitOptions): void {
  const { subgrid, elementX = [] } = group
  const columns = subgrid._generatedPerRow
  const places = placesOf(group)
  regenerateSubgrid(group, MODELS)
  if (placesOf(group) !== places) common.outdateDesign(group)
  // The numbers of the selected cabinets now mean others, or none.
  if (subgrid.perRow !== columns || group.elementX!.length < elementX.length) deselectCabinets(group)
  finish(options)
}

const placesOf = ({ elementX, elementY, elementZ }: SubGroup) =>
  JSON.stringify([elementX, elementY, elementZ])

function deselectCabinets({ id }: SubGroup): void {
  if (selection.selCabinet?.id === id) selection.selCabinet = null
  if (selection.multiSelGroupId === id) clearMultiSel()
  if (selection.pickedBefore?.selCabinet?.id === id) selection.pickedBefore.selCabinet = null
}

/** Another row behind the others, or another tier on top. A spacing in m holds for all rows. */
export function addRow(group: SubGroup, spacingZ = group.subgrid.spacingZ): void {
  const counts = wholeCounts({ ...group.subgrid, rows: group.subgrid.rows + 1 })
  demandCount(counts.rows * counts.perRow, group)
  Object.assign(group.subgrid, counts, { spacingZ })
  layOut(group)
}

/** A copy becomes a group of its own, `distance` m behind, and the selection. */
export function duplicate(group: SubGroup, distance: number, flipPolarity: boolean): SubGroup {
  demandPlaces(P, 'spk')
  demandRoomFor([group])
  const copy = duplicateOf(group, nextId(), distance, flipPolarity, P)
  P.spk.push(copy)
  chooseObject('spk', copy.id)
  commit()
  return copy
}

/** Another common delay, ms: `by` so much more, or `to` this one in place of the present. */
export function delayGroup(group: SubGroup, delay: { by: number } | { to: number }, options?: CommitOptions) {
  const [change, ms] =
    'by' in delay ? [common.groupDelayShift, delay.by] : [common.setGroupDelayOffset, delay.to]
  if (!Number.isFinite(ms)) return
  change(group, ms)
  noteDelayByHand(group, acousticScene())
  finish(options)
}

export const alignmentToTop = (group: SubGroup) => autoAlignGroupToTop(group, acousticScene())

/** Lets the group arrive with the TOP speakers, and with it all that makes a pattern with it. */
export function alignToTop(group: SubGroup, options?: CommitOptions) {
  const scene = acousticScene()
  const alignment = autoAlignGroupToTop(group, scene)
  joinTop([group, ...alignment.others], scene)
  finish(options)
  return alignment
}

import { cabinetCount, isSubGroup, type SubGroup } from '../../model/array-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import {
  identifySubSpeakers,
  identifyTopSpeakers,
  recommendSubCount,
  subSpeakerLabels,
} from '../../model/subwoofers/sub-speakers'
import { SubgridUnit, subgridUnits } from '../../model/subwoofers/subgrid-unit'
import { findSpeaker } from '../find-by-name'
import { P } from '../project-store'
import { subComposerApplySpacing, subComposerAuto, subComposerCandidates } from './composer'
import { getSubDesignerState } from './designer-state'
import { addGroup, addRow, alignmentToTop, type CommitOptions, delayGroup, duplicate, layOut } from './groups'

/** The first group of that name. Throws a text for the user when it is no group, or a single cabinet. */
function groupNamed(name: string, hint = ''): SubGroup {
  const found = findSpeaker(name)
  if (!(found instanceof SubgridUnit) && isSubGroup(found)) return found
  throw new Error(`"${name}" bukan grup sub (subgrid)${hint}.`)
}
const CABINET_HINT = ' — pilih nama grup, bukan nama kabinet satuan'

const names = (records: readonly { name: string }[]) => records.map(({ name }) => name)

interface GridSpacing {
  spacingX?: number | null
  spacingZ?: number | null
}

/** m. What isn't above 0 stays as it is. */
function takeSpacing({ subgrid }: SubGroup, { spacingX, spacingZ }: GridSpacing): void {
  if (Number(spacingX) > 0) subgrid.spacingX = Number(spacingX)
  if (Number(spacingZ) > 0) subgrid.spacingZ = Number(spacingZ)
}

function setSubgridSpacing(groupName: string, spacing: GridSpacing = {}) {
  const group = groupNamed(groupName, CABINET_HINT)
  takeSpacing(group, spacing)
  layOut(group)
  const { spacingX, spacingZ, rows, perRow } = group.subgrid
  return { name: group.name, spacingX, spacingZ, rows, perRow, totalElements: cabinetCount(group) }
}

/** Adds a row behind the group. A spacing in m holds for all its rows. */
function addSubCardioidRow(groupName: string, spacingZ?: number | null) {
  const group = groupNamed(groupName, CABINET_HINT)
  addRow(group, Number(spacingZ) > 0 ? Number(spacingZ) : undefined)
  return { name: group.name, rows: group.subgrid.rows, totalElements: cabinetCount(group) }
}

/** Puts a copy of the group behind it, by one row spacing unless told otherwise. */
function duplicateSubGroup(groupName: string, spacingZ?: number | null, flipPolarity?: boolean | null) {
  const group = groupNamed(groupName, CABINET_HINT)
  const distance = Number.isFinite(spacingZ) && spacingZ ? spacingZ : group.subgrid.spacingZ
  const copy = duplicate(group, distance, flipPolarity !== false)
  return { name: copy.name, spacingZ: distance, totalElements: cabinetCount(copy) }
}

/** Designs the delays of one group, as if there were no other subwoofers. */
const runGroupAutoDelay = (
  groupName: string,
  goal?: string | null,
  anchor?: string | null,
  tuneHz?: number | null,
) => subComposerAuto({ units: subgridUnits(groupNamed(groupName), MODELS), goal, anchor, tuneHz })

/** The members of `Array3D` for subwoofers. */
export const subDesigner = {
  subComposerAuto,
  subComposerCandidates,
  subComposerApplySpacing,
  setSubgridSpacing,
  getSubDesignerState,
  identifySubSpeakers: () => names(identifySubSpeakers(P, MODELS)),
  identifyTopSpeakers: () => names(identifyTopSpeakers(P, MODELS)),
  subSpeakerLabels: () => subSpeakerLabels(P, MODELS),
  recommendSubCount,
  addSubGroup: (count: number) => [addGroup(count).name],
  addSubCardioidRow,
  duplicateSubGroup,
  groupDelayShift: (groupName: string, deltaMs: number, options?: CommitOptions) =>
    delayGroup(groupNamed(groupName), { by: deltaMs }, options),
  setGroupDelayOffset: (groupName: string, targetMs: number, options?: CommitOptions) =>
    delayGroup(groupNamed(groupName), { to: targetMs }, options),
  autoAlignGroupToTop: (groupName: string) => alignmentToTop(groupNamed(groupName)),
  runGroupAutoDelay,
}

import { mean } from '../../../../core/numbers'
import type { ArrayProject, SubGroup } from '../array-project'
import { newSpeaker } from '../default-project'
import type { Catalogue } from '../loudspeakers/loudspeaker-catalogue'
import { identifyTopSpeakers, nextSubArrayIndex } from './sub-speakers'
import { regenerateSubgrid, wholeCounts } from './subgrid-layout'

const MODEL = 'kx18'
/** Centre to centre, m. */
const SPACING = 1.2
/** m */
const HEIGHT = 0.3
/** Where a group stands when there is nothing to stand under, m. */
const NO_TOP_Z = 0.5

/** A new group of one row under the middle of the TOP speakers before the audience, or of those among it. */
export function newSubGroup(id: number, count: number, project: ArrayProject, models: Catalogue): SubGroup {
  const all = identifyTopSpeakers(project, models)
  const before = all.filter(({ z }) => z <= project.aud.z0)
  const tops = before.length ? before : all
  const [x, z] = tops.length ? [mean(tops.map(({ x }) => x)), mean(tops.map(({ z }) => z))] : [0, NO_TOP_Z]
  const name = `Sub Array ${nextSubArrayIndex(project)}`
  const group: SubGroup = {
    ...newSpeaker(id, name, MODEL, { x, y: HEIGHT, z, splays: [] }),
    subgrid: {
      ...wholeCounts({ rows: 1, perRow: count }),
      spacingX: SPACING,
      spacingZ: SPACING,
      spacingY: models.get(MODEL)?.h,
      layout: 'gradient',
      groundReflection: true,
    },
  }
  regenerateSubgrid(group, models)
  return group
}

/**
 * A copy of the group, `distance` m behind it or, when negative, in front of it. Turned round in polarity it makes the
 * rear row of a cardioid.
 */
export function duplicateOf(
  group: SubGroup,
  id: number,
  distance: number,
  flipPolarity: boolean,
  project: ArrayProject,
): SubGroup {
  const copy = structuredClone(group)
  copy.id = id
  copy.name = `Sub Array ${nextSubArrayIndex(project)}`
  copy.z -= distance
  copy.elementZ = copy.elementZ?.map(z => z - distance)
  copy.elementPol = copy.elementX?.map((_, i) => Boolean(copy.elementPol?.[i]) !== flipPolarity)
  // What the last delay design reported was heard at the other place.
  delete copy.subgrid._lastAutoDelayResult
  delete copy.subgrid._lastAutoDelayError
  return copy
}

import { isSubGroup, type SubGroup } from '../../model/array-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { isSubRange } from '../../model/loudspeakers/loudspeaker-model'
import { identifyTopSpeakers, recommendSubCount } from '../../model/subwoofers/sub-speakers'
import { P } from '../project-store'

/** Every subwoofer of the project and how its delays were designed, for the assistant. */
export function getSubDesignerState() {
  const subs = P.spk.filter(({ model }) => MODELS.has(model) && isSubRange(MODELS.get(model)!))
  const topArraysCount = identifyTopSpeakers(P, MODELS).length
  return {
    groups: subs.filter(isSubGroup).map(groupState),
    standaloneSubs: subs
      .filter(sub => !isSubGroup(sub))
      .map(({ name, model, x, z, delay, pol }) => ({ name, model, x, z, delay, pol: Boolean(pol) })),
    topArraysCount,
    recommendedSubCount: recommendSubCount(topArraysCount),
  }
}

function groupState({ name, model, elementX, subgrid }: SubGroup) {
  const { rows, perRow, layout = 'gradient', spacingX, spacingZ } = subgrid
  const { autoDelayGoal = null, autoDelayAnchor = null, autoDelayTuneHz = null } = subgrid
  return {
    name,
    model,
    rows,
    perRow,
    layout,
    spacingX,
    spacingZ,
    totalElements: elementX?.length ?? 0,
    autoDelayGoal,
    autoDelayAnchor,
    autoDelayTuneHz,
    lastAutoDelayResult: lastResult(subgrid._lastAutoDelayResult),
    lastAutoDelayError: subgrid._lastAutoDelayError ?? null,
  }
}

/** The figures without the list of cabinets. */
function lastResult(result: SubGroup['subgrid']['_lastAutoDelayResult']) {
  if (!result) return null
  const { anchor, subs, topRef, ...figures } = result
  return figures
}

/*
 * Gathers a plain snapshot of the project's subwoofers, split into groups and single boxes. Each
 * group passes through lastDesign, which compares the stored basis with the present one, so a
 * design that no longer holds arrives as a null result with a message.
 */
import { cabinetCount, isSubGroup, type SubGroup } from '../../model/array-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { isSubRange } from '../../model/loudspeakers/loudspeaker-model'
import type { SubComposerResult } from '../../model/subwoofers/sub-composer-result'
import { identifyTopSpeakers, recommendSubCount } from '../../model/subwoofers/sub-speakers'
import { P } from '../project-store'
import { lastDesign } from './composer'

/** Every subwoofer of the project and how its delays were designed, for the assistant. */
export function getSubDesignerState() {
  // The has check comes first because isSubRange needs a model; speakers whose model the catalogue
  // lacks are left out.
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

function groupState(group: SubGroup) {
  const { name, model, subgrid } = group
  // Both are null for a group with neither a stored design nor a stored error.
  const { result, error } = lastDesign(group)
  const { rows, perRow, layout = 'gradient', spacingX, spacingZ } = subgrid
  // Null instead of undefined keeps these keys in JSON.
  const { autoDelayGoal = null, autoDelayAnchor = null, autoDelayTuneHz = null } = subgrid
  return {
    name,
    model,
    rows,
    perRow,
    layout,
    spacingX,
    spacingZ,
    totalElements: cabinetCount(group),
    autoDelayGoal,
    autoDelayAnchor,
    autoDelayTuneHz,
    lastAutoDelayResult: result && figuresOf(result),
    lastAutoDelayError: error,
  }
}

/** Without the list of cabinets. */
function figuresOf({ anchor, subs, topRef, ...figures }: SubComposerResult) {
  // The anchor and topRef are dropped too.
  return figures
}

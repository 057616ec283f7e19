import { tr } from '../../../shell/i18n/tr'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import * as candidates from '../../model/subwoofers/sub-candidates'
import * as composer from '../../model/subwoofers/sub-composer'
import type { SubComposerResult } from '../../model/subwoofers/sub-composer-result'
import { subComposerArrange } from '../../model/subwoofers/sub-placement'
import { eachCabinet, identifySubSpeakers, type Sub } from '../../model/subwoofers/sub-speakers'
import { SubgridUnit } from '../../model/subwoofers/subgrid-unit'
import { acousticScene, rebuildEls } from '../active-speakers'
import { findSpeaker } from '../find-by-name'
import { commit, P } from '../project-store'

/** Which subwoofers are meant: all of the project without either. A group's name stands for its cabinets. */
interface SubChoice {
  units?: readonly Sub[] | null
  names?: readonly string[] | null
}

function chosenSubs({ units, names }: SubChoice): Sub[] {
  if (units?.length) return eachCabinet(units, MODELS)
  if (names?.length) return eachCabinet(names.map(findSpeaker), MODELS)
  return identifySubSpeakers(P, MODELS)
}

function finish(): void {
  rebuildEls()
  commit()
}

/** Gives the subwoofers the delays and polarities that suit the goal best. */
export function subComposerAuto(options: SubChoice & composer.SubComposerOptions = {}): SubComposerResult {
  const result = composer.subComposerAuto(chosenSubs(options), acousticScene(), options)
  finish()
  return result
}

/** Compares all goals and keeps none of them. */
export function subComposerCandidates(options: SubChoice & Omit<composer.SubComposerOptions, 'goal'> = {}) {
  const ranked = candidates.subComposerCandidates(chosenSubs(options), acousticScene(), options)
  finish()
  return ranked
}

/** Puts the subwoofers that stand alone in line, `spacingM` m apart. Those in groups keep their grid. */
export function subComposerApplySpacing({ spacingM, axis, ...choice }: SubChoice & Spacing) {
  if (!(Number(spacingM) > 0)) throw new Error(tr('subcomp_spacing_need_value'))
  const subs = chosenSubs(choice)
  if (subs.length < 2) throw new Error(`${tr('subcomp_need2_subtosub')}${subs.length}.`)
  const standalone = subs.filter(sub => !(sub instanceof SubgridUnit))
  if (!standalone.length) throw new Error(tr('subcomp_spacing_all_grouped'))
  subComposerArrange(standalone, Number(spacingM), axis === 'z' ? 'z' : 'x')
  finish()
  return { movedCount: standalone.length, skippedGroupedCount: subs.length - standalone.length }
}

interface Spacing {
  spacingM?: number | null
  /** "z" from front to back, anything else from left to right. */
  axis?: string | null
}

import { rounded } from '../../../../core/numbers'
import { tr } from '../../../shell/i18n/tr'
import type { ArraySpeaker, SubGroup } from '../../model/array-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { type AcousticElement, elementsOf, isHeard } from '../../model/prediction/elements'
import { alignedMs, NEXT_TO, patternsOf, speakerOf } from '../../model/subwoofers/sub-alignment'
import * as candidates from '../../model/subwoofers/sub-candidates'
import * as composer from '../../model/subwoofers/sub-composer'
import type { SubComposerResult, SubSetting } from '../../model/subwoofers/sub-composer-result'
import { listeningPoints } from '../../model/subwoofers/sub-listening'
import { closeColumn, subComposerArrange } from '../../model/subwoofers/sub-placement'
import {
  eachCabinet,
  elementsOfSubs,
  identifySubSpeakers,
  identifyTopSpeakers,
  type Sub,
} from '../../model/subwoofers/sub-speakers'
import { SubgridUnit, subgridUnits } from '../../model/subwoofers/subgrid-unit'
import { acousticScene, rebuildEls } from '../active-speakers'
import { findSpeaker } from '../find-by-name'
import { commit, P } from '../project-store'

/** Which subwoofers are meant: all of the project without either. A group's name stands for its cabinets. */
interface SubChoice {
  units?: readonly Sub[] | null
  names?: readonly string[] | null
}

function chosenSubs({ units, names }: SubChoice): Sub[] {
  const chosen = units?.length ? units : names?.map(name => findSpeaker(name))
  return chosen?.length ? eachCabinet(chosen, MODELS) : identifySubSpeakers(P, MODELS)
}

/**
 * All that the figures of a design follow from, as text: they hold for as long as it stays the same. What a pattern is
 * delayed by as a whole doesn't count, nor does what aligning has given the TOP speakers.
 */
export function designBasis(subs: readonly Sub[], anchor: string): string {
  const scene = acousticScene()
  const tops = identifyTopSpeakers(P, MODELS).filter(top => anchor === 'top' && isHeard(top, scene))
  const elements = [
    ...patternsOf(scene).map(pattern => {
      const own = subs.filter(sub => pattern.includes(speakerOf(sub)))
      return withoutDelay(elementsOfSubs(own, scene).flat(), Math.min(...own.map(({ delay }) => delay)))
    }),
    ...tops.map(top => withoutDelay(elementsOf(top, scene), alignedMs(top) ?? 0)),
  ].flat()
  const models = new Set(elements.map(({ m }) => m))
  return JSON.stringify([
    elements.map(({ m, ...element }) => element),
    [...models],
    listeningPoints(subs, scene),
    P.walls,
  ])
}

const withoutDelay = (elements: AcousticElement[], ms: number) =>
  elements.map(element => ({ ...element, delay: rounded(element.delay - ms / 1000, 7) }))

/** A design that holds, with what its subwoofers and the TOP speakers have been delayed by since. */
export const presentDesign = (result: SubComposerResult, subs: readonly Sub[]): SubComposerResult => ({
  ...result,
  subs: presentSettings(result.subs, subs),
  earlyTop: result.topRef && composer.earliestTop(subs, acousticScene()),
})

function presentSettings(settings: readonly SubSetting[], subs: readonly Sub[]): SubSetting[] {
  // Names may repeat.
  const delays = new Map<string, number[]>()
  for (const { name, delay } of subs) {
    if (!delays.get(name)?.push(delay)) delays.set(name, [delay])
  }
  return settings.map(setting => ({
    ...setting,
    delayMs: delays.get(setting.name)?.shift() ?? setting.delayMs,
  }))
}

/** The last design of a group's delays, or why there is none that holds. */
export function lastDesign(group: SubGroup) {
  const { _lastAutoDelayResult: result = null, _lastAutoDelayError: error = null } = group.subgrid
  if (!result) return { result, error }
  const subs = subgridUnits(group, MODELS)
  return group.subgrid._lastAutoDelayBasis === designBasis(subs, result.anchor)
    ? { result: presentDesign(result, subs), error }
    : { result: null, error: tr('subcomp_outdated') }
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

/**
 * Puts the subwoofers that stand alone in line, `spacingM` m apart: all side by side, or those of each pattern one behind
 * the other. Those in groups keep their grid.
 */
export function subComposerApplySpacing({ spacingM, axis, ...choice }: SubChoice & Spacing) {
  if (!(Number(spacingM) > 0)) throw new Error(tr('subcomp_spacing_need_value'))
  const subs = chosenSubs(choice)
  if (subs.length < 2) throw new Error(`${tr('subcomp_need2_subtosub')}${subs.length}.`)
  const standalone = subs.filter((sub): sub is ArraySpeaker => !(sub instanceof SubgridUnit))
  if (!standalone.length) throw new Error(tr('subcomp_spacing_all_grouped'))
  // A group between a left and a right stack doesn't make them one.
  const stacks = patternsOf({ project: { ...P, spk: standalone }, models: MODELS })
  const isDeep = axis === 'z'
  // Left and right stacks stay on their sides. Boxes that stand farther apart make no pattern.
  const lines = isDeep ? stacks.filter(({ length }) => length > 1) : [standalone]
  if (isDeep && (!lines.length || Number(spacingM) > NEXT_TO))
    throw new Error(tr('subcomp_spacing_no_column'))
  if (!isDeep) for (const stack of stacks) closeColumn(stack)
  for (const line of lines) subComposerArrange(line, Number(spacingM), isDeep ? 'z' : 'x')
  finish()
  return { movedCount: lines.flat().length, skippedGroupedCount: subs.length - standalone.length }
}

interface Spacing {
  spacingM?: number | null
  /** "z" from front to back, anything else from left to right. */
  axis?: string | null
}

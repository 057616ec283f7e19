import { clamp, mean } from '../../../../core/numbers'
import { tr } from '../../../shell/i18n/tr'
import { type ArraySpeaker, earAt, type SubGroup } from '../array-project'
import type { AcousticScene } from '../prediction/acoustic-scene'
import { activeElements } from '../prediction/elements'
import { bandFreqs, predict } from '../prediction/prediction'
import { type SubComposerOptions, subComposerAuto } from './sub-composer'
import type { SubGoal, SubSetting } from './sub-composer-result'
import { listeningPoints } from './sub-listening'
import type { Sub } from './sub-speakers'
import { SubgridUnit, subgridUnits } from './subgrid-unit'

/** One pattern of the comparison. More dots are better: 1 to 5 for each figure. */
export interface SubComposerCandidate {
  key: SubGoal
  label: string
  desc: string
  settings: SubSetting[]
  /** Even from left over the middle to right. */
  rataDots: number
  /** Quiet behind the subwoofers. */
  panggungSepiDots: number
  /** Loud at the back of the audience. */
  jangkauJauhDots: number
  overall: number
  best: boolean
}

const GOALS = ['arcdelay', 'cardioidArc', 'maxout', 'endfire', 'cardioid'] as const

/**
 * Tries every pattern on the same subwoofers and ranks them, the best one first. Each trial works on a copy of the
 * speakers, so the project stays as it is. Patterns that these subwoofers can't form are left out; when none is left, the
 * first refusal is thrown.
 */
export function subComposerCandidates(
  subs: readonly Sub[],
  scene: AcousticScene,
  { anchor, tuneHz }: Omit<SubComposerOptions, 'goal'> = {},
): SubComposerCandidate[] {
  const [least, key] =
    anchor === 'top' ? [1, 'subcomp_candidates_need1_top'] : [2, 'subcomp_candidates_need2']
  if (subs.length < least) throw new Error(tr(key))

  const refusals: unknown[] = []
  const trials = GOALS.flatMap(goal => {
    const isTuned = goal === 'cardioid' || goal === 'cardioidArc'
    try {
      return { goal, ...tryPattern(subs, scene, { goal, anchor, tuneHz: isTuned ? tuneHz : null }) }
    } catch (refusal) {
      refusals.push(refusal)
      return []
    }
  })
  if (!trials.length) throw refusals[0]
  const [rata, panggungSepi, jangkauJauh] = [
    dotsFor(trials.map(trial => trial.rata)),
    dotsFor(trials.map(trial => trial.panggungSepi)),
    dotsFor(trials.map(trial => trial.jangkauJauh)),
  ]
  return trials
    .map(({ goal, settings }, i) => ({
      key: goal,
      label: tr(`subcomp_goal_${goal.toLowerCase()}_label`),
      desc: tr(`subcomp_goal_${goal.toLowerCase()}_desc`),
      settings,
      rataDots: rata[i],
      panggungSepiDots: panggungSepi[i],
      jangkauJauhDots: jangkauJauh[i],
      overall: rata[i] + panggungSepi[i] + jangkauJauh[i],
    }))
    .sort((a, b) => b.overall - a.overall)
    .map((candidate, i) => ({ ...candidate, best: i === 0 }))
}

/** The subwoofers alone are heard behind, everything that sounds is heard in the audience. */
function tryPattern(subs: readonly Sub[], scene: AcousticScene, options: SubComposerOptions) {
  const spk = structuredClone(scene.project.spk)
  const trial = { ...scene, project: { ...scene.project, spk } }
  const result = subComposerAuto(inCopy(subs, scene, spk), trial, options)

  const { aud } = scene.project
  const [, , depth] = listeningPoints(subs, scene).seats[0]
  const elements = activeElements(trial)
  const levelAt = (x: number, z: number) =>
    predict([x, earAt(aud, z), z], bandFreqs('63'), true, elements, { walls: scene.project.walls })
  const across = [-0.8, 0, 0.8].map(side => levelAt((side * aud.w) / 2, depth))
  const [quietest, loudest] = [Math.min(...across), Math.max(...across)]
  return {
    settings: result.subs,
    rata: quietest === loudest ? 0 : quietest - loudest,
    panggungSepi: -result.rearDbAfter,
    jangkauJauh: levelAt(mean(subs.map(({ x }) => x)), aud.z1),
  }
}

/** The same subwoofers among copied speakers. */
const inCopy = (
  subs: readonly Sub[],
  { project, models }: AcousticScene,
  copy: readonly ArraySpeaker[],
): Sub[] =>
  subs.map(sub => {
    if (!(sub instanceof SubgridUnit)) return copy[project.spk.indexOf(sub)]
    return subgridUnits(copy[project.spk.indexOf(sub.group)] as SubGroup, models)[sub.index]
  })

/** 1 dot for the lowest value, 5 for the highest, 3 for each when they are alike. */
function dotsFor(values: readonly number[]): number[] {
  const [low, high] = [Math.min(...values), Math.max(...values)]
  if (!(high - low >= 1e-6)) return values.map(() => 3)
  return values.map(value => clamp(Math.round(1 + (4 * (value - low)) / (high - low)), 1, 5))
}

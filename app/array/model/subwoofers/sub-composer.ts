import { rounded } from '../../../../core/numbers'
import { tr } from '../../../shell/i18n/tr'
import type { AcousticScene } from '../prediction/acoustic-scene'
import { bandFreqs } from '../prediction/prediction'
import type { SubAnchor, SubComposerResult, SubGoal } from './sub-composer-result'
import { computeArcDelay90, computeEndFire, perSet, SOUND_C, waitsForStage } from './sub-delay-laws'
import { cardioidFreqs, highestEdge, listeningPoints, sharedBand } from './sub-listening'
import { type Pattern, searchPattern } from './sub-pattern'
import { SubSound, type SubState } from './sub-sound'
import { acousticDepth, identifyTopSpeakers, type Sub } from './sub-speakers'
import { SubgridUnit } from './subgrid-unit'
import { joinTop } from './top-alignment'

export interface SubComposerOptions {
  /** Anything but a `SubGoal` means "maxout". */
  goal?: string | null
  /** Anything but "top" means "firstSub". */
  anchor?: string | null
  /** Makes a cardioid deepest at one frequency, Hz; without it the whole band counts. */
  tuneHz?: number | null
}

/** A cardioid and an end-fire need so much distance from front to back, m. */
const LEAST_DEPTH = 0.05
const ARC_DEG = 90
/** A pattern that isn't louder in front than behind by this much is no cardioid, dB. */
const LEAST_REJECTION = 3
const ROUNDING_MS = 1e-6
const GOALS: readonly SubGoal[] = ['maxout', 'cardioid', 'arcdelay', 'cardioidArc', 'endfire']

/**
 * Designs delays and polarities for the subwoofers and writes them into their records. They are judged by their own
 * sound alone. A refusal is thrown, with a text for the user, before anything has changed.
 */
export function subComposerAuto(
  subs: readonly Sub[],
  scene: AcousticScene,
  options: SubComposerOptions = {},
): SubComposerResult {
  const { project, models } = scene
  const goal = GOALS.find(name => name === options.goal) ?? 'maxout'
  const isCardioid = goal === 'cardioid' || goal === 'cardioidArc'
  const tops = options.anchor === 'top' ? identifyTopSpeakers(project, models) : null
  refuseTooFew(subs, tops ? 'top' : 'firstSub')
  if (tops?.length === 0) throw new Error(tr('subcomp_no_top_speaker'))
  if (isCardioid) refuseOneDepth(subs)
  if (goal === 'endfire' && depthOf(subs) < LEAST_DEPTH) throw new Error(tr('subcomp_endfire_one_row'))

  const band = sharedBand(subs, models)
  const tunedAtHz = isCardioid && Number(options.tuneHz) > 0 ? Number(options.tuneHz) : null
  const freqs = isCardioid ? cardioidFreqs(band, tunedAtHz) : bandFreqs('63')
  const points = listeningPoints(subs, project)
  const sound = new SubSound(subs, scene, points, freqs)
  const start = subs.map(({ delay, pol }) => ({ delay, pol: Boolean(pol) }))
  const arc = goal === 'cardioidArc' ? arcOf(subs) : null
  const pattern =
    patternByLaw(goal, subs) ??
    searchPattern({ subs, sound, start, isCardioid, arc, tops, listener: points.seats[0] })

  const { order, limitMs, hitLimit } = pattern
  const states = pattern.states.map(({ delay, pol }, i) => ({ delay: delay + (arc?.[i] ?? 0), pol }))
  const [before, after] = [sound.scoreAt(start), sound.scoreAt(states)]
  if (isCardioid && after.front - after.rear < LEAST_REJECTION) throw new Error(tr('subcomp_cardioid_no_use'))
  for (const [i, sub] of subs.entries()) write(sub, states[i])
  const earlyTop = tops && joinTop(subs, scene)
  const hasChanged = subs.some(
    ({ delay, pol }, i) => Math.abs(delay - start[i].delay) > ROUNDING_MS || pol !== start[i].pol,
  )
  return {
    goal,
    anchor: tops ? 'top' : 'firstSub',
    subs: (arc ? [...subs.keys()] : order).map(i => ({
      name: subs[i].name,
      delayMs: subs[i].delay,
      polarityInverted: states[i].pol,
      ...(arc && { arcDelayMs: arc[i] }),
    })),
    topRef: tops?.map(({ name }) => name) ?? null,
    earlyTop,
    frontDbBefore: before.front,
    frontDbAfter: after.front,
    rearDbBefore: before.rear,
    rearDbAfter: after.rear,
    stageDbBefore: before.stage,
    stageDbAfter: after.stage,
    searchLimitMs: limitMs,
    hitSearchLimit: hitLimit,
    hasChanged,
    optimizationRangeHz: isCardioid ? [freqs[0], freqs[freqs.length - 1]] : null,
    tunedAtHz,
    spacingWarning:
      goal === 'endfire' ? endFireWarning(subs, highestEdge(subs, models)) : tuningWarning(tunedAtHz, band),
  }
}

const arcOf = (subs: readonly Sub[]) => perSet(subs, set => computeArcDelay90(set, ARC_DEG))

/** Goals that need no search: geometry gives the delays. */
function patternByLaw(goal: SubGoal, subs: readonly Sub[]): Pattern | null {
  if (goal !== 'arcdelay' && goal !== 'endfire') return null
  const [arc, waits] = [arcOf(subs), waitsForStage(subs)]
  const delays = goal === 'endfire' ? computeEndFire(subs) : arc.map((delay, i) => delay + waits[i])
  const states = delays.map(delay => ({ delay, pol: false }))
  return { states, order: [...subs.keys()], limitMs: null, hitLimit: false }
}

function write(sub: Sub, { delay, pol }: SubState): void {
  sub.delay = delay
  sub.pol = pol
  if (!(sub instanceof SubgridUnit)) return
  // What the group remembers belongs to its former delays.
  delete sub.group.groupDelayOffsetMs
  delete sub.group.subgrid._lastAutoDelayResult
  delete sub.group.subgrid._lastAutoDelayError
}

function refuseTooFew({ length }: readonly Sub[], anchor: SubAnchor): void {
  const [least, key] = anchor === 'top' ? [1, 'subcomp_need1_top'] : [2, 'subcomp_need2_subtosub']
  if (length < least) throw new Error(`${tr(key)}${length}.`)
}

function depthOf(subs: readonly Sub[]): number {
  const depths = subs.map(acousticDepth)
  return Math.max(...depths) - Math.min(...depths)
}

function refuseOneDepth(subs: readonly Sub[]): void {
  if (depthOf(subs) >= LEAST_DEPTH) return
  const isStacked = subs.some(sub => sub instanceof SubgridUnit && sub.layout === 'stack')
  throw new Error(tr(isStacked ? 'subcomp_cardioid_no_rear_facing' : 'subcomp_cardioid_rows_too_close'))
}

/** End-fire rejects what comes from behind up to a quarter of a wavelength between the rows. */
function endFireWarning(subs: readonly Sub[], edge: number): string | null {
  const depths = [...new Set(subs.map(sub => rounded(acousticDepth(sub), 3)))].sort((a, b) => a - b)
  const gap = Math.min(...depths.slice(1).map((depth, i) => depth - depths[i]))
  const safe = SOUND_C / (4 * gap)
  if (depths.length < 2 || gap <= 0.02 || edge <= safe) return null
  const [safeHz, edgeHz] = [safe.toFixed(0), edge.toFixed(0)]
  return (
    `Jarak antar kabinet (${gap.toFixed(2)} m) hanya valid untuk rejection belakang sampai sekitar ${safeHz} Hz ` +
    `(¼ panjang gelombang) — di atas itu, sampai batas passband sub (${edgeHz} Hz), rejection bisa BERBALIK jadi ` +
    `penguatan di beberapa frekuensi. Perkecil jarak antar box, atau batasi crossover sub di bawah ${safeHz} Hz.`
  )
}

function tuningWarning(tuneHz: number | null, [low, high]: readonly [number, number]): string | null {
  if (tuneHz === null || (tuneHz >= low && tuneHz <= high)) return null
  return (
    `Tuning ${tuneHz} Hz di luar passband bersama sub terpilih (${low.toFixed(0)}-${high.toFixed(0)} Hz) — ` +
    'hasil tetap dihitung, tapi cek crossover/model sub.'
  )
}

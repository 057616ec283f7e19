import { mean, numberOr0, rounded } from '../../../../core/numbers'
import { tr } from '../../../shell/i18n/tr'
import type { ArraySpeaker } from '../array-project'
import { type AcousticScene, withFixedProcessing } from '../prediction/acoustic-scene'
import { bandFreqs } from '../prediction/prediction'
import type { Vector } from '../vectors'
import {
  arrivalOf,
  listenerOf,
  meantArrival,
  noteAlignment,
  patternBySpeaker,
  patternOf,
  patternsOf,
  placesOf,
  speakerOf,
  waitsForSides,
} from './sub-alignment'
import type { SubAnchor, SubComposerResult, SubGoal } from './sub-composer-result'
import { computeArcDelay90, computeEndFire, type Direction, SOUND_C } from './sub-delay-laws'
import { cardioidFreqs, highestEdge, listeningPoints, sharedBand } from './sub-listening'
import { type Pattern, searchPattern } from './sub-pattern'
import { SubSound, type SubState } from './sub-sound'
import { acousticDepth, eachCabinet, identifyTopSpeakers, type Sub } from './sub-speakers'
import { SubgridUnit } from './subgrid-unit'
import { type EarlyTop, earlyTopOf, joinTop, wereMovedApart } from './top-alignment'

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
  venue: AcousticScene,
  options: SubComposerOptions = {},
): SubComposerResult {
  const scene = withFixedProcessing(venue)
  const { project, models } = scene
  const goal = GOALS.find(name => name === options.goal) ?? 'maxout'
  const isCardioid = goal === 'cardioid' || goal === 'cardioidArc'
  const tops = options.anchor === 'top' ? identifyTopSpeakers(project, models) : null
  refuseTooFew(subs, tops ? 'top' : 'firstSub')
  if (tops?.length === 0) throw new Error(tr('subcomp_no_top_speaker'))
  const places = placesOf(subs, scene)
  const depth = Math.max(...places.map(place => depthOf(place.map(i => subs[i]))))
  if (isCardioid && depth < LEAST_DEPTH) refuseOneDepth(subs)
  if (goal === 'endfire' && depth < LEAST_DEPTH) throw new Error(tr('subcomp_endfire_one_row'))

  const band = sharedBand(subs, models)
  const tunedAtHz = isCardioid && Number(options.tuneHz) > 0 ? Number(options.tuneHz) : null
  const freqs = isCardioid ? cardioidFreqs(band, tunedAtHz) : bandFreqs('63')
  const sound = new SubSound(subs, scene, listeningPoints(subs, scene, isCardioid), freqs)
  const heard = () => subs.map(sub => heardState(sub, scene))
  const before = sound.scoreAt(heard())
  const settings = subs.map(({ delay, pol }) => ({ delay, pol: Boolean(pol) }))

  const designs = places.map(place => {
    const set = place.map(i => subs[i])
    const points = listeningPoints(set, scene, isCardioid)
    const ownSound = places.length === 1 ? sound : new SubSound(set, scene, points, freqs)
    const [listener] = points.seats
    return { place, set, ...designPlace({ set, scene, sound: ownSound, listener, goal, tops }) }
  })
  if (isCardioid && !designs.some(({ rejects }) => rejects)) throw new Error(tr('subcomp_cardioid_no_use'))
  timed(designs, scene, tops !== null)
  const after = sound.scoreAt(heard())

  const inOrder = designs.flatMap(({ place, pattern, arc }) =>
    (arc ? [...place.keys()] : pattern.order).map(k => ({ sub: subs[place[k]], arcDelayMs: arc?.[k] })),
  )
  const limits = designs.flatMap(({ pattern }) => pattern.limitMs ?? [])
  return {
    goal,
    anchor: tops ? 'top' : 'firstSub',
    subs: inOrder.map(({ sub, arcDelayMs }) => ({
      name: sub.name,
      delayMs: sub.delay,
      polarityInverted: Boolean(sub.pol),
      ...(arcDelayMs !== undefined && { arcDelayMs }),
    })),
    topRef: tops?.map(({ name }) => name) ?? null,
    earlyTop: tops && earliestTop(subs, scene),
    frontDbBefore: before.front,
    frontDbAfter: after.front,
    rearDbBefore: before.rear,
    rearDbAfter: after.rear,
    stageDbBefore: before.stage,
    stageDbAfter: after.stage,
    searchLimitMs: limits.length ? Math.max(...limits) : null,
    hitSearchLimit: designs.some(({ pattern }) => pattern.hitLimit),
    hasChanged: subs.some(
      ({ delay, pol }, i) =>
        Math.abs(delay - settings[i].delay) > ROUNDING_MS || Boolean(pol) !== settings[i].pol,
    ),
    optimizationRangeHz: isCardioid ? [freqs[0], freqs[freqs.length - 1]] : null,
    tunedAtHz,
    spacingWarning:
      goal === 'endfire' ? endFireWarning(subs, highestEdge(subs, models)) : tuningWarning(tunedAtHz, band),
  }
}

interface PlaceTask {
  set: readonly Sub[]
  scene: AcousticScene
  sound: SubSound
  /** In the middle of the seats that `sound` hears. */
  listener: Vector
  goal: SubGoal
  tops: readonly ArraySpeaker[] | null
}

interface PlaceDesign {
  pattern: Pattern
  arc: number[] | null
  /** As they should sound, the arc included. Only what they differ by matters. */
  states: SubState[]
  /** Quieter behind than in front by what makes a cardioid. */
  rejects: boolean
}

/** The pattern of the subwoofers in one place. What can't form a cardioid there plays in step. */
function designPlace(task: PlaceTask, isCardioid = task.goal.startsWith('cardioid')): PlaceDesign {
  const { set, scene, sound, listener, goal, tops } = task
  const toward = listener[2] < mean(set.map(({ z }) => z)) ? -1 : 1
  const arc = goal === 'cardioidArc' ? arcDelays(set, scene) : null
  const start = set.map(sub => heardState(sub, scene))
  const waits = arc ? set.map(() => 0) : waitsForSides(set, scene, isCardioid)
  const pattern =
    patternByLaw(task, toward, waits) ??
    searchPattern({ subs: set, sound, start, isCardioid, arc, tops, listener, toward, waits })
  const states = pattern.states.map(({ delay, pol }, i) => ({ delay: delay + (arc?.[i] ?? 0), pol }))
  if (!isCardioid) return { pattern, arc, states, rejects: false }
  const { front, rear } = sound.scoreAt(states)
  if (patternDepth(set, scene) >= LEAST_DEPTH && !(front - rear < LEAST_REJECTION))
    return { pattern, arc, states, rejects: true }
  return designPlace(task, false)
}

/** Goals that need no search: geometry gives the delays. */
function patternByLaw(
  { goal, set, scene }: PlaceTask,
  toward: Direction,
  waits: readonly number[],
): Pattern | null {
  if (goal !== 'arcdelay' && goal !== 'endfire') return null
  const delays =
    goal === 'endfire'
      ? computeEndFire(set, toward).map((delay, i) => delay + waits[i])
      : arcDelays(set, scene)
  const states = delays.map(delay => ({ delay, pol: false }))
  return { states, order: [...set.keys()], limitMs: null, hitLimit: false }
}

/**
 * The delays that bend each pattern into an arc about its own middle, and the middles of several onto one. A single arc
 * over the left, the right and the gap between them would turn both away from the audience.
 */
function arcDelays(subs: readonly Sub[], scene: AcousticScene): number[] {
  const patterns = patternBySpeaker(scene)
  const ofSub = subs.map(sub => patterns.get(speakerOf(sub)))
  const rows = [...new Set(ofSub)].map(pattern => subs.filter((_, i) => ofSub[i] === pattern))
  const between = computeArcDelay90(rows.map(middleAcross), ARC_DEG)
  const delays = new Map(
    rows.flatMap((row, r) => computeArcDelay90(row, ARC_DEG).map((delay, i) => [row[i], delay + between[r]])),
  )
  return subs.map(sub => delays.get(sub)!)
}

function middleAcross(subs: readonly Sub[]): { x: number } {
  const xs = subs.map(({ x }) => x)
  return { x: (Math.min(...xs) + Math.max(...xs)) / 2 }
}

/**
 * Writes the designs. Each place is heard when it was before, or with the first place when nobody has aligned it; or it
 * is aligned to the TOP speakers, also when some of its subwoofers were moved.
 */
function timed(
  designs: readonly { set: Sub[]; states: SubState[] }[],
  scene: AcousticScene,
  joinsTop: boolean,
): void {
  const patterns = patternsOf(scene)
  const plans = designs.map(({ set, states }) => {
    const speakers = withTheirPatterns(set, patterns)
    const isWhole = eachCabinet(speakers, scene.models).length === set.length
    const isOwn = (pattern: ArraySpeaker[]) => pattern.some(speaker => speakers.includes(speaker))
    const wasMoved = isWhole && wereMovedApart(patterns.filter(isOwn), scene)
    const listener = listenerOf(set, scene)
    const arrival = meantArrival(set, scene, listener)
    // Those at two towers alone have no listener in common but the one between them.
    const common = arrival === null ? listenerOf([...designs[0].set, ...set], scene) : listener
    return { set, states, listener: common, arrival, speakers, isWhole, wasMoved }
  })
  for (const { set, states, listener, arrival, speakers, isWhole, wasMoved } of plans) {
    for (const [k, sub] of set.entries()) write(sub, states[k], scene)
    if (isWhole) for (const speaker of speakers) noteAlignment(speaker, undefined)

    setCommonDelay(set, 0)
    const now = arrivalOf(set, scene, listener)
    const meant = arrival ?? arrivalOf(plans[0].set, scene, listener)
    const wanted = now === null || meant === null ? 0 : meant - now
    setCommonDelay(set, wanted)
    if (isWhole && arrival !== null) for (const speaker of speakers) noteAlignment(speaker, wanted)
    if (joinsTop || wasMoved) joinTop(speakers, scene)
  }
}

/** The TOP speaker that is most ahead of the subwoofers that have to join it. */
export function earliestTop(subs: readonly Sub[], scene: AcousticScene): EarlyTop | null {
  const patterns = patternsOf(scene)
  const earlyTops = placesOf(subs, scene).flatMap(place => {
    const speakers = withTheirPatterns(
      place.map(i => subs[i]),
      patterns,
    )
    return earlyTopOf(speakers, scene) ?? []
  })
  return earlyTops.sort((a, b) => b.byMs - a.byMs).at(0) ?? null
}

/** The speakers of these subwoofers, and those that make a pattern with them. */
function withTheirPatterns(subs: readonly Sub[], patterns: readonly ArraySpeaker[][]): ArraySpeaker[] {
  const own = new Set(subs.map(speakerOf))
  const touched = patterns.filter(pattern => pattern.some(speaker => own.has(speaker)))
  return [...new Set([...own, ...touched.flat()])]
}

/** Gives them this common delay in place of the present one. */
function setCommonDelay(subs: readonly Sub[], ms: number): void {
  const first = Math.min(...subs.map(({ delay }) => delay))
  for (const sub of subs) sub.delay += Math.max(0, ms) - first
}

/** What a subwoofer is set to, with what its DSP profile adds. */
function heardState(sub: Sub, scene: AcousticScene): SubState {
  const profile = scene.dspProfile?.(speakerOf(sub).id)
  return {
    delay: sub.delay + numberOr0(profile?.delayMs),
    pol: Boolean(sub.pol) !== Boolean(profile?.polarityInverted),
  }
}

/** Sets a subwoofer so that it sounds like this with its DSP profile. Its delay may be below 0 ms until they are timed. */
function write(sub: Sub, { delay, pol }: SubState, scene: AcousticScene): void {
  const profile = scene.dspProfile?.(speakerOf(sub).id)
  sub.delay = delay - numberOr0(profile?.delayMs)
  sub.pol = pol !== Boolean(profile?.polarityInverted)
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

/** Of the deepest pattern among them, m. A cardioid over several ones would end with the next alignment. */
function patternDepth(subs: readonly Sub[], scene: AcousticScene): number {
  const patterns = [...new Set(subs.map(speakerOf))].map(speaker => patternOf(speaker, scene))
  return Math.max(...patterns.map(pattern => depthOf(subs.filter(sub => pattern.includes(speakerOf(sub))))))
}

function refuseOneDepth(subs: readonly Sub[]): never {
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

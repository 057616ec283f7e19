import { D2R } from '../../../../core/geometry/angles'
import { mean } from '../../../../core/numbers'
import {
  type ArrayProject,
  type ArraySpeaker,
  type AudiencePlane,
  earAt,
  isSubGroup,
  type PerCabinet,
} from '../array-project'
import type { Catalogue } from '../loudspeakers/loudspeaker-catalogue'
import type { AcousticScene } from '../prediction/acoustic-scene'
import { earliestArrivalAt, elementsOf, isHeard } from '../prediction/elements'
import { delayOf, setDelay } from '../speaker-delay'
import type { Vector } from '../vectors'
import { travelMs } from './sub-delay-laws'
import { elementsOfSubs, identifyTopSpeakers, type Sub, speakersWithSubs } from './sub-speakers'
import { SubgridUnit } from './subgrid-unit'

// What belongs together, for every command that delays subwoofers:
// - a pattern is aligned as one, so that the delays between its subwoofers stay;
// - each speaker notes what alignments have given it, so that the next one takes that off first;
// - subwoofers are aligned for the listeners that they play to.

type Venue = { project: ArrayProject; models: Catalogue }

/** Subwoofers of one pattern stand at most this far from the next one, m. */
export const NEXT_TO = 3
/** Centre to centre, from one cabinet to that on top of it; flown ones hang higher above those on the ground. m */
const ON_TOP = 1.5
/** Cabinets of one row or column may stand a little unevenly, m. */
export const ONE_ROW = 0.5

const ROUNDING_MS = 1e-6
/** Delays and notes have two decimals each. */
const ROUNDED_DELAY_MS = 0.02
const ROUNDING_M = 1e-6

/** The speaker that a subwoofer belongs to: its group, or itself. */
export const speakerOf = (sub: Sub): ArraySpeaker => (sub instanceof SubgridUnit ? sub.group : sub)

type Range = [low: number, high: number]

/** Of the cabinets of a group, or where a single box stands. */
function rangeOf(places: PerCabinet<number> | undefined, anchor: number): Range {
  const values = places?.length ? places.map(place => place ?? anchor) : [anchor]
  return [Math.min(...values), Math.max(...values)]
}

const gap = (a: Range, b: Range) => Math.max(0, a[0] - b[1], b[0] - a[1])
const gapTo = (place: number, range: Range) => gap(range, [place, place])
const middle = ([low, high]: Range) => (low + high) / 2

/** Where the cabinets of a speaker stand, by their front faces. */
interface Footprint {
  speaker: ArraySpeaker
  x: Range
  y: Range
  z: Range
}

/** The subwoofers that make one pattern, each with all its speakers, muted ones too. */
export const patternsOf = (venue: Venue): ArraySpeaker[][] =>
  joinedFootprints(venue).map(pattern => pattern.map(({ speaker }) => speaker))

function joinedFootprints({ project, models }: Venue): Footprint[][] {
  const footprints = speakersWithSubs(project, models).map(speaker => {
    const depth = isSubGroup(speaker) ? (models.get(speaker.model)?.d ?? 0) : 0
    const [rear, front] = rangeOf(speaker.elementZ, speaker.z)
    return {
      speaker,
      x: rangeOf(speaker.elementX, speaker.x),
      y: rangeOf(speaker.elementY, speaker.y),
      z: [rear + depth / 2, front + depth / 2] as Range,
    }
  })
  const patterns: Footprint[][] = []
  for (const footprint of footprints) {
    const joined = patterns.filter(pattern => pattern.some(other => workTogether(other, footprint)))
    for (const pattern of joined) patterns.splice(patterns.indexOf(pattern), 1)
    patterns.push([...joined.flat(), footprint])
  }
  return patterns
}

/** Near each other, and both single boxes, side by side in one line, or one row behind the other. */
function workTogether(a: Footprint, b: Footprint): boolean {
  const [across, up, deep] = [gap(a.x, b.x), gap(a.y, b.y), gap(a.z, b.z)]
  if (up > ON_TOP || Math.hypot(across, up, deep) > NEXT_TO + ROUNDING_M) return false
  const isBehind = Math.min(gapTo(middle(b.x), a.x), gapTo(middle(a.x), b.x)) <= ONE_ROW
  return (!isSubGroup(a.speaker) && !isSubGroup(b.speaker)) || deep <= ONE_ROW || isBehind
}

/** The pattern of each subwoofer. */
export const patternBySpeaker = (venue: Venue): Map<ArraySpeaker, ArraySpeaker[]> =>
  new Map(patternsOf(venue).flatMap(pattern => pattern.map(speaker => [speaker, pattern])))

/** The speakers that make a pattern with this one, itself among them. Any other speaker is alone. */
export const patternOf = (speaker: ArraySpeaker, venue: Venue): ArraySpeaker[] =>
  patternBySpeaker(venue).get(speaker) ?? [speaker]

const noteOf = (speaker: ArraySpeaker) => (isSubGroup(speaker) ? speaker.subgrid : speaker)

/**
 * The common delay that alignments have given a speaker, ms; undefined before the first one. It is negative where the
 * speaker should play sooner than it can.
 */
export const alignedMs = (speaker: ArraySpeaker): number | undefined => noteOf(speaker)._micAlignMs

/** For a speaker whose delay is set anew. */
export function noteAlignment(speaker: ArraySpeaker, ms: number | undefined): void {
  if (ms === undefined) delete noteOf(speaker)._micAlignMs
  else noteOf(speaker)._micAlignMs = ms
}

/** What each speaker of a pattern is later than the first one by itself: without what alignments have given it. ms */
export function ownDelays(pattern: readonly ArraySpeaker[]): number[] {
  const unaligned = pattern.map(speaker => delayOf(speaker) - Math.max(0, alignedMs(speaker) ?? 0))
  // Without what is noted the first one starts at 0 ms. Projects of older versions may have been designed anew since.
  const holds = Math.abs(Math.min(...unaligned)) < ROUNDED_DELAY_MS
  const delays = holds ? unaligned : pattern.map(delayOf)
  const first = Math.min(...delays)
  return delays.map(delay => delay - first)
}

/**
 * When a pattern is first heard without any common delay. What is muted doesn't count, unless nothing of it sounds: then
 * it is told as it will sound. Null without any cabinet.
 */
export function arrivalOfPattern(pattern: readonly ArraySpeaker[], scene: AcousticScene, point: Vector) {
  const own = ownDelays(pattern)
  const arrivalsOf = (isCounted: (speaker: ArraySpeaker) => boolean, change: Partial<ArraySpeaker> = {}) =>
    pattern.flatMap((speaker, i) => {
      const elements = isCounted(speaker) ? elementsOf({ ...speaker, ...change }, scene) : []
      const first = earliestArrivalAt(elements, point)
      return first ? [{ ...first, arrivalMs: first.arrivalMs - delayOf(speaker) + own[i] }] : []
    })
  const heard = arrivalsOf(speaker => isHeard(speaker, scene))
  const arrivals = heard.length ? heard : arrivalsOf(() => true, { elementMute: [], elementMuted: [] })
  return arrivals.sort((a, b) => a.arrivalMs - b.arrivalMs).at(0) ?? null
}

/** When the first of these speakers is heard at a point, ms; null when all are silent. */
export const arrivalOf = (subs: readonly Sub[], scene: AcousticScene, point: Vector) =>
  earliestArrivalAt(elementsOfSubs(subs, scene).flat(), point)?.arrivalMs ?? null

/** When the first of these subwoofers should be heard, ms: by those among them that were aligned. Null when none was. */
export function meantArrival(subs: readonly Sub[], scene: AcousticScene, point: Vector): number | null {
  const notes = new Set(subs.map(sub => alignedMs(speakerOf(sub))))
  const arrivals = [...notes].flatMap(note => {
    const alike = subs.filter(sub => alignedMs(speakerOf(sub)) === note)
    const arrival = arrivalOf(alike, scene, point)
    if (note === undefined || arrival === null) return []
    const hasDelay = Math.min(...alike.map(({ delay }) => delay)) > ROUNDING_MS
    return [arrival + (hasDelay ? 0 : Math.min(0, note))]
  })
  return arrivals.length ? Math.min(...arrivals) : null
}

/** Gives a whole pattern this common delay in place of what alignments and designs have given it. */
export function delayPattern(pattern: readonly ArraySpeaker[], ms: number): void {
  const own = ownDelays(pattern)
  for (const [i, speaker] of pattern.entries()) {
    setDelay(speaker, own[i] + Math.max(0, ms))
    noteAlignment(speaker, ms)
  }
}

/**
 * For a speaker that was given a delay by hand: what its whole pattern has in common since then counts as aligned, and
 * the rest belongs to the pattern.
 */
export function noteDelayByHand(speaker: ArraySpeaker, venue: Venue): void {
  const pattern = patternBySpeaker(venue).get(speaker)
  if (!pattern) return
  const common = Math.min(...pattern.map(delayOf))
  if (common < ROUNDING_MS && pattern.every(speaker => alignedMs(speaker) === undefined)) return
  for (const speaker of pattern) noteAlignment(speaker, common)
}

/** A TOP speaker in the audience is a delay tower's when it has more seats than this beyond it, m. */
const TOWER_SEATS = 8
/**
 * Subwoofers this close to it belong to the tower, m. One that has no more seats than that before it is a front fill, or
 * belongs to the stage of an audience that begins beside it.
 */
const AT_TOWER = 5

/** The TOP speakers of delay towers: they stand amid the audience and play to the seats beyond them. */
function towersOf({ project, models }: Venue): ArraySpeaker[] {
  const { z0, z1 } = project.aud
  return identifyTopSpeakers(project, models).filter(
    ({ z, az }) => z - z0 > AT_TOWER && z1 - z > TOWER_SEATS && Math.cos(az * D2R) > 0,
  )
}

/** The delay tower of each subwoofer that belongs to one. A pattern does so as a whole. */
function towersOfSubs(venue: Venue): Map<ArraySpeaker, ArraySpeaker> {
  const towers = towersOf(venue)
  if (!towers.length) return new Map()
  const isNear = (tower: ArraySpeaker, { x, z }: Footprint) =>
    Math.hypot(gapTo(tower.x, x), gapTo(tower.z, z)) <= AT_TOWER
  return new Map(
    joinedFootprints(venue).flatMap(pattern => {
      const tower = towers.find(tower => pattern.some(footprint => isNear(tower, footprint)))
      return tower ? pattern.map(({ speaker }) => [speaker, tower] as const) : []
    }),
  )
}

/** The middle of the audience that these subwoofers play to. Those at a delay tower have only the seats beyond it. */
export function listenerOf(subs: readonly Sub[], venue: Venue): Vector {
  const { aud } = venue.project
  const towers = towersOfSubs(venue)
  const atTower = subs.filter(sub => towers.has(speakerOf(sub)))
  const behind = (x: number, front: number): Vector => {
    const z = (front + aud.z1) / 2
    return [x, earAt(aud, z), z]
  }
  if (!atTower.length) return behind(0, aud.z0)
  return behind(mean(atTower.map(({ x }) => x)), Math.max(...atTower.map(({ z }) => z)))
}

/**
 * The subwoofers that are designed together, as positions in the list: those at the stage, which come first, those of each
 * delay tower, and each pattern that stands elsewhere in the audience.
 */
export function placesOf(subs: readonly Sub[], venue: Venue): number[][] {
  const indices = new Map<ArraySpeaker, number[]>()
  for (const [i, sub] of subs.entries()) {
    const speaker = speakerOf(sub)
    if (!indices.get(speaker)?.push(i)) indices.set(speaker, [i])
  }
  const towers = towersOfSubs(venue)
  const stands = [...indices].map(([speaker, own]) => {
    const zs = own.map(i => subs[i].z)
    return { speaker, tower: towers.get(speaker), rear: Math.min(...zs), front: Math.max(...zs) }
  })
  const atStage = speakersAtStage(stands, venue.project.aud)
  const patterns = patternBySpeaker(venue)
  const places = new Map<unknown, number[]>([[atStage, []]])
  for (const { speaker, tower } of stands) {
    const place = atStage.has(speaker) ? atStage : (tower ?? patterns.get(speaker) ?? speaker)
    places.set(place, [...(places.get(place) ?? []), ...indices.get(speaker)!])
  }
  return [...places.values()].filter(place => place.length)
}

/**
 * How long the patterns of one place wait for the one that is farthest aside or above, ms: all reach the middle of the
 * audience together. What they stand one behind the other is left to their design. What hangs may be the inverted half of
 * a cardioid: in time with the other one it would silence that in the audience.
 */
export function waitsForSides(subs: readonly Sub[], venue: Venue, isCardioid: boolean): number[] {
  const [x, y, z] = listenerOf(subs, venue)
  const patterns = patternBySpeaker(venue)
  const ofSub = subs.map(sub => patterns.get(speakerOf(sub)))
  const detours = new Map<unknown, number>()
  for (const [i, sub] of subs.entries()) {
    const [up, ahead] = [y - sub.y, z - sub.z]
    const straight = isCardioid ? Math.hypot(up, ahead) : Math.abs(ahead)
    const detour = Math.hypot(sub.x - x, up, ahead) - straight
    detours.set(ofSub[i], Math.min(detour, detours.get(ofSub[i]) ?? detour))
  }
  const longest = Math.max(...detours.values())
  return ofSub.map(pattern => travelMs(longest - detours.get(pattern)!))
}

/** Of those that stand one behind the other, each near the last, the ones that begin next before the audience. */
function speakersAtStage(
  stands: { speaker: ArraySpeaker; tower?: ArraySpeaker; rear: number; front: number }[],
  { z0, z1 }: AudiencePlane,
): Set<ArraySpeaker> {
  const rows: { rear: number; front: number; speakers: ArraySpeaker[] }[] = []
  for (const { speaker, rear, front } of stands.toSorted((a, b) => a.rear - b.rear)) {
    const last = rows.at(-1)
    if (last && rear <= last.front + NEXT_TO) {
      last.speakers.push(speaker)
      last.front = Math.max(last.front, front)
    } else rows.push({ rear, front, speakers: [speaker] })
  }
  const before = rows.findLast(({ rear }) => rear <= z0)
  if (before) return new Set(before.speakers)
  const untowered = new Set(stands.filter(({ tower }) => !tower).map(({ speaker }) => speaker))
  const first = rows.find(({ rear }) => rear < (z0 + z1) / 2)
  return new Set(first?.speakers.filter(speaker => untowered.has(speaker)))
}

import { mean, numberOr0 } from '../../../../core/numbers'
import { tr } from '../../../shell/i18n/tr'
import type { ArrayProject, ArraySpeaker, SubGroup } from '../array-project'
import type { Catalogue } from '../loudspeakers/loudspeaker-catalogue'
import { sub3, type Vector } from '../vectors'
import { travelMs } from './sub-delay-laws'
import { identifyTopSpeakers } from './sub-speakers'

// A group's common delay is part of each cabinet's own. `groupDelayOffsetMs` remembers how much of it there is, so
// whoever writes the cabinets' delays anew forgets it.

const delaysOf = ({ elementX, elementDelayMs }: SubGroup) =>
  (elementX ?? []).map((_, i) => numberOr0(elementDelayMs?.[i]))

/**
 * The common delay that the group has now, ms. No cabinet plays before it: where one does, its delay was changed since
 * the common one was noted.
 */
export function groupDelayOffset(group: SubGroup): number {
  const delays = delaysOf(group)
  const earliest = delays.length ? Math.min(...delays) : 0
  return Number.isFinite(group.groupDelayOffsetMs) ? Math.min(group.groupDelayOffsetMs!, earliest) : earliest
}

/** Delays the whole group by `deltaMs` more. Its earliest cabinet never plays before 0 ms. */
export function groupDelayShift(group: SubGroup, deltaMs: number): void {
  if (!Number.isFinite(deltaMs)) return
  const offset = groupDelayOffset(group)
  const delays = delaysOf(group)
  const shift = Math.max(deltaMs, -Math.min(...delays))
  group.elementDelayMs = delays.map(delay => delay + shift)
  group.groupDelayOffsetMs = offset + shift
}

/** Gives the group this common delay in place of the present one. What the cabinets differ by stays. */
export function setGroupDelayOffset(group: SubGroup, targetMs: number): void {
  if (!Number.isFinite(targetMs)) return
  const offset = Math.max(0, targetMs)
  const shift = offset - groupDelayOffset(group)
  group.elementDelayMs = delaysOf(group).map(delay => delay + shift)
  group.groupDelayOffsetMs = offset
}

/** All cabinets at 0 ms. Polarities, facings and mutes stay. */
export function resetGroupDelays(group: SubGroup): void {
  group.elementDelayMs = delaysOf(group).map(() => 0)
  delete group.groupDelayOffsetMs
}

interface TopAlignment {
  /** The common delay that lets the group arrive with the nearest TOP speaker, ms. */
  appliedMs: number
  /** Negative when the group is the farther one. */
  rawMs: number
  /** The TOP speakers would need the delay. */
  clamped: boolean
  /** To the middle of the audience, m. */
  distSub: number
  distTop: number
}

/** Estimates from distances alone: delays that are set on either side don't count. */
export function autoAlignGroupToTop(group: SubGroup, project: ArrayProject, models: Catalogue): TopAlignment {
  const tops = identifyTopSpeakers(project, models)
  if (!tops.length) throw new Error(tr('subcomp_no_top_for_align'))
  const { ear, z0, z1 } = project.aud
  const x = mean(group.elementX ?? [group.x])
  const listener: Vector = [x, ear, (z0 + z1) / 2]
  const distanceFrom = (place: Vector) => Math.hypot(...sub3(place, listener))
  const distSub = distanceFrom([x, group.y, mean(group.elementZ ?? [group.z])])
  const distTop = Math.min(...tops.map(({ x, y, z }: ArraySpeaker) => distanceFrom([x, y, z])))
  const rawMs = travelMs(distTop - distSub)
  return { appliedMs: Math.max(0, rawMs), rawMs, clamped: rawMs < 0, distSub, distTop }
}

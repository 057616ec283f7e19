import { numberOr0 } from '../../../../core/numbers'
import { tr } from '../../../shell/i18n/tr'
import type { SubGroup } from '../array-project'

// A group's common delay is part of each cabinet's own: it is that of the cabinet that plays first. The project also
// notes the last one that was given, in `groupDelayOffsetMs`; the cabinets may have been set by hand since.

const delaysOf = ({ elementX, elementDelayMs }: SubGroup) =>
  (elementX ?? []).map((_, i) => numberOr0(elementDelayMs?.[i]))

/** The group's common delay, ms; 0 without any cabinets. */
export function groupDelayOffset(group: SubGroup): number {
  const delays = delaysOf(group)
  return delays.length ? Math.min(...delays) : 0
}

/** Delays the whole group by `deltaMs` more, down to 0 ms for the cabinet that plays first. */
export const groupDelayShift = (group: SubGroup, deltaMs: number): void =>
  setGroupDelayOffset(group, groupDelayOffset(group) + deltaMs)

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
  delete group.subgrid._micAlignMs
}

/** For cabinets that stand elsewhere now: what was designed for their former places holds no longer, and says so. */
export function outdateDesign(group: SubGroup): void {
  const { subgrid, elementPol } = group
  const delays = delaysOf(group)
  const isPattern = elementPol?.some(Boolean) || delays.some(delay => delay !== delays[0])
  if (!isPattern && !subgrid._lastAutoDelayResult) return
  subgrid._lastAutoDelayResult = null
  subgrid._lastAutoDelayError = tr('subcomp_layout_changed')
}

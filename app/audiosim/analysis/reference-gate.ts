// A simulation holds on axis, at 1 m and 1 W. A measurement taken any other way is refused, never corrected.
import { isRecord } from '../../../core/is-record'

const isOneOf = (typed: unknown, texts: string[]) =>
  typeof typed === 'string' && texts.includes(typed.trim().toLowerCase())

export const isOnAxis = (axis: unknown) => isOneOf(axis, ['on-axis', '0', '0deg'])
export const isDistanceCompatible = (distanceM: unknown) => distanceM === 1
export const isExcitationCompatible = (excitation: unknown) => isOneOf(excitation, ['1w', '1 w'])

const isBlank = (typed: unknown) => typed == null || typed === ''

/** Why levels measured under this reference can't be held against a simulation; null when they can. */
export function splReferenceReason(reference?: unknown) {
  const { axis, distanceM, excitation } = isRecord(reference) ? reference : {}
  if (!isOnAxis(axis)) return isBlank(axis) ? 'missing_axis' : 'off_axis'
  if (!isDistanceCompatible(distanceM)) return distanceM == null ? 'missing_distance' : 'distance_mismatch'
  if (!isExcitationCompatible(excitation))
    return isBlank(excitation) ? 'missing_excitation' : 'excitation_mismatch'
  return null
}

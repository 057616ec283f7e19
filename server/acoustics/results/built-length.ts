import type { Port, PortLengthOverride } from '../../../contract/simulation'
import { rounded } from './curves'

/** What a built length makes of the tuning (Hz) that was asked for; nothing where the tuning decides the length. */
export function tuningByLength(
  { lengthMm }: Port,
  requested: number,
  tuning: number,
): { fbPortLengthOverride?: PortLengthOverride } {
  if (!lengthMm) return {}
  const [requestedFb, derivedFb] = [requested, tuning].map(frequency => rounded(frequency, 1))
  const note =
    `A port of ${lengthMm} mm tunes this box to ${derivedFb} Hz` +
    (derivedFb === requestedFb ? ', as asked.' : `, not to ${requestedFb} Hz.`)
  return { fbPortLengthOverride: { lengthMm, requestedFb, derivedFb, note } }
}

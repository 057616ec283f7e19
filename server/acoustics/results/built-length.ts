import type { Port, PortLengthOverride } from '../../../contract/simulation'
import { inLanguage } from '../../language'
import { roundedHalfUp } from './curves'

/** What a built length makes of the tuning (Hz) that was asked for; nothing where the tuning decides the length. */
export function tuningByLength(
  { lengthMm }: Port,
  requested: number,
  tuning: number,
): { fbPortLengthOverride?: PortLengthOverride } {
  if (!lengthMm) return {}
  const [requestedFb, derivedFb] = [requested, tuning].map(frequency => roundedHalfUp(frequency, 1))
  const isAsAsked = derivedFb === requestedFb
  const note = inLanguage({
    id: `Port sepanjang ${lengthMm} mm memberi tuning ${derivedFb} Hz${isAsAsked ? ', sesuai permintaan.' : `, bukan ${requestedFb} Hz.`}`,
    en: `A port of ${lengthMm} mm tunes this box to ${derivedFb} Hz${isAsAsked ? ', as asked.' : `, not to ${requestedFb} Hz.`}`,
  })
  return { fbPortLengthOverride: { lengthMm, requestedFb, derivedFb, note } }
}

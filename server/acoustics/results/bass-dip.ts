import { inLanguage } from '../../language'
import type { SolvedCabinet } from '../solved-cabinet'
import { FREQUENCIES, reaches, roundedHalfUp } from './curves'

/**
 * Names the dip above an F3 that only the hump at a box's tuning reaches; empty where the curve stays up. A fall more
 * than an octave higher is a notch in the passband.
 */
export function bassDipNote({ spl, reference, f3 }: Pick<SolvedCabinet, 'spl' | 'reference' | 'f3'>): string {
  const falls = spl.findIndex((level, i) => FREQUENCIES[i] > f3 && level < reference - 3)
  const returns = spl.findIndex((level, i) => i > falls && level >= reference - 3)
  if (falls < 0 || returns < 0 || FREQUENCIES[falls] > 2 * f3) return ''
  const dip = spl.slice(falls, returns)
  const lowest = Math.min(...dip)
  const depth = `−${(reference - lowest).toFixed(1)} dB`
  const at = `${roundedHalfUp(FREQUENCIES[falls + dip.indexOf(lowest)], 0)} Hz`
  const holdsFrom = `${roundedHalfUp(reaches(FREQUENCIES.subarray(falls), spl.slice(falls), reference - 3), 0)} Hz`
  const reached = `${roundedHalfUp(f3, 1)} Hz`
  return inLanguage({
    id: `Level mencapai −3 dB di ${reached}, lalu turun ke ${depth} di ${at}: baru tetap dalam 3 dB mulai ${holdsFrom}.`,
    en: `The level comes up to −3 dB at ${reached} but dips to ${depth} at ${at}: it stays within 3 dB from ${holdsFrom}.`,
  })
}

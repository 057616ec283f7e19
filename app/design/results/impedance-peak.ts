/** A resonance falls below this part of its height within so many points. */
const DIP = 0.92
const REACH = 39

/**
 * The highest resonance of an impedance curve in Ω, with one decimal, or "—". The voice coil's inductance lifts the
 * curve's end above every resonance, but that rise never dips.
 */
export function findResonancePeakZ(frequencies?: number[], impedance?: number[]): string {
  if (!frequencies || !impedance?.length) return '—'
  const peaks = impedance.filter((z, i) => {
    if (i === 0 || i === impedance.length - 1 || z < impedance[i - 1] || z < impedance[i + 1]) return false
    return impedance.slice(i + 1, i + 1 + REACH).some(after => after < DIP * z)
  })
  return peaks.length ? Math.max(...peaks).toFixed(1) : '—'
}

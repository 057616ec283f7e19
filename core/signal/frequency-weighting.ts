export type Weighting = 'A' | 'C' | 'Z'

// The analogue poles of IEC 61672-1, squared (Hz²).
const [P1, P2, P3, P4] = [20.6, 107.7, 737.9, 12194].map(pole => pole ** 2)

const aGain = (f2: number) => (P4 * f2 * f2) / ((f2 + P1) * Math.sqrt((f2 + P2) * (f2 + P3)) * (f2 + P4))
const cGain = (f2: number) => (P4 * f2) / ((f2 + P1) * (f2 + P4))

/** −Infinity at 0 Hz. */
export const aWeightingDb = (f: number) => 20 * Math.log10(aGain(f * f)) + 2
/** −Infinity at 0 Hz. */
export const cWeightingDb = (f: number) => 20 * Math.log10(cGain(f * f)) + 0.06

const SMALLEST_GAIN = 1e-30

/** The weighting in dB at `f`, 0 for anything but "A" and "C"; finite at 0 Hz too. */
export function frequencyWeightingDb(weighting: string, f: number): number {
  if (weighting === 'A') return 20 * Math.log10(Math.max(aGain(f * f), SMALLEST_GAIN)) + 2
  if (weighting === 'C') return 20 * Math.log10(Math.max(cGain(f * f), SMALLEST_GAIN)) + 0.06
  return 0
}

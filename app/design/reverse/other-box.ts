import type { SimMetrics } from '../../../contract/simulation'
import type { ReverseResult } from './solved-box'

const differs = (simulated: number, solved: string | 0, share: number) =>
  Math.abs(simulated - Number(solved)) > share * Number(solved)

const figures = (litres: number, tuning: number, f3: number) =>
  `${litres.toFixed(1)} L, ${tuning.toFixed(1)} Hz, F3 ${f3.toFixed(0)} Hz`

/**
 * What was simulated in place of the solved box; empty when it is that one and keeps its promise. A built port length, a
 * divider, a duct path or braces stay in the design and count before the sliders, whose ranges end too. Wool and fill
 * take bass from a ported box, and the solver knows neither.
 */
export function otherBox(
  { Vb, Fb, F3 }: ReverseResult,
  { boxVolume, tuningFreq, f3 }: Pick<SimMetrics, 'boxVolume' | 'tuningFreq' | 'f3'>,
  isEnglish: boolean,
): string {
  if (!differs(boxVolume, Vb, 0.1) && !differs(tuningFreq, Fb, 0.05)) {
    if (!differs(f3, F3, 0.1)) return ''
    return isEnglish
      ? `⚠ This box is simulated with an F3 of ${f3.toFixed(0)} Hz, not ${F3} Hz. Reverse reckons without lining.`
      : `⚠ Box ini tersimulasi dengan F3 ${f3.toFixed(0)} Hz, bukan ${F3} Hz. Reverse menghitung tanpa peredam.`
  }
  const [simulated, solved] = [
    figures(boxVolume, tuningFreq, f3),
    figures(Number(Vb), Number(Fb), Number(F3)),
  ]
  return isEnglish
    ? `⚠ Another box was simulated: ${simulated}. Solved: ${solved}.`
    : `⚠ Yang disimulasikan box lain: ${simulated}. Hasil hitungan: ${solved}.`
}

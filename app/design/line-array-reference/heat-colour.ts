import { clamp } from '../../../core/numbers'

const SPECTRUM = [
  [0, 20, 20, 60],
  [0.15, 30, 60, 140],
  [0.35, 0, 150, 180],
  [0.55, 0, 200, 120],
  [0.75, 230, 200, 30],
  [0.9, 240, 120, 20],
  [1, 230, 40, 40],
]

/** Dark blue at 0 to red at 1. Anything outside counts as 1. */
export function spectrumColor(t: number): string {
  const next = SPECTRUM.findIndex(([stop], i) => i > 0 && t >= SPECTRUM[i - 1][0] && t <= stop)
  const [from, to] = next < 0 ? [SPECTRUM[6], SPECTRUM[6]] : [SPECTRUM[next - 1], SPECTRUM[next]]
  const share = next < 0 ? 0 : (t - from[0]) / (to[0] - from[0])
  return `rgb(${[1, 2, 3].map(c => Math.round(from[c] + (to[c] - from[c]) * share)).join(',')})`
}

/** The colour of a level in a window of 24 dB under `peak`. */
export const heatColour = (level: number, peak: number) =>
  spectrumColor(clamp((level - (peak - 24)) / 24, 0, 1))

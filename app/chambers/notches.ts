import { rounded } from '../../core/numbers'

interface Notch {
  /** Whole hertz. */
  freqHz: number
  /** To a tenth. */
  depthDb: number
}

interface NotchOptions {
  /** How many points to either side the two references lie. On a logarithmic grid that is a ratio of frequencies. */
  window?: number
  minDipDb?: number
  /** Dips that follow each other by less than this ratio are one notch. */
  mergeFactor?: number
}

/** The narrow dips of a response, each by its deepest point. */
export function detectSplAnomalies(freqs: number[], spl: (number | null)[], opts?: NotchOptions): Notch[] {
  if (!Array.isArray(freqs) || !Array.isArray(spl) || freqs.length !== spl.length) return []
  const reach = opts?.window || 6
  // JSON writes null for what is no number, and arithmetic would read that as 0 dB.
  const levels = spl.map(level => (typeof level === 'number' ? level : Number.NaN))
  const notches: Notch[] = []
  let previousHz = Number.NaN
  for (let i = reach; i < levels.length - reach; i++) {
    const dip = (levels[i - reach] + levels[i + reach]) / 2 - levels[i]
    if (!(dip >= (opts?.minDipDb ?? 5))) continue
    const hit = { freqHz: Math.round(freqs[i]), depthDb: rounded(dip, 1) }
    const last = notches.length - 1
    if (!(hit.freqHz / previousHz < (opts?.mergeFactor ?? 1.2))) notches.push(hit)
    else if (hit.depthDb > notches[last].depthDb) notches[last] = hit
    previousHz = hit.freqHz
  }
  return notches
}

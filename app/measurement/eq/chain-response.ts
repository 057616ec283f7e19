// What a chain of filters does to a trace.

import { toDegrees } from '../../../core/geometry/angles'
import { rounded } from '../../../core/numbers'
import { magnitudeDb } from '../../../core/signal/decibels'
import { type EqFilter, sectionsOf } from '../../../core/signal/filter-response'
import { wrapBelow180 } from '../../../core/signal/phase'
import { octaveBands } from '../dsp/octave-bands'
import { adjustedCopy, type MeasTrace, type NewTrace, turnOf } from '../traces/trace'
import type { EqTraceSettings } from './settings'

interface ChainResponse {
  db: Float64Array
  deg: Float64Array
}

/**
 * `cascadeResponseAt` for many frequencies: the sections are made once and multiplied as complex numbers, so a point
 * costs one logarithm and one angle. A point without an answer, such as 0 Hz for a filter at 0 Hz, is left alone.
 */
export function chainResponse(
  filters: readonly EqFilter[],
  freqs: readonly number[],
  sampleRate: number,
): ChainResponse {
  const sections = sectionsOf(filters, sampleRate)
  const [db, deg] = [new Float64Array(freqs.length), new Float64Array(freqs.length)]
  for (let i = 0; i < freqs.length; i++) {
    const w = (2 * Math.PI * freqs[i]) / sampleRate
    const cos1 = Math.cos(w)
    const sin1 = Math.sin(w)
    const cos2 = Math.cos(2 * w)
    const sin2 = Math.sin(2 * w)
    let re = 1
    let im = 0
    for (const { b0, b1, b2, a1, a2 } of sections) {
      const zeroRe = b0 + b1 * cos1 + b2 * cos2
      const zeroIm = -b1 * sin1 - b2 * sin2
      const poleRe = 1 + a1 * cos1 + a2 * cos2
      const poleIm = -a1 * sin1 - a2 * sin2
      const scale = 1 / (poleRe * poleRe + poleIm * poleIm)
      const hRe = (zeroRe * poleRe + zeroIm * poleIm) * scale
      const hIm = (zeroIm * poleRe - zeroRe * poleIm) * scale
      const productRe = re * hRe - im * hIm
      im = re * hIm + im * hRe
      re = productRe
    }
    const magnitude = Math.sqrt(re * re + im * im)
    if (!Number.isFinite(magnitude)) continue
    db[i] = magnitudeDb(magnitude)
    deg[i] = wrapBelow180(toDegrees(Math.atan2(im, re)))
  }
  return { db, deg }
}

/** The trace after the chain and the overall gain, delay and polarity. */
export function equalisedCopy(
  trace: MeasTrace,
  filters: readonly EqFilter[],
  { gainDb, delayMs, polarity, bypass }: Pick<EqTraceSettings, 'gainDb' | 'delayMs' | 'polarity' | 'bypass'>,
  sampleRate: number,
): NewTrace {
  const chain = chainResponse(bypass ? [] : filters, trace.freqs, sampleRate)
  const adjustment = { delayMs, flipped: polarity === 'inverted' }
  return adjustedCopy(trace, adjustment, {
    label: `${trace.label} · EQ'd`,
    magDb: trace.magDb.map((db, i) => db + chain.db[i] + gainDb),
    phaseDeg: trace.phaseDeg.map(
      (deg, i) => deg + chain.deg[i] + wrapBelow180(turnOf(adjustment, trace.freqs[i])),
    ),
  })
}

/** The chain's response at every twelfth of an octave. */
export function chainCsv(filters: readonly EqFilter[], sampleRate: number): string {
  const freqs = octaveBands(12).map(({ fc }) => fc)
  const { db, deg } = chainResponse(filters, freqs, sampleRate)
  // Rounded first, or the faintest cut would read "-0.00".
  const cell = (value: number, decimals: number) => rounded(value, decimals).toFixed(decimals)
  const rows = freqs.map((hertz, i) => `${cell(hertz, 1)},${cell(db[i], 2)},${cell(deg[i], 1)}`)
  return ['freq_hz,gain_db,phase_deg', ...rows].join('\n')
}

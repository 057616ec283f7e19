// The bands of a loudspeaker together, and the delay and polarity at which a band adds up best with the reference.

import { toRadians } from '../../../core/geometry/angles'
import { magnitudeOfDb, powerDb } from '../../../core/signal/decibels'
import type { FilterResponse } from '../../../core/signal/filter-response'
import { between } from '../../../core/signal/interpolation'
import { phaseOfDelay, unwrapDeg, wrapBelow180 } from '../../../core/signal/phase'
import { firstFrom } from '../dsp/frequency-search'
import { vectorSum } from '../dsp/vector-sum'
import { type Adjustment, adjustedCopy, type MeasTrace, type NewTrace, turnOf } from '../traces/trace'

type Curves = Pick<MeasTrace, 'freqs' | 'magDb' | 'phaseDeg' | 'coherence' | 'delayMs'>

export interface Band<Trace extends Curves = MeasTrace> extends Adjustment {
  trace: Trace
}

export const NOT_ADJUSTED: Adjustment = { delayMs: 0, flipped: false }

/**
 * A trace at any frequency within its range; null outside. Between two points the phase is interpolated with the
 * trace's delay taken out: with it in, it may turn by more than half a circle from point to point.
 */
function responseOf({ freqs, magDb, phaseDeg, coherence, delayMs }: Curves) {
  let ownPhases: number[] | undefined
  return (hertz: number): (FilterResponse & { coherence: number }) | null => {
    const above = firstFrom(freqs, hertz)
    if (freqs[above] === hertz) return { db: magDb[above], deg: phaseDeg[above], coherence: coherence[above] }
    if (above === 0 || above === freqs.length) return null
    ownPhases ??= unwrapDeg(phaseDeg.map((deg, i) => deg - phaseOfDelay(freqs[i], delayMs)))
    const share = (hertz - freqs[above - 1]) / (freqs[above] - freqs[above - 1])
    return {
      db: between(magDb[above - 1], magDb[above], share),
      deg: between(ownPhases[above - 1], ownPhases[above], share) + phaseOfDelay(hertz, delayMs),
      coherence: between(coherence[above - 1], coherence[above], share),
    }
  }
}

/** The adjusted bands together at each frequency; null where one of them has no point. */
export function sumOfBands(
  bands: readonly Band<Curves>[],
  freqs: readonly number[],
): (FilterResponse | null)[] {
  const responses = bands.map(({ trace }) => responseOf(trace))
  return freqs.map(hertz => {
    const points = bands.flatMap((band, i) => {
      const point = responses[i](hertz)
      return point ? { db: point.db, deg: point.deg + turnOf(band, hertz) } : []
    })
    return points.length === bands.length ? vectorSum(points) : null
  })
}

/** Hz */
const SEARCHED_TO = 500

/** A trace's frequencies from 50 Hz on, as far up as a search listens or as told. */
export const searchFrequencies = ({ freqs }: Curves, toHz = SEARCHED_TO) =>
  freqs.filter(hertz => hertz >= 50 && hertz <= toHz)

type LevelAt = (hertz: number) => number

/** At the frequencies of a trace, from 50 Hz on. */
const loudest = (levelAt: LevelAt, trace: Curves, toHz?: number) =>
  searchFrequencies(trace, toHz).reduce(
    (highest, hertz) => Math.max(highest, levelAt(hertz)),
    Number.NEGATIVE_INFINITY,
  )

/** A trace's level in dB against its loudest up to 10 kHz; −∞ where it has none. */
function relativeLevelOf(trace: Curves): LevelAt {
  const responseAt = responseOf(trace)
  const levelAt = (hertz: number) => {
    const point = responseAt(hertz)
    // A subwoofer that was measured with band-limited noise has only noise above.
    return point && (hertz <= SEARCHED_TO || point.coherence >= 0.7) ? point.db : Number.NEGATIVE_INFINITY
  }
  const ownLoudest = loudest(levelAt, trace, 10_000)
  return hertz => levelAt(hertz) - ownLoudest
}

/**
 * Whether both play where a search listens. A horn leaves only noise there, which would get it any delay. The quieter
 * of the two has to come within 20 dB of its own loudest there, and within 6 dB of where the two meet best.
 */
export function doMeet(reference: Curves, band: Curves): boolean {
  const [referenceAt, bandAt] = [reference, band].map(relativeLevelOf)
  const quieterAt = (hertz: number) => Math.min(referenceAt(hertz), bandAt(hertz))
  return loudest(quieterAt, reference) >= Math.max(-20, loudest(quieterAt, reference, 10_000) - 6)
}

/** −5 … +5 ms in steps of 0.05 ms, first as wired and then inverted. Of equals the first wins. */
const CANDIDATES: Adjustment[] = [false, true].flatMap(flipped =>
  Array.from({ length: 201 }, (_, step) => ({ delayMs: (step - 100) / 20, flipped })),
)

/** The candidate whose sum with the reference is loudest, in dB added over the points that both have; null without any. */
export function bestAdjustment(reference: Curves, band: Curves): Adjustment | null {
  const [referenceAt, bandAt] = [responseOf(reference), responseOf(band)]
  // |a + b|² = |a|² + |b|² + 2·|a|·|b|·cos Δφ, of which a candidate changes Δφ alone.
  const pairs = searchFrequencies(reference).flatMap(hertz => {
    const [a, b] = [referenceAt(hertz), bandAt(hertz)]
    if (!a || !b) return []
    const [sizeA, sizeB] = [magnitudeOfDb(a.db), magnitudeOfDb(b.db)]
    return { hertz, powers: sizeA ** 2 + sizeB ** 2, cross: 2 * sizeA * sizeB, apartDeg: b.deg - a.deg }
  })
  if (pairs.length === 0) return null
  const scores = CANDIDATES.map(candidate => {
    let score = 0
    for (const { hertz, powers, cross, apartDeg } of pairs) {
      score += powerDb(powers + cross * Math.cos(toRadians(apartDeg + turnOf(candidate, hertz))))
    }
    return score
  })
  return CANDIDATES[scores.indexOf(Math.max(...scores))] ?? null
}

export const adjustedPhase = (band: Band<Curves>, point: number) =>
  wrapBelow180(band.trace.phaseDeg[point] + turnOf(band, band.trace.freqs[point]))

export function alignedCopy(band: Band): NewTrace {
  const { label, magDb, freqs } = band.trace
  const phaseDeg = freqs.map((_, point) => adjustedPhase(band, point))
  return adjustedCopy(band.trace, band, { label: `${label} · XOVER'd`, magDb, phaseDeg })
}

import type { AlignmentTarget, SimulateRequest } from '../../../contract/simulation'
import { inLanguage, type Wording } from '../../language'
import { LEAKAGE_Q } from '../air-path/leak'
import type { Driver } from '../driver'
import { turningPoint } from '../turning-point'
import { roundedHalfUp } from './curves'

type Alignment = SimulateRequest['box']['alignment']

/** Total Q of the closed box with this response (Small 1972). */
const CLOSED: Record<Exclude<Alignment, 'qb3' | 'c4'>, { name: string; totalQ: number }> = {
  butterworth: { name: 'Butterworth B2', totalQ: Math.SQRT1_2 },
  bessel: { name: 'Bessel', totalQ: 1 / Math.sqrt(3) },
  chebyshev: { name: 'Chebyshev', totalQ: 1 },
}

/** Denominator of a vented box, s⁴ + a1 s³ + a2 s² + a3 s + 1. */
type Shape = [a1: number, a2: number, a3: number]

interface Family {
  name: string
  /** From the response for the weakest motor to that for the strongest. */
  from: number
  to: number
  shape(step: number): Shape
}

/** Families of vented responses. Both pass through the fourth-order Butterworth response (Small 1973). */
const VENTED: Record<'qb3' | 'c4', Family> = {
  qb3: {
    name: 'QB3',
    from: 2.6131,
    to: 12,
    shape: a1 => [a1, a1 ** 2 / 2, (a1 ** 4 / 4 + 2) / (2 * a1)],
  },
  c4: {
    name: 'C4',
    // Equal ripple of 1.5 dB at first, none from 1 on.
    from: 0.3,
    to: 10,
    shape: k => {
      const d = (k ** 4 + 6 * k ** 2 + 1) / 8
      const a3 = (k * Math.sqrt(4 + 2 * Math.SQRT2)) / d ** 0.25
      return [
        (a3 / Math.sqrt(d)) * (1 - (1 - k ** 2) / (2 * Math.SQRT2)),
        (1 + k ** 2 * (1 + Math.SQRT2)) / Math.sqrt(d),
        a3,
      ]
    },
  },
}

/** Losses of the vented box. */
const QL = LEAKAGE_Q.open

export function alignmentTarget(driver: Driver, alignment: Alignment): AlignmentTarget {
  if (alignment === 'qb3' || alignment === 'c4') return ventedBox(driver, VENTED[alignment])
  return closedBox(driver, CLOSED[alignment])
}

function closedBox(driver: Driver, { name, totalQ }: { name: string; totalQ: number }): AlignmentTarget {
  const raise = totalQ / driver.totalQ
  if (raise <= 1) {
    const limit = totalQ.toFixed(3)
    return unreachable(name, {
      id: `perlu driver dengan Qts di bawah ${limit}`,
      en: `needs a driver with a Qts below ${limit}`,
    })
  }
  // V = Vas / ((Qtc/Qts)² − 1), f3 = fc √((q + √(q² + 4)) / 2) with q = 1/Qtc² − 2
  const volume = (1000 * driver.equivalentVolume) / (raise ** 2 - 1)
  const q = 1 / totalQ ** 2 - 2
  const f3 = driver.resonance * raise * Math.sqrt((q + Math.sqrt(q * q + 4)) / 2)
  return target(name, volume, 0, f3)
}

function ventedBox(driver: Driver, { name, from, to, shape }: Family): AlignmentTarget {
  const [highest, lowest] = [from, to].map(step => boxOf(shape(step)).totalQ)
  if (driver.totalQ > highest) {
    const limit = highest.toFixed(2)
    return unreachable(name, {
      id: `perlu driver dengan Qts ${limit} atau kurang`,
      en: `needs a driver with a Qts of ${limit} or less`,
    })
  }
  if (driver.totalQ < lowest) {
    const limit = lowest.toFixed(2)
    return unreachable(name, {
      id: `perlu driver dengan Qts ${limit} atau lebih`,
      en: `needs a driver with a Qts of ${limit} or more`,
    })
  }
  const found = shape(turningPoint(from, to, step => boxOf(shape(step)).totalQ > driver.totalQ))
  const { ratio, tuning } = boxOf(found)
  if (!(ratio > 0)) {
    return unreachable(name, { id: 'tidak tercapai dengan driver ini', en: "isn't reached by this driver" })
  }
  return target(
    name,
    (1000 * driver.equivalentVolume) / ratio,
    driver.resonance * tuning,
    driver.resonance * Math.sqrt(tuning) * cutoff(found),
  )
}

/** Driver and box that give a response: Qts, α = Vas/V and h = fb/fs (Small 1973, part IV). */
function boxOf([a1, a2, a3]: Shape): { totalQ: number; ratio: number; tuning: number } {
  // r⁴ − a1 QL r³ + a3 QL r − 1 = 0 with r = √h; the root that a real box has lies beyond the hump.
  const rest = (r: number) => r ** 4 - a1 * QL * r ** 3 + a3 * QL * r - 1
  const root = turningPoint(Math.sqrt(a3 / (3 * a1)), (a1 * QL) / 2, r => rest(r) > 0)
  const tuning = root ** 2
  const totalQ = (tuning * QL) / (a3 * root * QL - 1)
  return { totalQ, tuning, ratio: a2 * tuning - tuning / (QL * totalQ) - 1 - tuning ** 2 }
}

/** −3 dB point of a vented response, as a multiple of √(fs fb). */
function cutoff([a1, a2, a3]: Shape): number {
  const isBelow = (x: number) =>
    x ** 4 < Math.SQRT1_2 * Math.hypot(x ** 4 - a2 * x ** 2 + 1, a1 * x ** 3 - a3 * x)
  let x = 0.05
  while (isBelow(x)) x *= 1.0005
  return x
}

function target(name: string, volume: number, tuning: number, f3: number): AlignmentTarget {
  // A tweeter's box holds a fraction of a litre.
  const litres = volume < 1 ? Number(volume.toPrecision(2)) : roundedHalfUp(volume, 1)
  const [fb, cut] = [tuning, f3].map(frequency => roundedHalfUp(frequency, 1))
  return {
    name,
    volume: litres,
    tuningFreq: fb,
    f3: cut,
    note: inLanguage({
      id: `${name} dengan driver ini: box ${fb ? `ported ${litres} L, tuning ${fb} Hz` : `tertutup ${litres} L`}, F3 ${cut} Hz.`,
      en: `${name} with this driver: ${fb ? `a vented box of ${litres} L tuned to ${fb} Hz` : `a closed box of ${litres} L`}, F3 ${cut} Hz.`,
    }),
  }
}

function unreachable(name: string, why: Wording): AlignmentTarget {
  return { name, volume: 0, tuningFreq: 0, f3: 0, note: `${name} ${inLanguage(why)}.` }
}

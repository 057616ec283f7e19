/** The three Thiele/Small values that shape a box's low end. */
export interface SmallSignal {
  /** Hz */
  Fs: number
  Qts: number
  /** L */
  Vas: number
}

/** Two lists side by side: Hz and dB. */
export interface ResponseCurve {
  freqs: number[]
  spls: number[]
}

/** Span of every scan, every curve and the editor's axis, Hz. */
export const F_MIN = 20
export const F_MAX = 20_000

/** Quality factor of a vented box's losses. */
export const QL = 7

type Magnitude = (frequency: number) => number

/** Resonance (Hz) and total Q of the driver on `Vb` litres of enclosed air. */
export function closedBox(Vb: number, { Fs, Qts, Vas }: SmallSignal): { Fc: number; Qtc: number } {
  const stiffening = Math.sqrt(Vas / Vb + 1)
  return { Fc: Fs * stiffening, Qtc: Qts * stiffening }
}

/** |H| = r² / √((1 − r²)² + (r / Qtc)²) with r = f / Fc */
function sealedMagnitude(Vb: number, driver: SmallSignal): Magnitude {
  const { Fc, Qtc } = closedBox(Vb, driver)
  return frequency => {
    const r = frequency / Fc
    const square = r * r
    return square / Math.sqrt((1 - square) ** 2 + (r / Qtc) ** 2)
  }
}

/** The fourth-order high-pass of a vented box with losses; its coefficients depend on the box alone. */
export function portedMagnitude(Vb: number, Fb: number, { Fs, Qts, Vas }: SmallSignal): Magnitude {
  const h = Fb / Fs
  const rootH = Math.sqrt(h)
  const a1 = (QL + h * Qts) / (rootH * QL * Qts)
  const a2 = (h + (Vas / Vb + 1 + h * h) * QL * Qts) / (h * QL * Qts)
  const a3 = (h * QL + Qts) / (rootH * QL * Qts)
  const centre = Math.sqrt(Fs * Fb)
  return frequency => {
    const x = frequency / centre
    const square = x * x
    const fourth = square * square
    const root = Math.sqrt((fourth - a2 * square + 1) ** 2 + (a1 * square * x - a3 * x) ** 2)
    return root === 0 ? 0 : fourth / root
  }
}

/** The first frequency, in steps of half a percent, at which the response has come up to −3 dB. */
function risesToHalfPower(magnitude: Magnitude, highest: number): number | undefined {
  const end = Math.min(highest, F_MAX)
  for (let frequency = F_MIN; frequency <= end; frequency *= 1.005) {
    if (magnitude(frequency) >= Math.SQRT1_2) return frequency
  }
  return undefined
}

/** −3 dB frequency (Hz) of a closed box of `Vb` litres. */
export function computeF3Sealed(Vb: number, driver: SmallSignal): number {
  const { Fc } = closedBox(Vb, driver)
  return risesToHalfPower(sealedMagnitude(Vb, driver), 3 * Fc) ?? Fc
}

/** −3 dB frequency (Hz) of a vented box of `Vb` litres tuned to `Fb` Hz. */
export function computeF3Ported(Vb: number, Fb: number, driver: SmallSignal): number {
  return risesToHalfPower(portedMagnitude(Vb, Fb, driver), 4 * driver.Fs) ?? 0.7 * Fb
}

/**
 * The frequency (Hz) above which the response never falls below −3 dB again; `Fb` is absent for a closed box. It lies
 * far above the first crossing when only the hump at the tuning comes up to that level. NaN for senseless data.
 */
export function holdsFrom(Vb: number, Fb: number | undefined, driver: SmallSignal): number {
  const magnitude = Fb === undefined ? sealedMagnitude(Vb, driver) : portedMagnitude(Vb, Fb, driver)
  let lowest = Number.NaN
  for (let frequency = F_MAX; frequency > 1 && magnitude(frequency) >= Math.SQRT1_2; frequency /= 1.005) {
    lowest = frequency
  }
  return lowest
}

function curveOf(magnitude: Magnitude): ResponseCurve {
  const curve: ResponseCurve = { freqs: [], spls: [] }
  for (let frequency = F_MIN; frequency <= F_MAX; frequency *= 1.04) {
    curve.freqs.push(frequency)
    curve.spls.push(Math.max(-60, 20 * Math.log10(Math.max(magnitude(frequency), 1e-6))))
  }
  return curve
}

export const sealedResponseCurve = (Vb: number, driver: SmallSignal): ResponseCurve =>
  curveOf(sealedMagnitude(Vb, driver))

/** A vented box of a hard driver can peak without bound; 20 dB are enough for a drawing. */
export function portedResponseCurve(Vb: number, Fb: number, driver: SmallSignal): ResponseCurve {
  const magnitude = portedMagnitude(Vb, Fb, driver)
  return curveOf(frequency => Math.min(magnitude(frequency), 10))
}

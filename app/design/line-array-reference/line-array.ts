import { SOUND_SPEED } from '../../../core/air'
import { D2R } from '../../../core/geometry/angles'
import { mean } from '../../../core/numbers'
import { magnitudeOfDb } from '../../../core/signal/decibels'

// A vertical line of identical cabinets in two dimensions: rigid pistons and their far-field array factor. It is a
// quick reference beside the Array workspace's acoustic model and shares nothing with it.

/** Speed of sound, m/s */
const C = SOUND_SPEED

/** The bands that the polar plots show and that the broadband gains average, Hz. */
export const ARRAY_FREQS = [250, 1000, 4000, 8000] as const
export const ARRAY_COLORS = { 250: '#4a9eff', 1000: '#00d4ff', 4000: '#ffb300', 8000: '#ff4d6a' } as const

/** A cabinet: `y` metres along the line from its middle, aimed `angle` radians off the mean aim. */
export interface LineElement {
  y: number
  angle: number
}

/** Linear gain at every whole degree from −180 to 180. */
export type PolarSeries = { angle: number; gain: number }[]

const polarSeries = (gainAt: (angleDeg: number) => number): PolarSeries =>
  Array.from({ length: 361 }, (_, i) => ({ angle: i - 180, gain: gainAt(i - 180) }))
const powerDB = (power: number) => 10 * Math.log10(Math.max(power, 1e-6))

/** `splayDeg`: one angle for every joint, or one per joint from the top. */
export function computeArrayGeometry(
  n: number,
  spacingCm: number,
  splayDeg: number | number[],
): LineElement[] {
  const elements: LineElement[] = []
  let [y, angle] = [0, 0]
  for (let i = 0; i < n; i++) {
    if (i > 0) {
      angle += ((Array.isArray(splayDeg) ? splayDeg[i - 1] : splayDeg) || 0) * D2R
      y += (spacingCm / 100) * Math.cos(angle)
    }
    elements.push({ y, angle })
  }
  const [middle, aim] = [mean(elements.map(e => e.y)), mean(elements.map(e => e.angle))]
  return elements.map(e => ({ y: e.y - middle, angle: e.angle - aim }))
}

/** Joint angles in degrees that aim the cabinets at log-spaced distances, the top one at the farthest. */
export function computeAutoSplay(
  n: number,
  mountHeightM: number,
  dNearM: number,
  dFarM: number,
  earHeightM = 1.2,
): number[] {
  const near = Math.max(1, Math.min(dNearM, dFarM - 0.5))
  const far = Math.max(near + 0.5, dFarM)
  const height = Math.max(0.5, mountHeightM - earHeightM)
  const aim = (i: number) => Math.atan2(height, far * (near / far) ** (i / (n - 1))) / D2R
  return Array.from({ length: Math.max(0, n - 1) }, (_, joint) => Math.max(0, aim(joint + 1) - aim(joint)))
}

/** A rigid piston: |sin x / x| with x = k·aperture·sin(angle) / 2. */
export function elementDirectivity(angleRad: number, aperture: number, freq: number): number {
  const x = (Math.PI * freq * aperture * Math.sin(angleRad)) / C
  return Math.abs(x) < 1e-6 ? 1 : Math.abs(Math.sin(x) / x)
}

/** |Σ D·e^(i·k·y·sin θ)|: as many as there are cabinets on the axis of an unsplayed line. */
export function arrayFactorRaw(
  elements: readonly LineElement[],
  angleDeg: number,
  freq: number,
  aperture: number,
): number {
  const angle = angleDeg * D2R
  let [re, im] = [0, 0]
  for (const element of elements) {
    const directivity = elementDirectivity(angle - element.angle, aperture, freq)
    const phase = ((2 * Math.PI * freq) / C) * element.y * Math.sin(angle)
    re += directivity * Math.cos(phase)
    im += directivity * Math.sin(phase)
  }
  return Math.hypot(re, im)
}

/** Relative to 0°; a splayed line can exceed 1 beside it. */
export function computePolarSeries(elements: readonly LineElement[], freq: number, aperture: number) {
  const onAxis = Math.max(arrayFactorRaw(elements, 0, freq, aperture), 1e-6)
  return polarSeries(angle => arrayFactorRaw(elements, angle, freq, aperture) / onAxis)
}

/** One cabinet: the cabinets of a vertical line stand at the same width. */
export const computeHorizontalPolarSeries = (freq: number, apertureH: number) =>
  polarSeries(angle => elementDirectivity(angle * D2R, apertureH, freq))

/** The full angle around 0° within which the gain stays above −6 dB. */
export function beamWidthFromSeries(series: PolarSeries): number {
  const inBeam = (i: number) => series[i]?.gain >= magnitudeOfDb(-6)
  const axis = series.findIndex(({ angle }) => angle === 0)
  if (!inBeam(axis)) return 0
  let [from, to] = [axis, axis]
  while (inBeam(from - 1)) from -= 1
  while (inBeam(to + 1)) to += 1
  return series[to].angle - series[from].angle
}

/** Mean power over the bands in dB; 0 dB is one cabinet on its axis. */
export const combinedGainDB = (elements: readonly LineElement[], angleDeg: number, aperture: number) =>
  powerDB(mean(ARRAY_FREQS.map(freq => arrayFactorRaw(elements, angleDeg, freq, aperture) ** 2)))

export const combinedGainHorizontalDB = (angleDeg: number, apertureH: number) =>
  powerDB(mean(ARRAY_FREQS.map(freq => elementDirectivity(angleDeg * D2R, apertureH, freq) ** 2)))

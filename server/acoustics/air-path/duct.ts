import { DENSITY, HEAT_RATIO, PRANDTL, SOUND_SPEED, VISCOSITY } from '../../../core/air'
import { clamp } from '../../../core/numbers'
import { type Fill, flowResistance, heatLoss, softening } from './fill'
import type { Element, Wave } from './wave'

export interface DuctSize {
  /** m */
  length: number
  /** m², of all tubes together */
  areaStart: number
  areaEnd: number
  /** Equal tubes side by side */
  count?: number
}

/** Cones per factor e of area change; their number decides how closely a straight taper is followed. */
const CONES = 6

/**
 * A tunnel between flat walls, whose area changes linearly, with the friction of its walls and its filling. It is
 * computed as a row of short cones, for which the wave equation has a closed solution (Mapes-Riordan 1993).
 */
export class Duct implements Element {
  private readonly fill: Fill
  /** Length of one cone, m. */
  private readonly step: number
  private readonly radius: number
  /** Areas at the joints of the cones, the near end first, m². */
  private readonly areas: Float64Array

  constructor({ length, areaStart, areaEnd, count = 1 }: DuctSize, fill: Fill) {
    const cones = clamp(Math.ceil(CONES * Math.abs(Math.log(areaEnd / areaStart))), 1, 24)
    this.fill = fill
    this.step = length / cones
    this.radius = Math.sqrt((areaStart + areaEnd) / 2 / count / Math.PI)
    this.areas = Float64Array.from(
      { length: cones + 1 },
      (_, i) => areaStart + ((areaEnd - areaStart) * i) / cones,
    )
  }

  pass(wave: Wave, omega: number): void {
    const { fill, step, areas } = this
    // Air sticks to the wall in a layer of δ = √(2μ / ωρ): its mass grows by (1 − j) δ/r, its softness alike (Benade 1968).
    const layer = Math.min(1, Math.sqrt((2 * VISCOSITY) / (omega * DENSITY)) / this.radius)
    const heatLayer = ((HEAT_RATIO - 1) * layer) / Math.sqrt(PRANDTL)
    const massRe = 1 + layer
    const massIm = -layer - flowResistance(fill, omega) / (omega * DENSITY)
    const softRe = 1 + heatLayer + softening(fill, omega)
    const softIm = -heatLayer - heatLoss(fill, omega)

    // θ = k l = x − jy, with θ² = (ωl/c)² · mass · softness
    const plain = ((omega * step) / SOUND_SPEED) ** 2
    const squareRe = plain * (massRe * softRe - massIm * softIm)
    const squareIm = plain * (massRe * softIm + massIm * softRe)
    const y = Math.sqrt(Math.max(0, (Math.hypot(squareRe, squareIm) - squareRe) / 2))
    const x = Math.sqrt((Math.hypot(squareRe, squareIm) + squareRe) / 2)

    // cos θ and sin θ / θ, both divided by cosh y: a long filled duct would overflow otherwise.
    const tanh = Math.tanh(y)
    const cosRe = Math.cos(x)
    const cosIm = Math.sin(x) * tanh
    const sinRe = Math.sin(x)
    const sinIm = -Math.cos(x) * tanh
    const size = x * x + y * y
    const sincRe = (sinRe * x - sinIm * y) / size
    const sincIm = (sinIm * x + sinRe * y) / size

    // jωρl · mass: series impedance of one cone, times its area
    const massOmega = omega * DENSITY * step
    const seriesRe = -massOmega * massIm
    const seriesIm = massOmega * massRe
    const seriesSquare = seriesRe ** 2 + seriesIm ** 2
    const scale = 1 / Math.cosh(y)

    for (let i = areas.length - 2; i >= 0; i--) {
      const near = areas[i]
      const far = areas[i + 1]
      const t = Math.sqrt(far / near)
      const s = t - 1
      // p1 = (t cos θ − s sinc θ) p2 + t/S2 · Z sinc θ · U2
      const aRe = t * cosRe - s * sincRe
      const aIm = t * cosIm - s * sincIm
      const bRe = (t / far) * (seriesRe * sincRe - seriesIm * sincIm)
      const bIm = (t / far) * (seriesRe * sincIm + seriesIm * sincRe)
      // U1 = −S1/Z · ((tθ² + s²) sinc θ − s² cos θ) p2 + (cos θ + s sinc θ) / t · U2
      const headRe = t * squareRe + s * s
      const headIm = t * squareIm
      const innerRe = headRe * sincRe - headIm * sincIm - s * s * cosRe
      const innerIm = headRe * sincIm + headIm * sincRe - s * s * cosIm
      const cRe = (-near * (innerRe * seriesRe + innerIm * seriesIm)) / seriesSquare
      const cIm = (-near * (innerIm * seriesRe - innerRe * seriesIm)) / seriesSquare
      const dRe = (cosRe + s * sincRe) / t
      const dIm = (cosIm + s * sincIm) / t

      const { pressureRe, pressureIm, flowRe, flowIm } = wave
      wave.pressureRe = aRe * pressureRe - aIm * pressureIm + bRe * flowRe - bIm * flowIm
      wave.pressureIm = aRe * pressureIm + aIm * pressureRe + bRe * flowIm + bIm * flowRe
      wave.flowRe = cRe * pressureRe - cIm * pressureIm + dRe * flowRe - dIm * flowIm
      wave.flowIm = cRe * pressureIm + cIm * pressureRe + dRe * flowIm + dIm * flowRe
      wave.outRe *= scale
      wave.outIm *= scale
      wave.mouth *= scale
    }
  }
}

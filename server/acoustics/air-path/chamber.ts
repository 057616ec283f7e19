import { STIFFNESS } from '../../../core/air'
import { type Fill, flowResistance, heatLoss, softening } from './fill'
import type { Element, Wave } from './wave'

/** A volume beside the path: the compliance V / ρc², behind the resistance of its filling. */
export class Chamber implements Element {
  private readonly compliance: number
  /** 1/m, of the filling that the sound goes through */
  private readonly lengthOverArea: number
  private readonly fill: Fill

  /** @param volume m³ */
  constructor(volume: number, fill: Fill) {
    this.compliance = volume / STIFFNESS
    this.fill = fill
    // A cube that the sound enters by one face resists with a third of its length: R = σ l / 3S (Beranek 1954).
    this.lengthOverArea = 1 / (3 * Math.cbrt(volume))
  }

  pass(wave: Wave, omega: number): void {
    // Y = jωC / (1 + jωCR) with a complex C
    const resistance = this.lengthOverArea * flowResistance(this.fill, omega)
    const re = omega * this.compliance * heatLoss(this.fill, omega)
    const im = omega * this.compliance * (1 + softening(this.fill, omega))
    const belowRe = 1 + re * resistance
    const belowIm = im * resistance
    const square = belowRe ** 2 + belowIm ** 2
    wave.branch((re * belowRe + im * belowIm) / square, (im * belowRe - re * belowIm) / square)
  }
}

/**
 * Sound at one point of a path and one frequency, as complex numbers: pressure, and volume flow away from the cone.
 * A path is walked from its far end to the cone, so one pass gives its impedance and what leaves the cabinet. Only
 * ratios have a meaning; elements may scale everything at once.
 */
export class Wave {
  pressureRe = 0
  pressureIm = 0
  flowRe = 0
  flowIm = 0
  /** Flow that has left the cabinet so far, through the mouth and through leaks. */
  outRe = 0
  outIm = 0
  /** Magnitude of the flow through the mouth alone. */
  mouth = 0

  begin(pressureRe: number, pressureIm: number, flow: number): void {
    this.pressureRe = pressureRe
    this.pressureIm = pressureIm
    this.flowRe = flow
    this.flowIm = 0
    this.outRe = flow
    this.outIm = 0
    this.mouth = flow
  }

  /** Something beside the path takes flow: U += Y p. */
  branch(admittanceRe: number, admittanceIm: number): void {
    const { pressureRe, pressureIm } = this
    this.flowRe += admittanceRe * pressureRe - admittanceIm * pressureIm
    this.flowIm += admittanceRe * pressureIm + admittanceIm * pressureRe
  }

  /** Something within the path takes pressure: p += Z U. */
  series(impedanceRe: number, impedanceIm: number): void {
    const { flowRe, flowIm } = this
    this.pressureRe += impedanceRe * flowRe - impedanceIm * flowIm
    this.pressureIm += impedanceRe * flowIm + impedanceIm * flowRe
  }

  /** Scales everything down in time: a long row of chambers would overflow. */
  restrain(): void {
    const size = Math.max(
      Math.abs(this.pressureRe),
      Math.abs(this.pressureIm),
      Math.abs(this.flowRe),
      Math.abs(this.flowIm),
    )
    if (size < 1e50) return
    this.pressureRe /= size
    this.pressureIm /= size
    this.flowRe /= size
    this.flowIm /= size
    this.outRe /= size
    this.outIm /= size
    this.mouth /= size
  }

  /** Refers everything to a flow of 1 at this point: `pressure` then is the impedance of all that lies behind it. */
  refer(): void {
    const { pressureRe, pressureIm, flowRe, flowIm, outRe, outIm } = this
    const square = flowRe ** 2 + flowIm ** 2
    this.pressureRe = (pressureRe * flowRe + pressureIm * flowIm) / square
    this.pressureIm = (pressureIm * flowRe - pressureRe * flowIm) / square
    this.outRe = (outRe * flowRe + outIm * flowIm) / square
    this.outIm = (outIm * flowRe - outRe * flowIm) / square
    this.mouth /= Math.sqrt(square)
    this.flowRe = 1
    this.flowIm = 0
  }
}

/** One acoustical element: takes the wave from its far side to the side of the cone. `omega` is in rad/s. */
export interface Element {
  pass(wave: Wave, omega: number): void
}

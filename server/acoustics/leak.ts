import type { Element, Wave } from './wave'

/** Joints, gaskets and cable holes: a resistance to the outside. What passes it is heard like any other output. */
export class Leak implements Element {
  private readonly conductance: number

  /** @param conductance m³/(s·Pa) */
  constructor(conductance: number) {
    this.conductance = conductance
  }

  pass(wave: Wave): void {
    wave.branch(this.conductance, 0)
    wave.outRe += this.conductance * wave.pressureRe
    wave.outIm += this.conductance * wave.pressureIm
  }
}

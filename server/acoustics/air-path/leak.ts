import type { Element, Wave } from './wave'

/** Q of the leaks at the box's resonance: 7 is usual for a vented box (Small 1973), a closed one has to be tighter. */
export const LEAKAGE_Q = { open: 7, closed: 100 }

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

import { DENSITY, SOUND_SPEED } from '../../../core/air'
import type { Element, Wave } from './wave'

/** An opening in the cabinet's wall. Air in front of it adds 0.85 radii to the duct and takes the radiated power. */
export class Mouth {
  private readonly mass: number
  private readonly plane: number
  private readonly edge: number
  private readonly turn: number

  /** @param area m², of `count` equal openings together */
  constructor(area: number, count = 1) {
    // Circuit of a piston in a baffle: M in parallel with R2 + (R1 in parallel with C1) (Beranek 1954).
    const a = Math.sqrt(area / count / Math.PI)
    this.mass = (8 * DENSITY) / (3 * Math.PI ** 2 * a * count)
    this.plane = (DENSITY * SOUND_SPEED) / area
    this.edge = (0.1404 * DENSITY * SOUND_SPEED) / (a ** 2 * count)
    this.turn = (0.1404 * 5.94 * a) / SOUND_SPEED
  }

  begin(wave: Wave, omega: number): void {
    const square = 1 + (omega * this.turn) ** 2
    const re = this.plane + this.edge / square
    const im = (-this.edge * omega * this.turn) / square
    // Z = jωM z / (jωM + z)
    const mass = omega * this.mass
    const size = re ** 2 + (im + mass) ** 2
    wave.begin((mass * mass * re) / size, (mass * (re * re + im * im + im * mass)) / size, 1)
  }
}

/** Air that a duct drags along where it opens into a chamber: 0.61 radii more length (Levine and Schwinger 1948). */
export class InnerEnd implements Element {
  private readonly mass: number

  /** @param area m², of `count` equal openings together */
  constructor(area: number, count = 1) {
    this.mass = (0.613 * DENSITY * Math.sqrt(area / count / Math.PI)) / area
  }

  pass(wave: Wave, omega: number): void {
    wave.series(0, omega * this.mass)
  }
}

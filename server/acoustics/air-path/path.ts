import { Chamber } from './chamber'
import { Duct, type DuctSize } from './duct'
import { type Fill, NO_FILL } from './fill'
import { Leak } from './leak'
import { InnerEnd, Mouth } from './mouth'
import type { Element, Wave } from './wave'

/** One section of a path, in SI units. */
export type Section =
  { kind: 'chamber'; volume: number; fill: Fill } | ({ kind: 'duct'; fill: Fill } & DuctSize)

/**
 * Where the sound of one side of a cone goes, prepared once per design. The last section decides the end: a chamber
 * closes the path, a duct ends in an open mouth. A path without sections is the open air in front of a baffle, whose
 * load is part of the driver's data already.
 */
export class Path {
  private readonly elements: Element[] = []
  private readonly mouth?: Mouth
  readonly isClosed: boolean
  readonly isOpenAir: boolean

  /** @param leakage conductance of the cabinet's leaks, m³/(s·Pa); the first chamber has them */
  constructor(sections: readonly Section[], leakage = 0) {
    const last = sections.at(-1)
    this.isClosed = last?.kind === 'chamber'
    this.isOpenAir = last === undefined
    if (last?.kind === 'duct') this.mouth = new Mouth(last.areaEnd, last.count)

    const leaking = leakage > 0 ? sections.findIndex(section => section.kind === 'chamber') : -1
    sections.forEach((section, i) => {
      if (section.kind === 'chamber') {
        this.elements.push(new Chamber(section.volume, section.fill))
        if (i === leaking) this.elements.push(new Leak(leakage))
        return
      }
      const { areaStart, areaEnd, count, fill } = section
      if (sections[i - 1]?.kind === 'chamber') this.elements.push(new InnerEnd(areaStart, count))
      this.elements.push(new Duct(section, fill))
      if (sections[i + 1]?.kind === 'chamber') this.elements.push(new InnerEnd(areaEnd, count))
    })
  }

  /** Leaves the wave at the cone, referred to the cone's own flow. */
  walk(wave: Wave, omega: number): void {
    if (this.mouth) this.mouth.begin(wave, omega)
    else if (this.isClosed) wave.begin(1, 0, 0)
    else wave.begin(0, 0, 1)
    for (let i = this.elements.length - 1; i >= 0; i--) {
      this.elements[i].pass(wave, omega)
      wave.restrain()
    }
    wave.refer()
  }
}

/** Resistance-free twin of the sections: damping material still enlarges a volume, but blurs no resonance. */
export function undamped(sections: readonly Section[]): Section[] {
  return sections.map(section => ({ ...section, fill: { ...NO_FILL, share: section.fill.share } }))
}

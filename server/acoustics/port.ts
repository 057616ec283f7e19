import type { Port } from '../../contract/simulation'
import { SOUND_SPEED } from '../../core/air'
import { type Fill, NO_FILL } from './air-path/fill'
import { Path, type Section, undamped } from './air-path/path'
import { Wave } from './air-path/wave'
import { turningPoint } from './turning-point'

/** A port of equal openings. Round or slot, its area decides. */
export interface PortSize {
  count: number
  /** All openings together, m² */
  area: number
}

export function portSize(port: Port): PortSize {
  const count = Math.round(port.count)
  const single =
    port.shape === 'slot'
      ? ((port.widthMm ?? 0) * (port.heightMm ?? 0)) / 1e6
      : Math.PI * (port.diameter / 200) ** 2
  return { count, area: count * single }
}

export function ventedSections(volume: number, fill: Fill, port: PortSize, length: number): Section[] {
  const { area, count } = port
  return [
    { kind: 'chamber', volume, fill },
    { kind: 'duct', length, areaStart: area, areaEnd: area, count, fill: NO_FILL },
  ]
}

/** Whether the path is tuned above a frequency: below its tuning, air loads the cone with mass. */
function isTunedAbove(sections: Section[], frequency: number): boolean {
  const wave = new Wave()
  new Path(undamped(sections)).walk(wave, 2 * Math.PI * frequency)
  return wave.pressureIm > 0
}

/** Length (m) at which a path comes to its tuning; longer tunes lower. A quarter wave is always long enough. */
export function tunedLength(
  tuning: number,
  sections: (length: number) => Section[],
  shortest = 1e-6,
): number {
  return turningPoint(shortest, SOUND_SPEED / tuning / 4, length => isTunedAbove(sections(length), tuning))
}

/**
 * The port that brings a chamber to its tuning, no shorter than the wall is thick. An opening too small for that
 * tunes lower than asked, however short it is: then the smallest that does it is taken.
 */
export function tunedPort(volume: number, fill: Fill, tuning: number, port: PortSize, wall: number) {
  const sections = (size: PortSize, length: number) => ventedSections(volume, fill, size, length)
  if (isTunedAbove(sections(port, wall), tuning)) {
    return { port, length: tunedLength(tuning, length => sections(port, length), wall) }
  }
  const widened = (factor: number) => ({ ...port, area: port.area / factor })
  const factor = turningPoint(1e-9, 1, value => isTunedAbove(sections(widened(value), wall), tuning))
  return { port: widened(factor), length: wall }
}

/*
 * Holds the duct model against results found in other ways: resonances from textbook formulas, a
 * numerical integration of the wave equation, and whole boxes whose response is known from another
 * description. The first tests walk a `Path` or a single `Duct` with a `Wave` and read the
 * pressure at the near end. The chains go through `simulate` and compare entire response curves.
 */
import { describe, expect, test } from 'vitest'
import { DENSITY, SOUND_SPEED, STIFFNESS } from '../../../core/air'
import { chamber, duct, exampleDesign } from '../example-design'
import { ventedSections } from '../port'
import { simulate } from '../simulate'
import { Duct, type DuctSize } from './duct'
import { NO_FILL } from './fill'
import { Path } from './path'
import { Wave } from './wave'

const path = (size: DuctSize, end?: 'closed') =>
  new Path([
    { kind: 'duct', fill: NO_FILL, ...size },
    // The smallest of chambers is a wall.
    ...(end ? [{ kind: 'chamber' as const, volume: 1e-9, fill: NO_FILL }] : []),
  ])

/** Frequencies at which the load on the cone is greatest. */
function resonances(of: Path, highest: number): number[] {
  // One wave serves all frequencies, so `walk` has to start it afresh each time.
  const wave = new Wave()
  const load = (f: number) => {
    of.walk(wave, 2 * Math.PI * f)
    return Math.hypot(wave.pressureRe, wave.pressureIm)
  }
  const found: number[] = []
  // A peak is a sample above both its neighbours. Steps of 0.1 Hz place it within about 0.1 % at
  // the lowest resonance near 42 Hz, well inside the 1 % that the tests allow. Starting at 1 keeps
  // `f - 0.1` above zero.
  for (let f = 1; f < highest; f += 0.1) if (load(f) > load(f - 0.1) && load(f) > load(f + 0.1)) found.push(f)
  return found
}

describe('a duct of 2 m', () => {
  const size = { length: 2, areaStart: 0.01, areaEnd: 0.01 }

  test('resonates at odd quarter waves with an open mouth, 0.85 radii longer than it is', () => {
    // The radius is 0.056 m, so the duct acts as if it were 2.048 m long. The odd multiples 1 to 9
    // of some 42 Hz lie below 400 Hz, the eleventh at about 460 does not: five peaks.
    const quarter = SOUND_SPEED / 4 / (2 + 0.85 * Math.sqrt(0.01 / Math.PI))
    const found = resonances(path(size), 400)
    expect(found).toHaveLength(5)
    found.forEach((f, i) => {
      expect(Math.abs(f / (quarter * (2 * i + 1)) - 1)).toBeLessThan(0.01)
    })
  })

  test('resonates at half waves with a closed end', () => {
    const found = resonances(path(size, 'closed'), 400)
    expect(found).toHaveLength(4)
    found.forEach((f, i) => {
      // Half a wave in 2 m is c / (2 · 2), about 86 Hz. Four multiples fit below 400 Hz.
      expect(Math.abs(f / ((SOUND_SPEED / 4) * (i + 1)) - 1)).toBeLessThan(0.01)
    })
  })
})

test.each([
  [0.01, 0.01],
  [0.005, 0.03],
  [0.04, 0.01],
])('a taper from %d to %d m² follows the wave equation', (areaStart, areaEnd) => {
  const length = 1
  const omega = 2 * Math.PI * 50
  // p' = −jωρ/S U and U' = −jωS/ρc² p, integrated from a mouth without pressure; p = j times a real number.
  const steps = 20_000
  // The flow of 1 is arbitrary: the equations are linear, and only the ratio of pressure to flow
  // is compared.
  let [pressure, flow] = [0, 1]
  // Goes from the mouth back to the near end. The half puts each area at the middle of its slice,
  // and going backwards turns the signs: the pressure grows while the flow shrinks.
  for (let i = steps - 0.5; i > 0; i--) {
    const area = areaStart + ((areaEnd - areaStart) * i) / steps
    const middle = pressure + ((omega * DENSITY) / area) * flow * (length / steps / 2)
    flow -= ((omega * area) / STIFFNESS) * middle * (length / steps)
    pressure += ((omega * DENSITY) / area) * flow * (length / steps)
  }
  const wave = new Wave()
  wave.begin(0, 0, 1)
  new Duct({ length, areaStart, areaEnd }, NO_FILL).pass(wave, omega)
  wave.refer()
  // The friction of the walls adds a little mass.
  expect(Math.abs(wave.pressureIm / (pressure / flow) - 1)).toBeLessThan(0.015)
})

test('two equal ports on twice the air are half the load of one on its own', () => {
  const load = (count: number) => {
    const wave = new Wave()
    // Each tube keeps its 0.004 m². Without `count`, the pair would pass for one wider tube with
    // less wall friction, and the load would not be exactly half.
    const port = { area: 0.004 * count, count }
    new Path(ventedSections(0.06 * count, NO_FILL, port, 0.15)).walk(wave, 2 * Math.PI * 60)
    return [wave.pressureRe, wave.pressureIm]
  }
  const [one, two] = [1, 2].map(load)
  expect(two.map((pressure, i) => pressure / one[i])).toEqual([
    expect.closeTo(0.5, 6),
    expect.closeTo(0.5, 6),
  ])
})

describe('a chain', () => {
  const curve = (segments: ReturnType<typeof chamber>[]) =>
    simulate(exampleDesign({ box: { type: 'network', internal: { segments } } })).spl
  const furthest = (a: number[], b: number[]) => Math.max(...a.map((level, i) => Math.abs(level - b[i])))

  test('stays the same when a duct is split in two', () => {
    const whole = curve([chamber(10), duct(800, 60, 200, 'light')])
    // 130 is the area halfway from 60 to 200, so both halves lie on the same straight taper. Their
    // cones differ, though: eight of 100 mm for the whole, five of 80 and three of 133 for the
    // halves, hence a tolerance.
    const split = curve([chamber(10), duct(400, 60, 130, 'light'), duct(400, 130, 200, 'light')])
    expect(furthest(whole, split)).toBeLessThan(0.1)
  })

  test('may have the most segments that a record holds, and far above its cut-off no more than the first ones count', () => {
    const row = (pairs: number) =>
      curve(Array.from({ length: pairs }, () => [chamber(1), duct(100, 20)]).flat())
    // Compares just the last 20 points of the curves, for 200 segments against 60.
    const [long, short] = [row(100), row(30)].map(spl => spl.slice(-20))
    expect(furthest(long, short)).toBeLessThan(0.01)
  })

  test('of one chamber is a closed box', () => {
    // Exactly zero, not nearly: both descriptions have to end in the same arithmetic.
    expect(furthest(curve([chamber(60)]), simulate(exampleDesign({ box: { type: 'sealed' } })).spl)).toBe(0)
  })

  test('of a chamber and a short duct is a vented box', () => {
    const { spl, metrics } = simulate(exampleDesign())
    const { length = 0, diameter = 0 } = metrics.portRecommendation ?? {}
    const port = duct(length * 10, Math.PI * (diameter / 2) ** 2)
    expect(furthest(curve([chamber(60), port]), spl)).toBeLessThan(0.1)
  })
})

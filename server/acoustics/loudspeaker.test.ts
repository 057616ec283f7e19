/*
 * Compares simulated loudspeakers with formulas that are worked out here on their own. Closed,
 * vented and plain bandpass boxes go through simulate as whole designs, and worstError holds their
 * level against a lumped circuit. The published alignments and the unusual surroundings skip the
 * cabinet: respond puts bare sections into paths, so no leaks are added. The last group has no
 * reference curve and tests physical rules instead. The driver figures at the top must match those
 * of exampleDesign, since the formulas use the former and the simulation the latter.
 */
import { describe, expect, test } from 'vitest'
import { NO_FILL } from './air-path/fill'
import { Path, type Section } from './air-path/path'
import { consistentDriver, type Driver } from './driver'
import { exampleDesign } from './example-design'
import { Loudspeaker, type Response } from './loudspeaker'
import { levels, reaches } from './results/curves'
import { simulate } from './simulate'

const FS = 40
const VAS = 90
const QES = 0.42
const QMS = 5.2
/**
 * 0.42 · 5.2 / 5.62 ≈ 0.389, not the 0.38 that the example design states, because consistentDriver
 * takes motor and friction from Qes and Qms.
 */
const QTS = (QES * QMS) / (QES + QMS)
const LEVEL = 97.5

/** Largest difference in dB between the simulated curve and a transfer function, up to 200 Hz. */
function worstError(design: Parameters<typeof exampleDesign>[0], gain: (f: number) => number): number {
  // The formulas know no coil, hence Le: 0. This driver replaces one given in the design as a
  // whole.
  const { frequencies, spl } = simulate(exampleDesign({ ...design, driver: { Le: 0 } }))
  const errors = frequencies.map((f, i) =>
    f > 200 ? 0 : Math.abs(spl[i] - LEVEL - 20 * Math.log10(gain(f))),
  )
  return Math.max(...errors)
}

/**
 * Small's circuit written as admittances, in units of the driver's resonance: the flows in a vented chamber with a loss
 * Q of 7 that a cone drives. `stiffness` is that of the cone's springs, its suspension being 1.
 */
function coneInto(volume: number, tuningFreq: number, f: number, stiffness = 1) {
  const [s, alpha, h, QL] = [f / FS, VAS / volume, tuningFreq / FS, 7]
  // For 60 L tuned to 42 Hz, alpha is 1.5 and h is 1.05. At 42 Hz air and port are both 0.7 and
  // cancel, which leaves only the leak of 0.1.
  const [air, port, leak] = [s / alpha, h ** 2 / (alpha * s), h / (alpha * QL)]
  const square = leak ** 2 + (air - port) ** 2
  // The chamber's impedance is 1 / (leak + j(air − port)); its real part adds to the driver's
  // losses, its imaginary part to mass and springs.
  const load = Math.hypot(1 / QTS + leak / square, s - stiffness / s - (air - port) / square)
  const pressure = 1 / (load * Math.sqrt(square))
  // The flows through port and leak are a quarter turn apart, so they add as the sides of a right
  // angle.
  return { intoAir: air * pressure, outward: Math.hypot(port, leak) * pressure }
}

describe('against the textbook', () => {
  test.each([20, 60, 200])('a closed box of %d L is a second-order high-pass', volume => {
    const raise = Math.sqrt(1 + VAS / volume)
    // The box stiffens the cone's springs, which raises resonance and Q by the same factor. With
    // 60 L that is √2.5 ≈ 1.58: 63 Hz and a Q of 0.61, so the gain at resonance is 0.61, or −4.2
    // dB.
    const gain = (f: number) => {
      const x = f / (FS * raise)
      return x ** 2 / Math.hypot(1 - x ** 2, x / (QTS * raise))
    }
    expect(worstError({ box: { type: 'sealed', volume } }, gain)).toBeLessThan(0.3)
  })

  test.each([
    [30, 60],
    [60, 42],
    [100, 38],
    [200, 30],
  ])(
    'a vented box of %d L tuned to %d Hz is a fourth-order high-pass with a loss Q of 7',
    (volume, tuningFreq) => {
      // What port and leak give, less what the cone takes, is the flow into the air of the box.
      const gain = (f: number) => (f / FS) * coneInto(volume, tuningFreq, f).intoAir
      const design = { box: { type: 'ported', volume, tuningFreq }, port: { diameter: 10 } } as const
      expect(worstError(design, gain)).toBeLessThan(0.3)
    },
  )

  test.each([
    [22, 38, 70],
    [40, 20, 80],
  ])(
    'a bandpass box has %d L closed behind the cone, and sounds through the port of %d L tuned to %d Hz before it',
    (volume, volumeBeyondDivider, tuningFreq) => {
      // The closed chamber acts as a second spring on the cone: 22 L make the stiffness 1 + 90 /
      // 22 ≈ 5.1. Only what leaves the front chamber is heard.
      const gain = (f: number) =>
        (f / FS) * coneInto(volumeBeyondDivider, tuningFreq, f, 1 + VAS / volume).outward
      const box = { type: 'bandpass', volume, volumeBeyondDivider, tuningFreq } as const
      // The circuit's port is a mass alone, not a pipe with friction.
      expect(worstError({ box, port: { diameter: 10 } }, gain)).toBeLessThan(0.5)
    },
  )

  // Qt, Vas/V, f3/fb and f3/fs of Thiele's loss-free alignments 1 to 9 (1961): QB3, B4, C4.
  test.each([
    [0.18, 10.48, 1.34, 2.68],
    [0.209, 7.48, 1.32, 2.28],
    [0.259, 4.46, 1.25, 1.77],
    [0.303, 2.95, 1.18, 1.45],
    [0.383, Math.SQRT2, 1, 1],
    [0.415, 1.055, 0.935, 0.867],
    [0.466, 0.729, 0.879, 0.729],
    [0.518, 0.559, 0.847, 0.641],
    [0.557, 0.485, 0.838, 0.6],
  ])('the published alignment with Qt %d is 3 dB down at its published cut-off', (Qt, alpha, f3fb, f3fs) => {
    // With 1/Qes = 1/Qt − 1/1000 and Qms = 1000 the total Q is exactly Qt, while friction is
    // almost nil as the loss-free tables assume.
    const driver = consistentDriver({
      ...exampleDesign().driver,
      Qes: Qt / (1 - Qt / 1000),
      Qms: 1000,
      Le: 0,
    })
    const volume = VAS / 1000 / alpha
    // (f3/fs) / (f3/fb) is fb/fs: the first row gives 40 · 2.68 / 1.34 = 80 Hz.
    const tuning = (FS * f3fs) / f3fb
    // Length of a Helmholtz resonator's neck, of which the air outside makes up 1.46 radii.
    const radius = 0.03
    const area = Math.PI * radius ** 2
    // Path adds the end corrections itself, 0.613 radii inside and 0.85 at the mouth, so they come
    // off here; otherwise they would count twice and tune the box too low. The row with Qt 0.383
    // leaves about 39 mm.
    const length = (343 ** 2 * area) / ((2 * Math.PI * tuning) ** 2 * volume) - 1.463 * radius
    const response = respond(driver, [
      { kind: 'chamber', volume, fill: NO_FILL },
      { kind: 'duct', length, areaStart: area, areaEnd: area, fill: NO_FILL },
    ])
    const f3 = reaches(response.frequencies, levels(response), LEVEL - 3)
    expect(Math.abs(f3 / FS / f3fs - 1)).toBeLessThan(0.03)
  })
})

/**
 * Neighbours are 0.4 % apart, well within the 3 % that the cut-off may be off.
 */
const GRID = Float64Array.from({ length: 2000 }, (_, i) => 10 * 2000 ** (i / 1999))

function respond(driver: Driver, rear: Section[], front: Section[] = []): Response {
  return new Loudspeaker(driver, new Path(rear), new Path(front)).respond(GRID)
}

describe('impedance', () => {
  /** Places of the resonance peaks, all of which are far above the coil's 5.7 Ω. */
  const peaks = (curve: number[]) =>
    curve.flatMap((z, i) => (z > 10 && z > curve[i - 1] && z > curve[i + 1] ? [i] : []))

  test('a closed box has one peak, at its resonance, and Re at the bottom', () => {
    const { frequencies, impedance, metrics } = simulate(exampleDesign({ box: { type: 'sealed' } }))
    // An end of the curve is compared with undefined, which is false, so it never counts as a
    // peak.
    const found = peaks(impedance)
    expect(found).toHaveLength(1)
    // The cabinet's own tuning is 0 for a closed box; the metric has to give the resonance of
    // driver and box together.
    expect(Math.abs(frequencies[found[0]] - metrics.tuningFreq)).toBeLessThan(1)
    expect(impedance[0]).toBeGreaterThan(5.7)
    expect(impedance[0]).toBeLessThan(6.2)
  })

  test('a vented box has two, with the dip at its tuning', () => {
    const { frequencies, impedance } = simulate(exampleDesign())
    const [low, high, ...others] = peaks(impedance)
    expect(others).toEqual([])
    const between = impedance.slice(low, high)
    // The port's resonance holds the cone almost still at the tuning, so little is added to the
    // coil's resistance there. The index counts from the first peak, hence low +.
    const dip = frequencies[low + between.indexOf(Math.min(...between))]
    expect(Math.abs(dip - 42)).toBeLessThan(1.5)
  })

  test('of a closed box is the magnitude that its resonance gives, also on the slopes of its peak', () => {
    const raise = Math.sqrt(1 + VAS / 60)
    const { frequencies, impedance } = simulate(
      exampleDesign({ driver: { Le: 0 }, box: { type: 'sealed' }, options: { damping: 'none' } }),
    )
    const errors = frequencies.map((f, i) => {
      // Z = Re (1 + jx/Qec / (1 − x² + jx/Qmc))
      const x = f / (FS * raise)
      const [electrical, mechanical] = [QES, QMS].map(Q => x / (Q * raise))
      // At x = 1 this is 1 + QMS / QES ≈ 13.4, a peak of about 76 Ω.
      const expected = Math.hypot(1 - x ** 2, electrical + mechanical) / Math.hypot(1 - x ** 2, mechanical)
      return Math.abs(impedance[i] / 5.7 / expected - 1)
    })
    // Leaks take 4 % off the top of the peak.
    expect(Math.max(...errors)).toBeLessThan(0.05)
  })
})

describe('whatever surrounds the cone', () => {
  // These helpers take SI units, unlike those of example-design, because their sections go
  // straight into a Path.
  const duct = (length: number, areaStart: number, areaEnd: number, resistance = 0): Section => ({
    kind: 'duct',
    length,
    areaStart,
    areaEnd,
    fill: { resistance, share: resistance > 0 ? 0.5 : 0 },
  })
  const chamber = (volume: number): Section => ({ kind: 'chamber', volume, fill: NO_FILL })
  const driver = consistentDriver(exampleDesign().driver)
  const surroundings: [string, Section[], Section[]][] = [
    ['a closed box', [chamber(0.06)], []],
    ['a filled line', [duct(2.4, 0.05, 0.02, 400)], []],
    [
      'chambers and narrow ducts',
      [chamber(0.01), duct(0.3, 0.002, 0.002), chamber(0.03), duct(1, 0.01, 0.02)],
      [],
    ],
    ['a horn', [chamber(0.04)], [chamber(0.003), duct(1.5, 0.025, 0.25)]],
  ]

  test.each(surroundings)('%s gives no energy', (_name, rear, front) => {
    const { impedanceRe } = respond(driver, rear, front)
    // A real part below Re would mean that the surroundings feed power into the driver.
    expect(Math.min(...impedanceRe)).toBeGreaterThanOrEqual(driver.resistance)
  })

  test.each(surroundings)('%s delays by the slope of its phase', (_name, rear, front) => {
    // Even steps of 0.25 Hz up to about 1020 Hz; the phase must turn by less than half a turn per
    // step, or the unwrapping below picks the wrong one.
    const fine = Float64Array.from({ length: 4000 }, (_, i) => 20 + i / 4)
    const path = (sections: Section[]) => new Path(sections)
    const { pressureRe, pressureIm, groupDelay } = new Loudspeaker(driver, path(rear), path(front)).respond(
      fine,
    )
    const phase = Array.from(pressureRe, (re, i) => Math.atan2(pressureIm[i], re))
    // Added up over the range, the delay is the whole phase that was turned through.
    let turned = 0
    let delayed = 0
    for (let i = 1; i < fine.length; i++) {
      const step = phase[i] - phase[i - 1]
      // atan2 jumps by 2π at its border; taking off the nearest whole turn leaves the true small
      // step.
      turned -= step - 2 * Math.PI * Math.round(step / (2 * Math.PI))
      // Trapezoid over ω: 2π · 0.25 Hz times the mean of two delays, which is π / 4 times their
      // sum.
      delayed += (Math.PI * (groupDelay[i] + groupDelay[i - 1])) / 4
    }
    // One decimal allows a difference of 0.05 rad over the whole range.
    expect(delayed).toBeCloseTo(turned, 1)
  })
})

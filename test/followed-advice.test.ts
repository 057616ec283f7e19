/*
 * Takes the advice that the program gives in words and checks that it holds. A test simulates a
 * design, reads the advised figures out of the hint or note, puts them back into the design and
 * simulates that. Advice comes from three places: the hints for groups, the note on the port and
 * the box solver of Reverse. Since figures are picked from the text by pattern, a change of
 * wording there can fail these tests too.
 */
import { describe, expect, test } from 'vitest'
import { PRESETS } from '../app/design/driver-presets'
import { groupHints } from '../app/design/results/dsp-hints'
import { solveBox } from '../app/design/reverse/solved-box'
import { driverParams } from '../app/design/simulation-request'
import { exampleGroup } from '../app/multiway/groups/example-group'
import { groupToApiPayload } from '../app/multiway/groups/payload'
import type { DriverGroup } from '../contract/driver-group'
import { MultiwayRequest } from '../contract/multiway-request'
import { exampleDesign } from '../server/acoustics/example-design'
import { HORN } from '../server/acoustics/multiway/example-groups'
import { simulateMultiway } from '../server/acoustics/multiway/simulate-multiway'
import { simulate } from '../server/acoustics/simulate'
import { checked } from '../server/refusal'

// Each recommendation is followed as a user would, and the design simulated again.

const simulated = (group: DriverGroup) =>
  simulateMultiway(checked(MultiwayRequest, { groups: [groupToApiPayload(group)] })).bands[0]

const DESIGNS: [name: string, preset: string, fields: Partial<DriverGroup>][] = [
  ['a hi-fi woofer', 'sb_sb17cac', { volume: 15, tuningFreq: 42, portDiamCm: 5 }],
  ['a closed hi-fi woofer', 'ss_18w8545', { volume: 14, boxType: 'sealed' }],
  ['a PA top', 'bc_12ps76', { volume: 45, tuningFreq: 58, portDiamCm: 12 }],
  ['a subwoofer', 'bc_18sw115', { volume: 180, tuningFreq: 35, portDiamCm: 20 }],
  ['two drivers in parallel', 'bc_15sw115', { quantity: 2, volume: 250, tuningFreq: 38, portDiamCm: 25 }],
  ['a horn', 'bc_de250_est', { volume: 1, boxType: 'sealed', crossoverLow: 1200, horn: HORN }],
  ['a compression driver without one', 'bc_de250_est', { volume: 60, crossoverLow: 500 }],
  [
    'a compression driver with a gentle filter',
    'bc_de250_est',
    { volume: 1, boxType: 'sealed', crossoverLow: 2400, crossoverOrder: 2 },
  ],
  ['a dome', 'sb_tw29r', { volume: 1, boxType: 'sealed' }],
]

/**
 * `driverParams` asks for each field by its id and gets text, so the preset's numbers are turned
 * into strings.
 */
const driverOf = (preset: string) => {
  const figures: Record<string, number> = PRESETS[preset]
  return driverParams(id => String(figures[id]))
}

/**
 * With /HPF / as label, "HPF 80Hz" gives 80. Without a match the result is NaN, which fails the
 * comparisons it is used in.
 */
const numberAfter = (text: string, label: RegExp) =>
  Number(new RegExp(`${label.source}([\\d.]+)`).exec(text)?.[1])

describe.each(DESIGNS)('%s', (_, preset, fields) => {
  const group = exampleGroup({ driver: { ...PRESETS[preset] }, ...fields })
  const { driver, quantity } = group
  const [{ hint }] = groupHints([group], [simulated(group)])
  const highPass = numberAfter(hint, /HPF /)
  // The second simulation, now with the advised high-pass. `stroke` takes its excursion as that of
  // one watt into the whole group and scales it with the root of the power: 50 W into each of two
  // drivers makes 100 W, so ten times the curve's peak.
  const { excursion, warning } = simulated({ ...group, crossoverLow: highPass })
  /** Of its Xmax, with this power into each driver */
  const stroke = (watts: number) => (Math.max(...excursion) * Math.sqrt(watts * quantity)) / driver.Xmax

  test('keeps its stroke and its rated power behind its limiter', () => {
    // Turns the limiter's level back into watts for each driver. Several drivers together gain the
    // square of their number: with 95 dB at one watt, a limit of 120 dB means 316 W for one driver
    // but 79 W for each of two.
    const watts = 10 ** ((numberAfter(hint, /≤/) - driver.SPL1W) / 10) / quantity ** 2
    expect(watts).toBeLessThanOrEqual(driver.Pe)
    expect(stroke(watts)).toBeLessThanOrEqual(1)
  })

  // Only for drivers that resonate above 300 Hz. Up to twice Xmax counts as survival here, while
  // the limiter's test above allows no more than Xmax itself.
  test.runIf(driver.Fs > 300)('survives its rated power behind its high-pass', () => {
    // The curve's values are rounded, and the advice goes to the very limit.
    expect(stroke(driver.Pe)).toBeLessThan(2.001)
    // There may be no warning at all, which is as good as one that doesn't say "destroys".
    expect(warning ?? '').not.toContain('destroys')
  })
})

test.each([
  ['a woofer is told its F3', 'bc_8ndl51', null, (f3: number) => f3],
  ['a midrange its own corner', 'bc_8ndl51', 400, () => 400],
  // Its stroke alone would allow a lower one.
  ['a tweeter an octave above F3', 'sb_tw29r', null, (f3: number) => 2 * f3],
  ['a tweeter behind a safe corner that corner', 'sb_tw29r', 3000, () => 3000],
])('as its high-pass %s', (_, preset, crossoverLow, highPass) => {
  const group = exampleGroup({ driver: { ...PRESETS[preset] }, volume: 1, boxType: 'sealed', crossoverLow })
  const band = simulated(group)
  const [{ hint }] = groupHints([group], [band])
  // F3 is that of the unfiltered band, so the row's own crossover doesn't shift it. A tweeter with
  // an F3 of 900 Hz should be told 1800 Hz, give or take 1 Hz.
  expect(Math.abs(numberAfter(hint, /HPF /) - highPass(band.unfilteredMetrics.f3))).toBeLessThanOrEqual(1)
})

test('a woofer and two tweeters that meet at 500 Hz are told corners that meet, and limiters behind them', () => {
  const groups = [
    exampleGroup({ driver: { ...PRESETS.bc_12ps76 }, crossoverHigh: 500 }),
    ...['bc_de250_est', 'sb_tw29r'].map(preset =>
      exampleGroup({ driver: { ...PRESETS[preset] }, crossoverLow: 500 }),
    ),
  ]
  // The hints depend on each other, so all groups go in at once. The third argument is a mark that
  // should turn up behind the woofer's corner.
  const [woofer, ...tweeters] = groupHints(groups, groups.map(simulated), ' ⏳').map(({ hint }) => hint)
  const highPasses = tweeters.map(hint => numberAfter(hint, /HPF /))
  // The woofer has to reach up to the lower of the two tweeters: with high-passes at 1200 and 1800
  // Hz its low-pass is 1200 Hz.
  expect(woofer).toContain(`, LPF ${Math.min(...highPasses)}Hz ⏳.`)
  // Each limiter must fit the corner just advised, not the 500 Hz that was set. It is rounded
  // down, 117.8 to 117, so that it never promises more than is safe. The index is shifted by one
  // because the woofer comes first.
  expect(tweeters.map(hint => numberAfter(hint, /≤/))).toEqual(
    highPasses.map((crossoverLow, i) =>
      Math.floor(simulated({ ...groups[i + 1], crossoverLow }).highestSafeSPL),
    ),
  )
})

test.each([
  ['bc_de250_est', 60],
  ['sb_tw29r', 1],
  ['bc_18sw115', 180],
])('%s alone in a box is told the same as a group', (preset, volume) => {
  // The same driver and box go through both simulations, the one for a single box and the one for
  // groups, which must agree on corner, level and warning.
  const { metrics, driverWarning } = simulate(
    exampleDesign({
      driver: driverOf(preset),
      box: { type: 'sealed', volume },
    }),
  )
  const band = simulated(exampleGroup({ driver: { ...PRESETS[preset] }, volume, boxType: 'sealed' }))
  expect(band).toMatchObject({ highPass: metrics.highPass, highestSafeSPL: metrics.maxSPL })
  expect(band.warning ?? '').toBe(driverWarning)
  expect(driverWarning.includes('destroys')).toBe(PRESETS[preset].Fs > 300)
})

test.each([
  ['bc_de250_est', 1600, true],
  ['sb_tw29r', 600, false],
])('%s from %d Hz is asked for its horn: %s', (preset, crossoverLow, isAsked) => {
  const group = exampleGroup({ driver: { ...PRESETS[preset] }, volume: 1, boxType: 'sealed', crossoverLow })
  const { warning } = simulated({ ...group, crossoverOrder: 2 })
  expect(warning).toContain('destroys')
  // Both drivers are destroyed at these corners, but only the compression driver is asked for a
  // horn. Where it is asked, ticking it must remove the warning.
  expect(warning?.includes('tick "Horn/Waveguide"')).toBe(isAsked)
  if (isAsked)
    expect(simulated({ ...group, crossoverOrder: 2, horn: HORN }).warning ?? '').not.toContain('destroys')
})

describe("the port's note", () => {
  /** The two sizes, cm, of the port that it names */
  const PROPOSED = /of ⌀ ([\d.]+) cm would .*be ([\d.]+) cm long/

  test.each([
    [1, 'jbl_2206h', 54, 500, true],
    [1, 'eminence_kappa15', 105, 540, true],
    [2, 'eminence_kappa15', 105, 540, true],
    [1, 'bc_12ps76', 45, 450, false],
    [1, 'bc_18sw115', 180, 640, false],
  ])(
    'on %d for %s in %d L names the size that is just quiet, and whether a cube of %d mm has room for it: %s',
    (count, preset, volume, side, fits) => {
      // The box is tuned to the driver's own resonance, and only the port's diameter changes
      // between the two simulations.
      const driver = driverOf(preset)
      const ported = (diameter: number) =>
        simulate(
          exampleDesign({
            driver,
            box: { volume, tuningFreq: driver.Fs },
            port: { diameter, count },
            options: { W: side, H: side, D: side },
          }),
        ).metrics.portRecommendation
      // A port of 10 cm is the start; its note proposes the diameter and length that are tried
      // next.
      const note = ported(10)?.note ?? ''
      const [diameter, length] = (PROPOSED.exec(note) ?? []).slice(1).map(Number)
      const followed = ported(diameter)
      // Just quiet means from above 15 up to 17: a faster port is too loud, a slower one larger
      // than needed.
      expect(followed?.velocity).toBeLessThanOrEqual(17)
      expect(followed?.velocity).toBeGreaterThan(15)
      expect(followed?.length).toBe(length)
      // The walls take 36 mm of the outer size: a cube of 500 mm leaves 464 mm, so a port up to
      // 46.4 cm long fits.
      expect(length <= (side - 36) / 10).toBe(fits)
      expect(note.includes('None that stays')).toBe(!fits)
      expect(followed?.note.includes('deep inside')).toBe(!fits)
    },
  )
})

test.each([
  [464, 800],
  [300, 800],
  [464, 600],
])('a slot %d mm wide grows up to the walls 464 mm apart, then in height: %#', (widthMm, D) => {
  const ported = (widthMm: number, heightMm: number) =>
    simulate(
      exampleDesign({
        driver: driverOf('bc_15sw115'),
        box: { volume: 120, tuningFreq: 38 },
        port: { shape: 'slot', widthMm, heightMm },
        options: { W: 500, H: 600, D },
      }),
    ).metrics.portRecommendation
  // All rows start from a slot 60 mm high. The one 300 mm wide has to grow to the full 464 mm; the
  // others are there already and can only gain height.
  const note = ported(widthMm, 60)?.note ?? ''
  const [width, height, length] = (/of ([\d.]+) × ([\d.]+) mm would .*be ([\d.]+) cm long/.exec(note) ?? [])
    .slice(1)
    .map(Number)
  expect(width).toBe(464)
  // The proposal is simulated in turn: its length must be the one that the note named, and its
  // speed within 0.5 of 16.5.
  expect(ported(width, height)).toMatchObject({ length, velocity: expect.closeTo(16.5, 0) })
  // The note gives centimetres, the box millimetres. A depth of 600 mm leaves 564 mm, so a length
  // above 56.4 cm must be told as one that doesn't fit.
  expect(note.includes('None that stays')).toBe(10 * length > D - 36)
})

test.each([
  ['sb_sb17cac', 45, 42],
  ['faital_5fe120', 80, 75],
  ['bc_12ps76', 70, 64],
  ['bc_15ndl76', 40, 38],
  ['bc_18sw115', 40, 38],
  ['lavoce_san184_03', 25, 22],
  ['eminence_kappa10a', 80, 75],
])("Reverse gives %s for %d Hz a port that carries the box's maximum level", (preset, f3, fb) => {
  const { result } = solveBox({ boxType: 'ported', f3, fb, level: 0 }, PRESETS[preset])
  const [volume, tuningFreq, diameter] = [result.Vb, result.Fb, result.portDiam].map(Number)
  const { maxSPL, maxSPL_1W, portRecommendation } = simulate(
    exampleDesign({ driver: driverOf(preset), box: { volume, tuningFreq }, port: { diameter } }),
  ).metrics
  // The recommended velocity is taken as that at rated power, and air speed grows with the root of
  // the power: 20 at 400 W is 1 at one watt. Without a recommendation it is 0, which fails the
  // last check.
  const speedAtOneWatt = (portRecommendation?.velocity ?? 0) / Math.sqrt(PRESETS[preset].Pe)
  // From one watt up to the box's maximum level. Speed follows the level by 20 dB for a factor of
  // ten, so 26 dB more means about twenty times the speed.
  const speed = speedAtOneWatt * 10 ** ((maxSPL - maxSPL_1W) / 20)
  expect(speed).toBeLessThanOrEqual(30)
  // The lower bound keeps Reverse from passing with a port far larger than the level needs.
  expect(speed).toBeGreaterThan(10)
})

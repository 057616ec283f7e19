/*
 * Runs whole requests through the multiway simulation and holds the results against closed
 * formulas, the single-driver simulation or a second request that must come out alike. Most sums
 * are measured against one default closed box, simulated once when the module loads, so that the
 * driver's own response drops out and the effect of delay, place, polarity and filters is left.
 * The later groups of tests cover the passband, the maximum level with its limiting factors, the
 * texts of the warnings, and the panels of the sub-boxes in a shared shell.
 */
import { describe, expect, test } from 'vitest'
import { chamber, duct, exampleDesign } from '../example-design'
import { FREQUENCIES } from '../results/curves'
import { panelResonances } from '../results/panel-resonance'
import { simulate } from '../simulate'
import { COMPRESSION_DRIVER, exampleSystem, type GroupChanges, HORN } from './example-groups'
import { simulateMultiway } from './simulate-multiway'

/**
 * No options are passed, so these systems have no shell and no panel resonances. Groups get the
 * labels A, B, C in the order of the arguments, and the warning tests below rely on that.
 */
const system = (...groups: GroupChanges[]) => simulateMultiway(exampleSystem(groups))
const bandOf = (group: GroupChanges) => system(group).bands[0]
/**
 * The first place at or above the frequency, not the closest one. Tests that need an exact corner
 * read it back from `FREQUENCIES` at this place.
 */
const near = (frequency: number) => FREQUENCIES.findIndex(f => f >= frequency)
const alone = system({})
const PORTED = { type: 'ported', tuningFreq: 42 }
const TWEETER = { driver: COMPRESSION_DRIVER, box: { volume: 1 }, horn: HORN }
/** ms that sound takes for a metre */
const METRE = 1000 / 343

/** Holds a curve against one group alone times a factor of the frequency, wherever that isn't in a deep null. */
function expectFactor(curve: number[], factor: (frequency: number) => number): void {
  const errors = curve.map((level, i) => {
    // A level knows only the magnitude, so a factor may be negative, as a cosine or sine past its
    // null is. Below 1e-4, which is −80 dB, the logarithm runs off towards minus infinity and the
    // place is left out.
    const expected = Math.abs(factor(FREQUENCIES[i]))
    return expected < 1e-4 ? 0 : Math.abs(level - alone.combinedSPL[i] - 20 * Math.log10(expected))
  })
  expect(Math.max(...errors)).toBeLessThan(0.011)
}

/** Two equal sounds, one of them `ms` later. */
const comb = (ms: number) => (f: number) => 2 * Math.cos((Math.PI * f * ms) / 1000)

describe('one group', () => {
  const { options } = exampleDesign()

  test.each([
    ['closed', { type: 'sealed' as const }, {}],
    ['vented', { type: 'ported' as const }, {}],
    ['with a built port', { type: 'ported' as const }, { lengthMm: 200 }],
    ['with a chain', { internal: { segments: [chamber(10), duct(600, 80)] } }, {}],
  ])('%s has the curves and figures of the single driver', (_, changes, portChanges) => {
    const { box, port } = exampleDesign({ box: changes, port: portChanges })
    // The completed box and port go to both simulations, so a difference can come only from the
    // way through groups. The shell options go along as well, since without them the band would
    // bring no panel resonances to compare.
    const { spl, phase, impedance, groupDelay, excursion, panelResonances, metrics } = simulate(
      exampleDesign({ box, port }),
    )
    const { f3, f10, maxSPL, portRecommendation, fbPortLengthOverride } = metrics
    const result = simulateMultiway(exampleSystem([{ box, port }], options))
    expect(result).toMatchObject({ combinedSPL: spl, combinedSPL_left: spl, metrics: { f3, f10 } })
    expect(result.bands[0]).toMatchObject({ spl, phase, impedance, groupDelay, excursion, panelResonances })
    const { unfilteredMetrics } = result.bands[0]
    expect(unfilteredMetrics).toEqual({ f3, maxSPL, portRecommendation, fbPortLengthOverride })
  })

  // These settings must change nothing in the whole result: a network without segments, a missing
  // or zero quantity that counts as one driver, a height, and port offsets on a box that has no
  // port.
  test.each<GroupChanges>([
    { box: { type: 'network', internal: { segments: [] } } },
    { box: { type: 'bandpass' } },
    { quantity: null },
    { quantity: 0 },
    { verticalOffset: 300, portAcousticOffset: 200, portLateralOffset: 100 },
  ])('%j is the plain closed box', changes => expect(system(changes)).toEqual(alone))

  test('twice the drivers in twice the volume give 3 dB more at 1 W and 6 dB more at their limit', () => {
    const [parallel, series] = (['parallel', 'series'] as const).map(wiring =>
      system({ quantity: 2, wiring, box: { volume: 120 } }),
    )
    expect(series.combinedSPL).toEqual(parallel.combinedSPL)
    // One watt shared by two drivers gives each half the power, −3.01 dB, and their sum in phase
    // adds 6.02 dB, so 3.01 dB remain. At the limit each driver has its own rated power and
    // stroke, and the full 6.02 dB count. Impedance is half in parallel and double in series,
    // hence the ratio of 4.
    for (const i of [20, 60, 1000].map(near)) {
      expect(parallel.combinedSPL[i] - alone.combinedSPL[i]).toBeCloseTo(3.01, 1)
      const [one, two] = [alone, parallel].map(({ metrics }) => metrics.combinedMaxSPL_curve[i].spl)
      expect(two - one).toBeCloseTo(6.02, 1)
      expect(parallel.bands[0].impedance[i] / alone.bands[0].impedance[i]).toBeCloseTo(0.5, 1)
      expect(series.bands[0].impedance[i] / parallel.bands[0].impedance[i]).toBeCloseTo(4, 1)
    }
  })

  test('excursion follows gain and filters; impedance and the unfiltered figures follow neither', () => {
    const [plain, i] = [alone.bands[0], near(50)]
    const band = bandOf({ gainDb: 20, crossoverLow: FREQUENCIES[i] })
    // 20 dB of gain is ten times the voltage, and the high-pass halves it at its own corner, which
    // leaves 5.
    expect(band.excursion[i] / plain.excursion[i]).toBeCloseTo(5, 2)
    expect(band).toMatchObject({ impedance: plain.impedance, unfilteredMetrics: plain.unfilteredMetrics })
  })

  test.each([2, 4])('group delay is the slope of the phase, behind filters of order %d', crossoverOrder => {
    const units = [0, 300].map(acousticOffset => ({ acousticOffset }))
    const changes = { crossoverLow: 50, crossoverHigh: 200, delayMs: 2, acousticOffset: 400 }
    const { phase, groupDelay } = bandOf({ ...changes, crossoverOrder, quantity: 2, array: { units } })
    for (const i of [40, 100, 250].map(near)) {
      // The phase wraps at a full turn, so a fall from −175° to 175° gives −350, and adding 360
      // before the remainder makes it the true 10°. This holds while the phase turns by less than
      // 360° between the two neighbours. Dividing by 360 and by the step in Hz gives seconds, then
      // ms.
      const turned = (phase[i - 1] - phase[i + 1] + 360) % 360
      const slope = (turned / 360 / (FREQUENCIES[i + 1] - FREQUENCIES[i - 1])) * 1000
      expect(groupDelay[i] / slope).toBeCloseTo(1, 1)
    }
  })
})

describe('equal groups leave the closed form', () => {
  // The corner has to be one of the simulated frequencies, because the null of the cancelling pair
  // is looked up at exactly this place and its number is expected in the warning.
  const corner = FREQUENCIES[near(500)]

  test.each([
    [4, 'normal', 'inverted'],
    [2, 'inverted', 'normal'],
  ] as const)(
    'order %d sums flat with the upper side %s and cancels with it %s',
    (crossoverOrder, right, wrong) => {
      const [flat, notched] = [right, wrong].map(polarity =>
        system({ crossoverHigh: corner, crossoverOrder }, { crossoverLow: corner, crossoverOrder, polarity }),
      )
      // The two sides are 1 / (1 + xⁿ) and xⁿ / (1 + xⁿ) with x = f / corner, which add up to 1 at
      // each frequency once their polarity fits. At the corner both are one half, −6.02 dB.
      expectFactor(flat.combinedSPL, () => 1)
      expectFactor(flat.bands[0].spl, f => 1 / (1 + (f / corner) ** crossoverOrder))
      expect(notched.combinedSPL[near(500)]).toBeLessThan(-100)
      expect(flat.alignmentWarnings).toEqual([])
      expect(notched.alignmentWarnings).toEqual([
        expect.stringMatching(`"A" and "B" are 180°.* ${corner} Hz`),
      ])
    },
  )

  test('a delay is a comb, and makes up for a depth', () => {
    expectFactor(system({}, { delayMs: 1 }).combinedSPL, comb(1))
    // B stands a metre further back and A waits for as long as sound takes for that metre, so both
    // reach the front together. Behind the boxes A is late by its delay and by the metre, twice
    // `METRE`; at the side only the delay remains.
    const endFire = system({ delayMs: METRE }, { acousticOffset: 1000 })
    expectFactor(endFire.combinedSPL, () => 2)
    expectFactor(endFire.combinedSPL_rear, comb(2 * METRE))
    expectFactor(endFire.combinedSPL_left, comb(METRE))
  })

  test('without a delay front and rear are alike', () => {
    // Seen from the rear the path difference has the opposite sign, which mirrors the phase of the
    // sum and leaves its level as it was. Only a delay, which has the same sign on both sides, can
    // tell front from rear.
    const { combinedSPL, combinedSPL_rear } = system({}, { acousticOffset: 600, polarity: 'inverted' })
    expect(combinedSPL_rear).toEqual(combinedSPL)
  })

  test('a rear box, reversed and delayed, is a cardioid', () => {
    const pair = system({}, { acousticOffset: 1000, delayMs: METRE, polarity: 'inverted' })
    // In front B is late by its metre and its delay, and |1 − e^(−2jωτ)| is 2 · |sin ωτ|. At the
    // side only the delay counts, which halves the angle. At the rear A is late by the metre and B
    // by the same time, so the reversed pair cancels and the rejection ends at its cap of 40 dB.
    expectFactor(pair.combinedSPL, f => 2 * Math.sin((2 * Math.PI * f) / 343))
    expectFactor(pair.combinedSPL_right, f => 2 * Math.sin((Math.PI * f) / 343))
    expect(Math.max(...pair.combinedSPL_rear)).toBeLessThan(-100)
    expect(pair.metrics.avgFrontToBackRejection_dB).toBe(40)
  })

  test('the right is the side of positive offsets', () => {
    const pair = system({}, { lateralOffset: 1000, delayMs: METRE })
    expectFactor(pair.combinedSPL_right, () => 2)
    expectFactor(pair.combinedSPL_left, comb(2 * METRE))
  })

  test.each<[GroupChanges['array'], number, number]>([
    [{ units: [{ acousticOffset: 1000 }, { lateralOffset: 500, verticalOffset: 70 }] }, METRE, METRE / 2],
    [{ layout: 'linear', axis: 'horizontal', spacingMm: 1000 }, 0, METRE],
    [{ layout: 'linear', axis: 'vertical', spacingMm: 1000 }, 0, 0],
  ])('units %j are summed where they stand', (array, aheadMs, asideMs) => {
    const [lumped, spread] = [null, array].map(array => system({ quantity: 2, array }))
    // Takes out what two drivers at one spot do to the level and puts the single box back, so that
    // `expectFactor` sees only the effect of the places. The comb is halved because the units
    // share the sound: the factor is the mean of their arrivals, 1 where they arrive together.
    const asOne = (curve: number[]) =>
      curve.map((level, i) => level - lumped.combinedSPL[i] + alone.combinedSPL[i])
    expectFactor(asOne(spread.combinedSPL), f => comb(aheadMs)(f) / 2)
    expectFactor(asOne(spread.combinedSPL_left), f => comb(asideMs)(f) / 2)
  })

  test('a muted group keeps its band and is in nothing else', () => {
    const low = { crossoverHigh: 500 }
    const result = system(low, { crossoverLow: 500, polarity: 'inverted', mute: true })
    const { bands, metrics, ...sums } = system(low)
    // The muted group may show in just one figure outside its own band, the count of groups. Its
    // own curve is still calculated as if it played.
    expect(result).toMatchObject({ ...sums, metrics: { ...metrics, groupCount: 2 } })
    expect(result.bands[1].spl[near(2000)]).toBeGreaterThan(80)
  })
})

describe('the passband', () => {
  test.each<[string, GroupChanges[]]>([
    ['a far louder horn', [{ ...TWEETER, crossoverLow: 1500, gainDb: 12 }, { crossoverHigh: 1500 }]],
    ['a second equal box', [{}, {}]],
    ['a gain', [{ gainDb: -20 }]],
    ['a box that cancels it', [{}, { polarity: 'inverted' }]],
  ])('%s leaves F3 where it is', (_, groups) => {
    // F3 counts from the level of the bands that play the bass, so it moves neither with a gain
    // nor with a louder horn above them. Where the two boxes cancel, the search falls back on the
    // lowest band alone.
    expect(Math.abs(system(...groups).metrics.f3 - alone.metrics.f3)).toBeLessThan(0.5)
  })

  test.each([
    ['the highest low-pass', 120, near(120.01)],
    ['the end where a group has none', null, FREQUENCIES.length],
  ])('a rejection is the mean from F3 to %s', (_, crossoverHigh, end) => {
    const second = { crossoverHigh, acousticOffset: 1000, lateralOffset: 300 }
    const pair = system({ crossoverHigh: 90, delayMs: METRE }, second)
    // Repeats the mean on the published curves, with the same cap of 40 dB and with `end`
    // excluded; 120.01 keeps a point at 120 Hz inside. The rejection is rounded to 0.1 dB, which
    // alone can account for 0.05 of the tolerance.
    const expectMean = (rejection: number, other: number[]) => {
      const differences = pair.combinedSPL
        .map((level, i) => Math.min(40, level - other[i]))
        .slice(near(pair.metrics.f3), end)
      const mean = differences.reduce((a, b) => a + b) / differences.length
      expect(Math.abs(rejection - mean)).toBeLessThan(0.06)
    }
    expectMean(pair.metrics.avgFrontToBackRejection_dB, pair.combinedSPL_rear)
    expectMean(pair.metrics.avgFrontToLeftRejection_dB, pair.combinedSPL_left)
    expectMean(pair.metrics.avgFrontToRightRejection_dB, pair.combinedSPL_right)
  })

  test.each<GroupChanges[]>([
    [{}, { polarity: 'inverted' }],
    [{ crossoverLow: 20_000, crossoverHigh: 1 }],
    [{ crossoverLow: 100_000, gainDb: -100 }],
    [{ crossoverHigh: 1, box: PORTED }],
    [{ quantity: 2, array: { units: [{}, { acousticOffset: 17_150 }] } }],
  ])('without one all numbers are finite: %j', (...groups) => {
    // JSON writes NaN and the infinities as null, so a search for null in the text finds them at
    // whatever depth they sit. A warning may be null and is taken out first.
    expect(JSON.stringify(system(...groups)).replaceAll('"warning":null', '')).not.toMatch(
      /null|NaN|Infinity/,
    )
  })
})

describe('the maximum level', () => {
  const curve = (group: GroupChanges) => system(group).metrics.combinedMaxSPL_curve.map(point => point.spl)

  test('at its excursion limit a closed box is a piston of that area and stroke', () => {
    const i = near(30)
    // Pressure of a piston in half space at 1 m: ρ · ω² · area · stroke / 2π, divided by √2 to
    // turn the peak into the effective value. At exactly 30 Hz that is 2.17 Pa, or 100.7 dB.
    const pressure =
      (1.204 * (2 * Math.PI * FREQUENCIES[i]) ** 2 * 0.053 * 0.0085) / (2 * Math.PI * Math.SQRT2)
    expect(curve({})[i]).toBeCloseTo(20 * Math.log10(pressure / 20e-6), 1)
  })

  test('a horn adds level without stroke, from where its mouth is as long around as the wave', () => {
    const group = { ...TWEETER, box: { volume: 1 } }
    const [horn, bare] = [curve(group), curve({ ...group, horn: null })]
    const { spl } = bandOf(group)
    expect(horn[near(5000)] - spl[near(5000)]).toBeCloseTo(10 * Math.log10(120), 1)
    // Typed 108.5 dB, of which the bare cone makes 94.5.
    expect(Math.abs(horn[near(1500)] - bare[near(1500)] - 14)).toBeLessThan(0.5)
    // The mouth is 0.9 m around, so the horn loads its driver from about 381 Hz. At 300 Hz it must
    // make no difference at all.
    expect(horn[near(300)]).toBe(bare[near(300)])
  })

  test("a port's resonance as an open pipe sets neither of the highest levels; the hump at a tuning does", () => {
    const eight = {
      Fs: 66,
      Qes: 0.41,
      Qms: 3.6,
      Vas: 14,
      Re: 5.3,
      Le: 0.5,
      Xmax: 0.007,
      Pe: 400,
      SPL_1W: 94,
      Sd: 0.022,
    }
    const box = { type: 'ported', volume: 15, tuningFreq: 60 }
    const { combinedSPL, metrics } = system({ driver: eight, box, port: { diameter: 8, count: 2 } })
    expect(Math.max(...combinedSPL)).toBeGreaterThan(100)
    expect(Math.abs(metrics.combinedPeakSPL_1W - 94.5)).toBeLessThan(0.7)
    // 400 W are 26 dB above 1 W, so the highest level belongs near 120.5 dB. The resonance, which
    // lifts the curve past 100 dB at 1 W, must show in neither figure.
    expect(Math.abs((metrics.combinedMaxSPL_dB ?? 0) - 94.5 - 10 * Math.log10(400))).toBeLessThan(0.7)

    const boomy = system({
      driver: eight,
      box: { type: 'ported', volume: 60, tuningFreq: 75 },
      crossoverHigh: 100,
    })
    // Here the peak is the maximum of the whole curve, so nothing was left out: a broad hump is a
    // level that the system does play at.
    expect(boomy.metrics.combinedPeakSPL_1W).toBeCloseTo(Math.max(...boomy.combinedSPL), 1)
  })

  test('of a group is what it reaches alone through its crossover, however loud its neighbours are', () => {
    const midrange = { crossoverLow: 500, crossoverHigh: 2000, gainDb: -6, driver: { Pe: 30 } }
    const { bands, metrics } = system({ crossoverHigh: 500 }, midrange, { ...TWEETER, crossoverLow: 2000 })
    // Hides the outer `alone`: within this test it is the highest level of the midrange by itself.
    const alone = system(midrange).metrics.combinedMaxSPL_dB ?? 0
    expect(Math.abs(bands[1].highestSafeSPL - alone)).toBeLessThan(0.5)
    expect(metrics.combinedMaxSPL_curve[near(500)].spl).toBeGreaterThan(alone + 1)
  })

  test('is rated power through the filters, whatever the gain', () => {
    const group = { crossoverLow: 200, crossoverHigh: 2000 }
    const { spl } = bandOf(group)
    // The drive that a limit allows is divided by the gain, which cancels the −9 dB. What remains
    // over the 1 W curve is 300 W, or 24.77 dB.
    const errors = curve({ ...group, gainDb: -9 }).map((level, i) => level - spl[i] - 10 * Math.log10(300))
    expect(Math.max(...errors.map(Math.abs))).toBeLessThan(0.011)
  })

  test('in balance no group is louder against those below it than designed', () => {
    const twoWay = (gainDb: number) =>
      system({ crossoverHigh: 1500 }, { ...TWEETER, crossoverLow: 1500, gainDb })
    // With −10 dB the tweeter could rise by 10 · log10(120) + 10 = 30.8 dB, but the woofer below
    // it rises by only 24.8 dB and holds it to that. The difference of 6 dB is what the check at
    // 8000 Hz looks for.
    const { combinedSPL, metrics } = twoWay(-10)
    const raised = metrics.balancedMaxSPL_curve.map(({ spl }, i) => spl - combinedSPL[i])
    // The woofer's 300 W, from where its stroke no longer holds it back.
    const errors = raised.slice(near(100)).map(rise => Math.abs(rise - 10 * Math.log10(300)))
    expect(Math.max(...errors)).toBeLessThan(0.011)
    expect(metrics.combinedMaxSPL_curve[near(8000)].spl).toBeGreaterThan(
      metrics.balancedMaxSPL_curve[near(8000)].spl + 5,
    )

    // Without the gain the tweeter's own 120 W allow 20.8 dB, less than the woofer's rise, so the
    // balance takes nothing from it.
    const untouched = twoWay(0).metrics
    expect(untouched.balancedMaxSPL_curve).toEqual(untouched.combinedMaxSPL_curve)
    expect(untouched.balancedMaxSPL_dB).toBe(untouched.combinedMaxSPL_dB)
  })

  test.each<[string, GroupChanges]>([
    ['thermal', { driver: { Pe: 10 } }],
    ['excursion', { driver: { Xmax: 0.001 } }],
    ['port', { box: PORTED }],
  ])('names the limit "%s" and the group at its weakest point', (factor, group) => {
    // The band to be named comes second in the request and lower in frequency, so neither the
    // first group nor the first label can pass by chance. 1000 W keep the upper band from being
    // the weak one.
    const upper = { crossoverLow: 400, crossoverHigh: 1000, driver: { Pe: 1000 } }
    const { metrics } = system(upper, { ...group, crossoverHigh: 400 })
    expect(metrics).toMatchObject({
      combinedMinSPL_limitingGroup: 'B',
      combinedMinSPL_limitingFactor: factor,
    })
    expect(metrics.combinedMinSPL_freqHz).toBeGreaterThanOrEqual(metrics.f3)
  })

  test('where the port is the limit, less power takes nothing from the weakest point at first', () => {
    const ofWatts = (Pe: number) => system({ box: PORTED, driver: { Pe }, crossoverHigh: 400 }).metrics
    const { combinedMinSPL_dB, combinedMinSPL_byPower } = ofWatts(1000)
    expect(combinedMinSPL_byPower.spl).toBeGreaterThan(combinedMinSPL_dB + 3)
    // With 1 W the rated power is the limit, so the level is that of 1000 W less 30 dB, at the
    // same frequency that `combinedMinSPL_byPower` names.
    expect(ofWatts(1)).toMatchObject({
      combinedMinSPL_dB: expect.closeTo(combinedMinSPL_byPower.spl - 30, 0),
      combinedMinSPL_freqHz: combinedMinSPL_byPower.freq,
    })
  })
})

describe('warnings', () => {
  test.each<[RegExp, GroupChanges]>([
    [/high-pass at 900 Hz lies above the low-pass at 300 Hz/, { crossoverLow: 900, crossoverHigh: 300 }],
    [/impedance falls to 2\.\d+ Ω/, { quantity: 2 }],
    [/only above 926 Hz, but is used from 800 Hz/, { ...TWEETER, crossoverLow: 800 }],
    [/Le of 1\.2 mH/, { crossoverLow: 500 }],
    [/air in the port/, { box: PORTED }],
    [/bare hole/, { box: { ...PORTED, volume: 100, tuningFreq: 60 }, driver: { Pe: 1 } }],
  ])('a band says %s', (text, group) => expect(bandOf(group).warning).toMatch(text))

  test.each<GroupChanges>([
    { quantity: 2, wiring: 'series' },
    { ...TWEETER, crossoverLow: 1200 },
    { ...TWEETER, crossoverLow: 1200, box: { ...PORTED, volume: 100, tuningFreq: 60 } },
    { box: PORTED, crossoverLow: 200 },
    { crossoverLow: 500, crossoverHigh: 5000 },
  ])('a sound band has none: %j', group => expect(bandOf(group)).not.toHaveProperty('warning'))

  test.each([0.7, -0.7])('the delay that a crossover asks for aligns it, after one of %d ms', delayMs => {
    const groups = { A: { crossoverHigh: 500, delayMs }, B: { crossoverLow: 500 } }
    const [warning] = system(groups.A, groups.B).alignmentWarnings ?? []
    // The delay asked for is the whole new value of that group, not an addition, so it replaces
    // the 0.7 or −0.7 ms. If no warning comes, nothing is mended and the sum below isn't flat.
    const [, label, asked] = /delay of "(.)" to (\S+) ms/.exec(warning) ?? []
    const mended = Object.entries(groups).map(([key, group]) =>
      key === label ? { ...group, delayMs: +asked } : group,
    )
    expectFactor(system(...mended).combinedSPL, () => 1)
  })

  test('only neighbours meet, also when their corners differ a little', () => {
    const narrow = { crossoverLow: 550, crossoverHigh: 800 }
    // Steps of 0.3 ms turn the phase by 54° at 500 Hz, so the five delays sweep through 216° and
    // some of them must draw a warning. A ends at 500 Hz and B begins at 550 Hz, yet they count as
    // meeting; B and C cover the same range and don't.
    const warned = [0, 0.3, 0.6, 0.9, 1.2].flatMap(
      delayMs =>
        system({ crossoverHigh: 500, delayMs }, narrow, narrow, { crossoverLow: 800 }).alignmentWarnings,
    )
    expect(warned.join()).toMatch('"A" and "B"')
    expect(warned.join()).not.toMatch(/"A" and "D"|"B" and "C"/)
  })

  const HOLE = /No group plays between 500 and 1600 Hz: set XO High of "A" and XO Low of "B"/
  test.each<[RegExp[], GroupChanges[]]>([
    [[HOLE], [{ crossoverHigh: 500 }, { ...TWEETER, crossoverLow: 1600 }]],
    [[], [{ crossoverHigh: 800 }, { ...TWEETER, crossoverLow: 1600 }]],
    [[], [{ crossoverHigh: 500 }, { ...TWEETER, crossoverLow: 1600 }, { crossoverLow: 300, mute: true }]],
    [[/treble ends at 5000 Hz: empty XO High of "B"/], [{}, { ...TWEETER, crossoverHigh: 5000 }]],
    [[], [{ ...TWEETER, crossoverHigh: 5000 }, TWEETER]],
    [[], [{ crossoverHigh: 500 }, { crossoverLow: 500, crossoverHigh: 5000 }]],
    [[], [{}, { ...TWEETER, crossoverLow: 1600, crossoverHigh: 500 }]],
  ])('what corners leave to no group is told: %j of %j', (texts, groups) => {
    // Warnings about phase are set aside. The remaining texts must match in number and order, so
    // an empty list also proves that nothing was told, as for a gap of one octave from 800 to 1600
    // Hz.
    const told = system(...groups).alignmentWarnings?.filter(text => !text.includes('apart'))
    expect(told).toEqual(texts.map(text => expect.stringMatching(text)))
  })
})

test('each sub-box rings like its slice of the shell; without a shell none does', () => {
  const { options } = exampleDesign()
  const { bands } = simulateMultiway(
    exampleSystem([{ box: { volume: 57 } }, { box: { volume: 3 } }], options),
  )
  // Inside, the shell is 564 mm high, and 57 of 60 litres take 95% of that. The other 3 litres
  // would get 28 mm and are raised to the least height of 100 mm. The 36 mm are the two walls of
  // 18 mm.
  const slices = [564 * 0.95, 100].map(height => panelResonances({ ...options, H: height + 36 }))
  expect(bands.map(band => band.panelResonances)).toEqual(slices)
  expect(alone.bands[0]).not.toHaveProperty('panelResonances')
})

test('the litres on a tweeter’s card leave the woofer its panels', () => {
  const { options } = exampleDesign()
  const [woofer, tweeter] = [{ box: { volume: 45 } }, { driver: COMPRESSION_DRIVER }]
  const ring = (...groups: GroupChanges[]) =>
    simulateMultiway(exampleSystem(groups, options)).bands.map(band => band.panelResonances)
  const slices = (...heights: number[]) =>
    heights.map(height => panelResonances({ ...options, H: height + 36 }))
  // The woofer is measured against the litres of the cones alone, 45 of 45, and keeps the full
  // height. The tweeter's 60 litres are measured against all 105. With two tweeters there are no
  // cones, and each gets half.
  expect(ring(woofer, tweeter)).toEqual(slices(564, (564 * 60) / 105))
  expect(ring(tweeter, tweeter)).toEqual(slices(282, 282))
})

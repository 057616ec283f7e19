/*
 * Turns designs of a cabinet into loudspeaker models with `quorselModel` and checks what each part
 * of the design contributes. Two base designs, one with a single driver and one multi-way, are
 * spread into variants that change only the fields a case is about. The signature is compared as
 * literal text, because stored polar tables apply only while it stays the same.
 */
import { expect, test } from 'vitest'
import { isSubRange } from './loudspeaker-model'
import { type CabinetDesign, quorselModel } from './project-cabinet'

/**
 * An empty text converts to 0 and "abc" to NaN; both are falsy, so width and height fall back to
 * 400 and 600 mm, as the absent depth does to 500.
 */
const single: CabinetDesign = {
  mwEnabled: false,
  boxW: '',
  boxH: 'abc',
  simData: { metrics: { maxSPL: 121.26, f3: 66 } },
}
/**
 * The vertical coverage of 0 counts as not set, so the model takes 60° instead.
 */
const horn = { mouthWidth: 300, mouthHeight: 150, coverageH: 80, coverageV: 0, profile: 'cd' } as const
/**
 * The single driver's `simData` comes along in the spread. The horn sits in the second group, so
 * its simulated directivity has to be in the second band: the two lists are matched by index.
 */
const multiway: CabinetDesign = {
  ...single,
  mwEnabled: true,
  boxW: 450,
  boxH: '700.5',
  boxD: 380,
  weight: 71.75,
  driverGroups: [{ band: 'low' }, { band: 'high', crossoverLow: 1200, horn }],
  multiwayData: {
    metrics: {
      combinedMaxSPL_dB: 130,
      f3: 60,
      balancedMaxSPL_dB: 126,
      balancedMaxSPL_curve: [
        { freq: 1000, spl: 131 },
        { freq: 50, spl: 120 },
      ],
    },
    bands: [
      {},
      {
        directivity: {
          profile: 'cd',
          refFreq: 2000,
          curve: [
            { freq: 4000, coverageH: 70, coverageV: 50.5, DI: 9 },
            { freq: 3000, coverageH: 0, coverageV: 60, DI: 9 },
            { freq: 2000, coverageH: 90, coverageV: 60, DI: 9 },
          ],
        },
      },
    ],
  },
  mwResultStatus: 'current',
}

test('without a simulated level there is no model', () => {
  expect(quorselModel({ mwEnabled: false })).toBeNull()
  // The inherited `simData` does hold a level, but multi-way metrics that are present without one
  // don't fall back to it.
  expect(quorselModel({ ...multiway, multiwayData: { metrics: {} } })).toBeNull()
})

test('a single-driver box takes its size from the form, or the defaults', () => {
  expect(quorselModel(single)).toMatchObject({
    name: 'Quorsel (project aktif, 121dB)',
    kind: 'array',
    elH: 0.6,
    w: 0.4,
    d: 0.5,
    low: 66,
    high: 150,
    splCurve: null,
    hornDirectivity: null,
    sourceSig: '121.3|400|600|500',
    directivityUnverified: true,
  })
})

test('a multi-way cabinet brings its curve and its horn, and its signature tells them', () => {
  // The name and `spl` use the balanced 126 dB, the signature the combined 130. Both curves are
  // given out of order and come back sorted by frequency; the point at 3000 Hz drops out because
  // its horizontal coverage is 0.
  expect(quorselModel(multiway)).toMatchObject({
    name: 'Quorsel (project aktif, 126dB)',
    spl: 126,
    kg: 71.75,
    low: 60,
    high: 18000,
    splCurve: [
      [50, 120],
      [1000, 131],
    ],
    hornDirectivity: {
      crossoverLow: 1200,
      coverageH: 80,
      coverageV: 60,
      fcH_mouth: 343 / 0.3,
      fcV_mouth: 343 / 0.15,
      source: 'multiway-simulated-horn-geometry',
    },
    sourceSig: '130.0|450|700.5|380|curve2|horn80x60|1143.33x2286.67|2000:90:60;4000:70:50.5',
    directivityUnverified: false,
  })
})

test('a stale simulation leaves the horn’s geometry; a tiny mouth counts as 20 mm', () => {
  const stale: CabinetDesign = {
    ...multiway,
    mwResultStatus: 'stale',
    driverGroups: [{ horn: { ...horn, mouthWidth: 10 } }],
  }
  // The bands still hold a directivity curve, but it is read only while the status is "current".
  // The 10 mm mouth is raised to 0.02 m, which gives 343 / 0.02 = 17150 Hz.
  const model = quorselModel(stale)
  expect(model?.hornDirectivity).toMatchObject({
    crossoverLow: 0,
    fcH_mouth: 343 / 0.02,
    coverageCurve: [],
    source: 'horn-geometry-estimate',
  })
  expect(model?.directivityStatus).toContain('mulut horn')
})

// A subwoofer needs an F3 above 0 and below 100 Hz and no group that reaches higher. A crossover
// of 150 Hz already counts as higher, one of 60 Hz doesn't. Groups without a simulation take their
// level from `simData` but not its F3, so they aren't subwoofers; with an empty list of groups
// both come from there.
test.each([
  ['a low box', single, true],
  ['a box with a high F3', { ...single, simData: { metrics: { maxSPL: 120, f3: 120 } } }, false],
  ['low groups alone', { ...multiway, driverGroups: [{ band: 'low' as const }] }, true],
  ['groups with a tweeter', multiway, false],
  [
    'a horn whose band nobody has set',
    { ...multiway, driverGroups: [{ band: 'low' as const }, { band: 'low' as const, crossoverLow: 150 }] },
    false,
  ],
  [
    'two sizes of subwoofer',
    { ...multiway, driverGroups: [{ band: 'low' as const }, { band: 'low' as const, crossoverLow: 60 }] },
    true,
  ],
  ['groups that were never simulated', { ...multiway, multiwayData: null }, false],
  ['a switch without groups', { ...single, mwEnabled: true, driverGroups: [] }, true],
])('%s: counts as a subwoofer: %s', (_, design, isSub) => {
  expect(isSubRange(quorselModel(design)!)).toBe(isSub)
})

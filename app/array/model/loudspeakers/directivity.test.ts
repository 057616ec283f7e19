/*
 * Checks how a model's loss off axis and its roll-off are worked out. A neutral omnidirectional
 * model is spread with one extra part at a time, so that the expected level shows which source was
 * used: table, horn or parametric beam. Most beam cases ask at half the full angle, where the loss
 * is 6 dB by definition.
 */
import { expect, test } from 'vitest'
import { type Axis, dirDb, dirDbTable, rollDb } from './directivity'
import type { HornDirectivity, LoudspeakerModel } from './loudspeaker-model'
import { parseCsvPolar } from './polar-csv'

/**
 * Its own beam loses nothing, so at 180° and 200 Hz only the rear leak's 6 dB remain. The edges of
 * 60 and 110 Hz put 30 and 220 Hz exactly one octave outside.
 */
const omni: LoudspeakerModel = {
  name: 'omni',
  kind: 'point',
  spl: 100,
  bwH: 360,
  bwV: 360,
  fcH: 1,
  fcV: 1,
  low: 60,
  high: 110,
  w: 1,
  d: 1,
  kg: 1,
  color: '#000000',
  rearLeak: { at100Hz: 6 },
}
/**
 * Passing the horizontal `bwH` and `fcH` for either axis does no harm here: they equal the
 * vertical ones, and a horn ignores them.
 */
const at = (m: LoudspeakerModel, axis: Axis, angle: number, f: number) =>
  dirDb(m, axis, angle, m.bwH, m.fcH, f)

const horn: HornDirectivity = {
  crossoverLow: 1200,
  coverageH: 90,
  coverageV: 60,
  fcH_mouth: 2000,
  fcV_mouth: 4000,
  coverageCurve: [],
  source: 'horn-geometry-estimate',
}
/**
 * The points lie two octaves apart, so 4 kHz is half way: 100° wide and 70° high.
 */
const curve = [
  { freq: 2000, coverageH: 120, coverageV: 90 },
  { freq: 8000, coverageH: 80, coverageV: 50 },
]

// The table cases add −4 dB and the leak's −6 to −10. The mouth's 90° at 2 kHz widens to 90 × 2000
// / 1500 = 120° at 1.5 kHz, hence −6 dB at 60°.
test.each([
  ['a table', { polarH: parseCsvPolar('angle,100\n180,-4') }, 180, 200, -10],
  ['the beam', {}, 180, 200, -6],
  ['nothing of a horn below its crossover', { hornDirectivity: horn }, 180, 1000, 0],
  ['the mouth’s beam, widened', { hornDirectivity: horn }, 60, 1500, -6],
  ['the simulated beam as it is', { hornDirectivity: { ...horn, coverageCurve: curve } }, 50, 4000, -6],
  ['the end of the simulated curve', { hornDirectivity: { ...horn, coverageCurve: curve } }, 40, 16000, -6],
  ['the only simulated angle', { hornDirectivity: { ...horn, coverageCurve: [curve[0]] } }, 60, 9000, -6],
  [
    'a table before a horn, with the rear leak',
    { hornDirectivity: horn, polarH: parseCsvPolar('angle,100\n180,-4') },
    180,
    200,
    -10,
  ],
])('the horizontal axis follows %s', (_, part, angle, f, db) => {
  expect(at({ ...omni, ...part }, 'H', angle, f)).toBeCloseTo(db, 9)
})

test.each([
  // 60° from 4 kHz on, so 120° at 2 kHz.
  ['the mouth’s own height, widened', horn, 60, 2000],
  // Half way from 90° at 2 kHz to 50° at 8 kHz.
  ['the simulated height', { ...horn, coverageCurve: curve }, 35, 4000],
])('the vertical axis follows %s', (_, hornDirectivity, angle, f) => {
  expect(at({ ...omni, hornDirectivity }, 'V', angle, f)).toBeCloseTo(-6, 9)
})

test('the rear leak belongs to the horizontal axis', () => {
  expect(at(omni, 'V', 90, 200)).toBe(0)
})

test.each([
  ['the smaller angle on a tie', 15, 500, -3],
  ['the nearest angle', 16, 500, -20],
  ['the last angle beyond the table', 60, 500, -20],
  ['either side alike', -10, 500, -3],
  ['the ends of the frequencies', 10, 20, -3],
  ['a level between two frequencies', 10, 700, -3 - 6 * Math.log2(1.4)],
  ['0 dB in a gap', 20, 1000, 0],
])('a polar table gives %s', (_, angle, f, db) => {
  // The "x" leaves 20° without a level at 1 kHz, which a look-up reads as 0 dB.
  const table = parseCsvPolar('angle,500,1000\n0,0,0\n10,-3,-9\n20,-20,x')
  expect(dirDbTable(table, angle, f)).toBeCloseTo(db, 9)
})

// With a curve, `spl` is subtracted: 200 Hz is half way from 90 to 110 dB, so 100 − 100 = 0. The
// cast keeps the curve's points as pairs, which would otherwise widen to `number[]`.
test.each([
  ['12 dB per octave below the passband', omni, 30, -12],
  ['12 dB per octave above it', omni, 220, -12],
  ['the model’s own slope above it', { ...omni, lpfSlopeDbOct: 24 }, 220, -24],
  ['nothing above 110 Hz without an upper edge', { ...omni, high: 0 }, 15000, 0],
  [
    'a curve instead of the edges',
    {
      ...omni,
      splCurve: [
        [100, 90],
        [400, 110],
      ],
    },
    200,
    0,
  ],
  [
    'the curve’s ends',
    {
      ...omni,
      splCurve: [
        [100, 90],
        [400, 110],
      ],
    },
    5000,
    10,
  ],
] as [string, LoudspeakerModel, number, number][])('a model rolls off by %s', (_, m, f, db) => {
  expect(rollDb(m, f)).toBeCloseTo(db, 9)
})

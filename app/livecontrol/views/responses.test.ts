/*
 * Checks the numbers behind the plots: equalizer curves, crossover sums, dynamics bands and the
 * spectrum trace. The functions are called directly with small fixtures, and the expected values
 * come from closed formulas or from pixel positions worked out by hand. Spectrum input is made by
 * a helper that turns a function of frequency into bins, so each test states its signal as a
 * formula.
 */
import { expect, test } from 'vitest'
import { draggedFrequency, draggedGain } from '../components/plot'
import { spectrumToPoints } from '../spectrum/spectrum-points'
import type { EqBandValue } from '../transport/transport'
import { actualSumPoints, groupLevelsDb, idealSumDb } from './crossover/crossover-response'
import { AT_REST, bandResponseDb, estimateBandLevelDb, followed } from './dynamics/dynamic-eq'
import { compositeResponseDb, eqCurvePoints, eqPlot } from './eq/eq-response'

const peak: EqBandValue = { type: 'Peak', freq_hz: 1000, gain_db: 6, q: Math.SQRT1_2, enabled: true }
const band = {
  freqHz: 1000,
  q: 1,
  gainDb: 2,
  rangeDb: -12,
  thresholdDb: -36,
  attackMs: 15,
  releaseMs: 150,
  bypassed: false,
}
const BIN_HZ = 48_000 / 4096
/**
 * Bin n lies at n × 11.71875 Hz, so the 2048 bins reach from 0 to just under half the sample rate.
 */
const reading = (levelAt: (hertz: number) => number) => ({
  magnitudesDb: Float32Array.from({ length: 2048 }, (_, bin) => levelAt(bin * BIN_HZ)),
  frequencyBinCount: 2048,
  sampleRate: 48_000,
  label: null,
  playing: true,
})

// A shelf has half its gain at its frequency, and a filter's level there is its Q: 0.7071 gives
// -3.01 dB. The LPF with a Q of 0 reads -26.02 dB, which is 20·log10(0.05), so it acts as a Q of
// 0.05. The undefined band passed along must count for nothing.
test.each<[object, number]>([
  [{}, 6],
  [{ type: 'Notch' }, 6],
  [{ type: 'Low Shelf' }, 3],
  [{ type: 'High Shelf' }, 3],
  [{ type: 'HPF' }, -3.01],
  [{ type: 'LPF', q: 0 }, -26.02],
  [{ enabled: false }, 0],
])('an EQ band of 6 dB with %j reads %f dB at its frequency', (patch, db) => {
  expect(compositeResponseDb([undefined, { ...peak, ...patch }])(1000)).toBeCloseTo(db)
})

test('the EQ curve and a drag use the same axes', () => {
  const plot = eqPlot(900)
  const points = eqCurvePoints(plot, [{ ...peak, freq_hz: 200 }]).split(' ')
  // Three decades in 240 steps put point 80 at 200 Hz. A decade is 280 wide from x = 40, hence 320
  // here and 515.71 for 1000 Hz below.
  expect([points.length, points[80]]).toEqual([241, '320.00,121.25'])
  expect([-50, 515.71, 999].map(x => draggedFrequency(plot, x))).toEqual([20, 1000, 20_000])
  expect([-50, 121.4, 999].map(y => draggedGain(plot, y))).toEqual([24, 6, -24])
})

test('an LR4 pair is 6.02 dB down at the corner and sums flat; "LR2" is one Butterworth stage', () => {
  const pair = (crossoverOrder: number) => [
    groupLevelsDb({ crossoverLow: 0, crossoverHigh: 1000, crossoverOrder }, [1000, 300, 2500]),
    groupLevelsDb({ crossoverLow: 1000, crossoverHigh: -1, crossoverOrder }, [1000, 300, 2500]),
  ]
  expect(pair(4).map(levels => levels[0])).toEqual(Array(2).fill(expect.closeTo(-6.02)))
  expect(idealSumDb(pair(4))).toEqual(Array(3).fill(expect.closeTo(0)))
  // Each side has an amplitude of 0.7071 at the corner; added in phase they make 1.414, which is
  // +3.01 dB.
  expect(idealSumDb(pair(2))[0]).toBeCloseTo(3.01)
})

test('the simulated sum has its peak at 0 dB, and needs a level', () => {
  const frequencies = [20, 200, 2000]
  // 100 is the loudest and lands on the 0 dB line at y = 16, 76 lies 24 dB below it, and NaN is
  // drawn at the bottom.
  expect(actualSumPoints({ frequencies, combinedSPL: [76, 100, NaN] })).toBe(
    '40.00,105.00 320.00,16.00 600.00,194.00',
  )
  // The 10 Hz point lies left of the axis and is left out.
  expect(actualSumPoints({ frequencies: [10, 20], combinedSPL: [76, 100] })).toBe('40.00,16.00')
  for (const combinedSPL of [[90], [NaN, NaN, NaN]])
    expect(actualSumPoints({ frequencies, combinedSPL })).toBeUndefined()
})

test("a dynamics band is a Gaussian, and its level the bell's mean of power", () => {
  // The static 2 dB and the dynamic -5 dB make -3 dB at the centre; an octave higher about -1.13
  // dB is left.
  expect(bandResponseDb(band, 2000, -5)).toBeCloseTo(-3 * Math.exp(-0.98))
  const sloped = reading(hertz => -20 - hertz / 100)
  // With -1 dB added to the static 2 dB the bell peaks at 1, so its response serves directly as
  // the weight.
  const bins = Array.from(sloped.magnitudesDb, (db, bin) => ({
    db,
    weight: bandResponseDb(band, bin * BIN_HZ, -1),
  }))
  const counted = bins.filter(({ weight }) => weight >= 0.01)
  const power = counted.reduce((sum, { db, weight }) => sum + weight * 10 ** (db / 10), 0)
  const weights = counted.reduce((sum, { weight }) => sum + weight, 0)
  expect(estimateBandLevelDb(band, sloped)).toBeCloseTo(10 * Math.log10(power / weights), 9)
  expect(
    estimateBandLevelDb(
      band,
      reading(() => -Infinity),
    ),
  ).toBe(-80)
})

test('an envelope rises with the attack, falls with the release, and is half engaged at the threshold', () => {
  const atThreshold = reading(() => -36)
  expect(followed(AT_REST, band, atThreshold, 15).levelDb).toBeCloseTo(-36 - 44 / Math.E)
  // 500 ms is over 33 attack times, so the level has arrived at the threshold and the gain is half
  // of the -12 dB range.
  const settled = followed(AT_REST, band, atThreshold, 500)
  expect(settled.gainDb).toBeCloseTo(-6)
  expect(
    followed(
      settled,
      band,
      reading(() => -46),
      150,
    ).levelDb,
  ).toBeCloseTo(-46 + 10 / Math.E)
  expect(followed(settled, { ...band, bypassed: true }, atThreshold, 33)).toEqual(AT_REST)
})

test('a trace has the bins in range, with silence on the floor', () => {
  const points = spectrumToPoints(
    reading(hertz => (hertz < 100 ? -Infinity : -30)),
    x => x,
    y => y,
  ).split(' ')
  // Bin 2 at 23.4 Hz is the first above 20 Hz and bin 1706 the last below 20 kHz, which makes 1705
  // points.
  expect([points[0], points.at(-1), points.length]).toEqual(['23.4,-80.0', '19992.2,-30.0', 1705])
})

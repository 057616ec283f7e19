/*
 * Checks the texts made from a result's level figures: summary chips, live metrics and the power
 * budget. Two sets of metrics serve all tests, one without a simulated maximum and one with it,
 * together with three groups rated at 1100 W in all.
 */
import { expect, test } from 'vitest'
import type { MultiwayMetrics } from '../../../contract/multiway-result'
import { exampleGroup } from '../groups/example-group'
import { liveMetricTexts, powerBudgetChips, summaryChips } from './level-texts'

/**
 * 2 × 500 W and 100 W make 1100 W; the muted group adds nothing.
 */
const groups = [{ driver: { Pe: 500 }, quantity: 2 }, { driver: { Pe: '100' } }, { mute: true }].map(
  exampleGroup,
)
const estimated = {
  f3: 48,
  groupCount: 3,
  combinedPeakSPL_1W: 100,
  avgFrontToBackRejection_dB: -3.5,
  avgFrontToLeftRejection_dB: 2.9,
  avgFrontToRightRejection_dB: 0,
} as MultiwayMetrics
const simulated = {
  ...estimated,
  combinedMaxSPL_dB: 128.4,
  combinedMaxSPL_freqHz: 210.5,
  combinedMinSPL_dB: 121,
  combinedMinSPL_freqHz: 48,
  combinedMinSPL_limitingGroup: 'LF',
  // The port holds the weakest frequency back.
  combinedMinSPL_byPower: { spl: 124, freq: 95, group: 'LF' },
}

// 100 dB at 1 W and 1100 W give 100 + 10 × log10(1100) = 130.4 dB. Without groups the power is 0 W
// and the level stays that of 1 W.
test('without a simulated maximum it is estimated from the unmuted drivers, and says so', () => {
  expect(summaryChips(estimated, groups)[3].text).toBe('Max SPL (1100W, 1m, estimasi kasar): 130.4 dB')
  expect(summaryChips(estimated, [])[3].text).toBe('Max SPL (0W, 1m, estimasi kasar): 100.0 dB')
  // The tone goes by the size of the difference, not its sign: -3.5 dB is past 3 and green, 2.9 dB
  // is orange.
  expect(summaryChips(simulated, groups).slice(3, 7)).toMatchObject([
    { text: 'Max SPL (@210.5Hz): 128.4 dB' },
    { text: 'Bands: 3' },
    { text: 'F↔Back: -3.5 dB', tone: 'green' },
    { text: 'F↔Left: 2.9 dB', tone: 'orange' },
  ])
})

test('the figures of a former result are marked', () => {
  expect(liveMetricTexts(simulated, groups, ' ⏳', 64.46)).toMatchObject({
    mF3: 'F3: 48 Hz ⏳',
    mlF3: '48 Hz ⏳',
    mQtc: 'Bands: 3',
    mlVol: '64.5 L net (shell, semua grup)',
  })
})

test("until there is a result no figure is shown, and never the hidden single driver's", () => {
  const texts = liveMetricTexts(undefined, groups, ' ⏳', 64.46)
  expect(texts).toMatchObject({ mF3: 'F3: — Hz', mlMaxSPL: '—', mQtc: 'Bands: 3', mlPV: '— (per-grup)' })
  // The same keys with and without a result mean that no field keeps the text of an earlier state.
  expect(Object.keys(texts)).toEqual(Object.keys(liveMetricTexts(simulated, groups, '', 64.46)))
})

// At 110 W, a tenth of the rating, 10 dB are missing: 128.4 becomes 118.4 and the weakest
// frequency by power 124 − 10 = 114. A target of 120 leaves min(8.4, 4) = 4 dB to spare at the
// rating, hence 1100 / 10^0.4 ≈ 438 W. Power above the rating adds nothing, so 20000 W still gives
// 128.4.
test.each([
  [{}, ['Daya dipakai: 1100W (auto: rating driver) → 128.4dB @1m']],
  [
    { target: 130, margin: 3 },
    [expect.any(String), '130dB (+3dB margin) — ✗ kurang, defisit 4.6dB (LF: max 121.0dB @48Hz)'],
  ],
  [
    // 3 dB below the maximum of 1100 W
    { target: 120, margin: 5.4 },
    [expect.any(String), 'Perlu ≈552W untuk 120dB (+5.4dB margin) — ✓ cukup'],
  ],
  [{ target: 125 }, [expect.any(String), '125dB — ✗ kurang (LF: max 121.0dB @48Hz)']],
  [
    { target: 115, watts: 110 },
    [expect.any(String), 'Perlu ≈139W untuk 115dB — ✗ kurang (LF: max 114.0dB @95Hz)'],
  ],
  [{ target: 120, watts: 440 }, [expect.any(String), 'Perlu ≈438W untuk 120dB — ✓ cukup']],
  [
    { target: 129, watts: 20_000 },
    [
      'Daya dipakai: 20000W (input manual) → 128.4dB @1m (estimasi kasar, daya beda dari rating driver)',
      '129dB — ✗ kurang, defisit 0.6dB (LF: max 121.0dB @48Hz)',
    ],
  ],
  [
    { target: 120, watts: 110 },
    [
      'Daya dipakai: 110W (input manual) → 118.4dB @1m (estimasi kasar, daya beda dari rating driver)',
      'Perlu ≈438W untuk 120dB — ✗ kurang, defisit 1.6dB (LF: max 114.0dB @95Hz)',
    ],
  ],
  [
    { target: 100, watts: 0 },
    [
      'Daya dipakai: 0W (input manual) → 98.0dB @1m (estimasi kasar, daya beda dari rating driver)',
      'Perlu ≈5W untuk 100dB — ✗ kurang, defisit 2.0dB (LF: max 93.6dB @95Hz)',
    ],
  ],
])('the power budget for %j', (wish, texts) => {
  expect(powerBudgetChips(simulated, groups, wish).map(({ text }) => text)).toEqual(texts)
})

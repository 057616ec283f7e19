/*
 * Checks the texts that results and form values are turned into: chips, live metrics, weight and
 * wood costs. `form` and `result` build complete inputs from defaults, so each test names just the
 * values it depends on.
 */
import { expect, test } from 'vitest'
import type { SimMetrics, SimResult } from '../../../contract/simulation'
import { chipTexts, costTexts, formTexts, metricTexts } from './metric-texts'

const FORM = {
  Fs: '40',
  Vas: '100',
  boxVolume: '100',
  SPL1W: '97.5',
  Mms: '100',
  boxW: '500',
  boxH: '500',
  boxD: '500',
  wallThick: '18',
  material: 'mdf',
}
/**
 * Stands in for the form's reader: it returns strings, and an empty one for an unknown id.
 */
const form =
  (fields = {}) =>
  (id: string) =>
    ({ ...FORM, ...fields })[id as keyof typeof FORM] ?? ''

const result = (metrics: Partial<SimMetrics>) =>
  ({
    metrics: {
      f3: 41.5,
      f10: 32,
      maxSPL: 118.44,
      qtc: 0,
      tuningFreq: 42,
      boxVolume: 48.8,
      boxType: 'ported',
      ...metrics,
    },
    panelResonances: [{ name: 'Front', freq: 187 }],
  }) as SimResult

/**
 * Lengths and diameter are in centimetres, while the sides of the slot below are in millimetres.
 */
const round = { diameter: 7, length: 8.4, count: 2, velocity: 21.3, note: '' }
const slot = {
  shape: 'slot',
  widthMm: 125,
  heightMm: 70,
  length: 12,
  count: 1,
  velocity: 9,
  note: '',
} as const

// The closed box resonates at 40 · √(1 + 100 / 50) = 69 Hz. With the typed 100 litres instead of
// the result's 50 it would be 57 Hz.
test('chips of a vented and of a closed box', () => {
  expect(chipTexts(result({ portRecommendation: round }), form())).toEqual({
    mF3: 'F3: 41.5 Hz',
    mFb: 'Fb: 42 Hz',
    mMaxSPL: 'Max: 118.4 dB',
    mQtc: 'Ql: 7',
    mPort: '⌀7cm × 8.4cm (rekomendasi — belum dikonfirmasi)',
  })
  // Half of the typed litres lie behind a divider.
  expect(chipTexts(result({ boxType: 'sealed', boxVolume: 50, qtc: 0.71 }), form())).toMatchObject({
    mFb: 'Fc: 69 Hz',
    mQtc: 'Qtc: 0.71',
    mPort: 'Sealed',
  })
  expect(chipTexts(result({ boxType: 'transmission' }), form()).mPort).toBe('Transmission line')
  expect(chipTexts(result({ boxType: 'network' }), form()).mPort).toBe('Duct network')
})

// The typed 120 mm make the 12 cm port "aktual"; without a typed length, the chip test above
// expects the same kind of port to be called a recommendation.
test('live metrics follow the box type, and a port whose length is decided says so', () => {
  const ported = metricTexts(result({ portRecommendation: slot }), form({ portLengthMm: '120' }))
  expect(ported).toMatchObject({
    mlType: 'Ported',
    mlVol: '48.8 L net',
    mlQtc: 'Ported/Ql=7+',
    mlFb: '42 Hz',
    mlPort: '125×70mm × 12cm ×1 (aktual)',
    mlZpk: '— Ω',
    mlPanelF: '187 Hz',
  })
  expect(metricTexts(result({ boxType: 'bandpass' }), form())).toMatchObject({ mlQtc: '—', mlFb: '42 Hz' })
  expect(metricTexts(result({ boxType: 'sealed' }), form())).toMatchObject({ mlFb: '—', mlPort: '—' })
  // 1.5 m² of MDF 18 mm thick weigh 20.25 kg, and a 100 g cone stands for a driver of 5 kg.
  expect(formTexts(form()).mlWeight).toBe('25.3 kg')
})

test('wood is bought in whole sheets', () => {
  // The first has a surface of exactly 2.88 m², one sheet.
  const box = (W: number, H: number, D: number) => form({ boxW: `${W}`, boxH: `${H}`, boxD: `${D}` })
  // Right on the boundary: 2 · (0.32 + 0.3733 + 0.7467) = 2.88 m².
  expect(costTexts(box(400, 800, 933.3333333333334)).clSheets).toBe('1 lbr × Rp85K')
  // Less than 7 mm more depth gives 2.896 m², which already takes a second sheet.
  expect(costTexts(box(400, 800, 940)).clSheets).toBe('2 lbr × Rp85K')
  // A cube of one metre has 6 m², or 2.08 sheets, so three are bought: 3 · 85 = 255 thousand.
  expect(costTexts(box(1000, 1000, 1000))).toEqual({
    clSheets: '3 lbr × Rp85K',
    clWood: 'Rp 255K',
    clTotal: 'Rp 420K',
  })
})

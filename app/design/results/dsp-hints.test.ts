/*
 * Pins the wording and rounding of the amplifier and processor hints, for the single driver and
 * for driver groups.
 */
import { expect, test } from 'vitest'
import type { DriverGroup } from '../../../contract/driver-group'
import type { MultiwayBand } from '../../../contract/multiway-result'
import { dspRecommendation, dspTexts, groupHints } from './dsp-hints'

// The amplifier module is 1.25 · 60 = 75 W, the shelf sits at 1.8 · 530 = 954 Hz, and 118.8 dB is
// cut to 118.
test('hints for the single driver: the high-pass is the safe one, and a limit in whole dB is never rounded up', () => {
  const load = { Pe: 60, Re: 5.7, f3: 530, highPass: 1060, maxSPL: 118.8 }
  expect(dspTexts(load)).toEqual({
    dspAmp: '60 W RMS @ 5.7 Ω',
    dspZ: '5.7 Ω nominal',
    dspHPF: 'HPF @1060Hz, 24dB/oct LR',
    dspEQ: '+2dB shelf @954Hz',
    dspLim: '118.8 dBSPL peak',
  })
  expect(dspRecommendation(load, ' ⏳')).toBe(
    'Amp: **60W @ 5.7Ω** → Use class-D module ≥75W.\nHPF: 1060Hz ⏳ LR4. Limit 118dBSPL ⏳. DSP: ADAU1452 recommended.',
  )
  expect(dspTexts({ ...load, f3: 0 })).toMatchObject({ dspHPF: '—', dspEQ: '—' })
})

// Two drivers in series double both power and load, to 1200 W at 10.6 Ω; three without a wiring
// count as parallel, 6 / 3 = 2.0 Ω.
test('each driver group with a driver and a result is told its own crossover, power and load', () => {
  const driver = { Pe: 600, Re: 5.3 }
  const groups = [
    { label: 'LF', driver, crossoverHigh: 1200 },
    { label: 'empty', driver: null },
    { label: 'MF', driver, quantity: 2, wiring: 'series', crossoverLow: 1600, crossoverOrder: 2 },
    { label: 'HF', driver: { Pe: 33.3, Re: 6 }, quantity: 3, crossoverLow: 500 },
    { label: 'new', driver },
  ]
  // Bands match groups by position, so the group without a driver needs its 0 here to keep the
  // later ones aligned. The fifth group has no band and gets no hint.
  const bands = [45, 0, 1600, 1900].map(highPass => ({ highPass, limiterSPL: 126.9 }))
  expect(
    groupHints(groups as object[] as DriverGroup[], bands as MultiwayBand[], ' ⏳').map(({ hint }) => hint),
  ).toEqual([
    ': Amp 600W @ 5.3Ω → modul class-D ≥750W. HPF 45Hz ⏳ LR4, LPF 1200Hz. Limiter ≤126dBSPL ⏳.',
    ': Amp 1200W @ 10.6Ω → modul class-D ≥1500W. HPF 1600Hz LR2. Limiter ≤126dBSPL ⏳.',
    ': Amp 99.9W @ 2.0Ω → modul class-D ≥125W. HPF 1900Hz ⏳ LR4. Limiter ≤126dBSPL ⏳.',
  ])
})

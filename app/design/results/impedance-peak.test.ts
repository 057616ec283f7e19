/*
 * Tests the resonance search on synthetic impedance curves, with humps added to a steadily rising
 * base.
 */
import { expect, test } from 'vitest'
import { findResonancePeakZ } from './impedance-peak'

/**
 * The steps are logarithmic, from 10 Hz to about 24.5 kHz, so the rising base ends near 129 Ω,
 * well above the higher hump of about 47 Ω at index 80.
 */
const frequencies = Array.from({ length: 200 }, (_, i) => 10 * 1.04 ** i)
const hump = (height: number, at: number) =>
  frequencies.map((_, i) => height * Math.exp(-(((i - at) / 8) ** 2)))
const inductance = frequencies.map(f => 6 + f / 200)

test('the higher resonance counts, not the end of the curve above both', () => {
  const [low, high] = [hump(20, 40), hump(40, 80)]
  const curve = inductance.map((z, i) => z + low[i] + high[i])
  expect(curve.at(-1)).toBeGreaterThan(100)
  expect(Number(findResonancePeakZ(frequencies, curve))).toBeCloseTo(curve[80], 0)
})

test('a curve that only rises, an empty and a missing one have no resonance', () => {
  expect(findResonancePeakZ(frequencies, inductance)).toBe('—')
  expect(findResonancePeakZ(frequencies, [])).toBe('—')
  expect(findResonancePeakZ()).toBe('—')
})

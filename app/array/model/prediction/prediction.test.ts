/*
 * Checks the plain formula of `predict` against levels that can be worked out by hand. `element`
 * fills in a whole cabinet around the few settings that a test cares about, by default 1 m up and
 * heard from `ahead`, 10 m in front. Many expectations are therefore `ONE` plus a known number of
 * decibels. `predict` gets its input as arguments, so the tests may run in any order. The last two
 * cover the frequencies that a band is averaged over.
 */
import { expect, test } from 'vitest'
import { presetCatalogue } from '../loudspeakers/loudspeaker-catalogue'
import { basis, type Vector } from '../vectors'
import type { AcousticElement } from './elements'
import { bandFreqs, predict } from './prediction'

const models = presetCatalogue()
const element = (settings: Partial<AcousticElement> = {}): AcousticElement => ({
  speakerId: 1,
  elementIndex: 0,
  p: [0, 1, 0],
  b: basis(0, 0),
  tilt: 0,
  m: models.get('pt12')!,
  lvl: 135,
  delay: 0,
  pol: false,
  eq: [],
  ...settings,
})
const ahead: Vector = [0, 1, 10]
const wall = { id: 1, name: 'Dinding 1', x: 0, y: 1, z: 5, w: 2, h: 2, d: 0.3, ry: 0 }
/** Two elements whose sound meets half a wave apart at 1 kHz. */
const opposed = [element(), element({ delay: 0.0005 })]

// 135 dB − 20 dB for 10 m − 0.05 dB in the air at 1 kHz
const ONE = 114.95

// Two equal pressures in step give 20·log10(2) = 6.0206 dB more, two equal powers 10·log10(2) =
// 3.0103 dB. A sum of powers drops the phase, so there the opposed pair gains 3.0103 dB as well.
test.each([
  ['one element', [element()], true, {}, ONE],
  ['one that is turned away', [element({ b: basis(45, 0) })], true, {}, ONE - 6],
  ['two coherent ones', [element(), element()], true, {}, ONE + 6.0206],
  ['the power of two', [element(), element()], false, {}, ONE + 3.0103],
  ['two in opposition, as power', opposed, false, {}, ONE + 3.0103],
  ['opposition undone by polarity', [opposed[0], { ...opposed[1], pol: true }], true, {}, ONE + 6.0206],
  ['one behind a wall', [element()], true, { walls: [wall] }, ONE - 18],
  ['one behind a mesh', [element()], true, { meshOcclusionCheck: () => true }, ONE - 18],
  [
    'one with an equaliser',
    [element({ eq: [{ type: 'peaking', freq: 1000, gainDb: -4, q: 2, bypass: false }] })],
    true,
    {},
    ONE - 4,
  ],
] as const)('10 m ahead of %s the level is right', (_, elements, coherent, obstacles, level) => {
  expect(predict(ahead, [1000], coherent, elements, obstacles)).toBeCloseTo(level, 3)
})

test('opposed elements cancel, and silence is −Infinity', () => {
  // The sine and cosine of half a turn are rounded, so the cancelled sum may keep a tiny
  // remainder: hence a bound here instead of −Infinity.
  expect(predict(ahead, [1000], true, opposed)).toBeLessThan(-100)
  expect(predict(ahead, [1000], true, [])).toBe(-Infinity)
  expect(predict(ahead, [1000], false, [element({ lvl: -Infinity })])).toBe(-Infinity)
})

test('what a crossover parts adds up again with the polarity that the real filters need', () => {
  const way = (type: 'lowpass' | 'highpass', sections: number) =>
    Array.from({ length: sections }, () => ({ type, freq: 1000, gainDb: 0, q: Math.SQRT1_2, bypass: false }))
  // Both ways play from the same place, so distance and air are equal and the sum shows what the
  // filters do. In step, two ways at −3.01 dB add up to +3.01 dB, and two at −6.02 dB to 0.
  const sumOf = (sections: number, inverted: boolean) =>
    predict(ahead, [1000], true, [
      element({ eq: way('lowpass', sections) }),
      element({ eq: way('highpass', sections), pol: inverted }),
    ])
  // 12 dB per octave: both ways are 3 dB down at the corner and half a turn apart. 24 dB per octave: 6 dB, in step.
  expect(sumOf(1, true)).toBeCloseTo(ONE + 3.01, 2)
  expect(sumOf(1, false)).toBeLessThan(0)
  expect(sumOf(2, false)).toBeCloseTo(ONE, 2)
  expect(sumOf(2, true)).toBeLessThan(0)
})

test('nobody is closer than 0.3 m', () => {
  expect(predict([0, 1, 0.01], [1000], true, [element()])).toBe(
    predict([0, 1, 0.3], [1000], true, [element()]),
  )
})

test('the floor adds its image, also in a power sum and behind a wall', () => {
  const sub = element({ m: models.get('sub18')!, p: [0, 0.3, 0], groundReflection: true })
  const dry = { ...sub, groundReflection: false }
  const far: Vector = [0, 1.2, 40]
  const gain = (coherent: boolean) =>
    predict(far, [50], coherent, [sub]) - predict(far, [50], coherent, [dry])
  expect(gain(true)).toBeCloseTo(6.02, 1)
  // An image added as a separate power would give 3.01 dB. `pressureOf` joins it to the pressure
  // of its cabinet before the squaring.
  expect(gain(false)).toBeCloseTo(6.02, 1)
  const walls = [{ ...wall, h: 20, w: 20 }]
  const image = predict(far, [50], true, [{ ...dry, p: [0, -0.3, 0] }])
  // The wall takes 18 dB from the direct path, which leaves 10^−0.9 = 0.126 of its amplitude
  // beside the unblocked image: 20·log10(1.126) ≈ 1.03 dB above the image alone.
  expect(predict(far, [50], true, [sub], { walls })).toBeCloseTo(image + 20 * Math.log10(1 + 10 ** -0.9), 1)
})

test('frequencies average by energy, after the weighting', () => {
  const levels = [100, 1000].map(f => predict(ahead, [f], true, [element()], {}, 'A'))
  const mean = 10 * Math.log10((10 ** (levels[0] / 10) + 10 ** (levels[1] / 10)) / 2)
  expect(predict(ahead, [100, 1000], true, [element()], {}, 'A')).toBeCloseTo(mean, 9)
  expect(levels[0]).toBeCloseTo(predict(ahead, [100], true, [element()]) - 19.15, 1)
})

// The lowest of five lies 2 / 7.5 of an octave below the centre: 1000 · 2^−0.267 = 831.2. A count
// of 0 falls back to five.
test.each([
  ['1000', 5, [831.2, 911.7, 1000, 1096.8, 1203]],
  [63, 3, [54, 63, 73.5]],
  [63, 0, [52.4, 57.4, 63, 69.1, 75.8]],
])('the band %s of %d frequencies', (band, sub, freqs) => {
  expect(bandFreqs(band, sub).map(f => Math.round(f * 10) / 10)).toEqual(freqs)
})

test.each([
  ['bb', 31, 30, 16000],
  ['subbb', 17, 20, 120],
])('the band %s has %d frequencies from %d to %d Hz', (band, count, low, high) => {
  // The count of 3 has no effect on these two bands.
  const freqs = bandFreqs(band, 3)
  expect(freqs.length).toBe(count)
  expect([freqs[0], freqs[count - 1]].map(Math.round)).toEqual([low, high])
})

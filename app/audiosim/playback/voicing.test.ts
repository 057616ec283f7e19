/*
 * Pins the numbers that reach the filters and the Array branches: which F3 wins, what an empty
 * form falls back to, and how levels and delays become gains and seconds.
 */
import { expect, test } from 'vitest'
import { arrayBranches, arrayNotice } from './array-branches'
import { voicingF3, voicingStages } from './voicing'

test.each([
  ['80', 57, 57],
  ['120', 57, 120],
  ['80', undefined, 80],
  ['', 57, 57],
])('the slider at %j and a design F3 of %s give %i Hz', (slider, design, f3) => {
  expect(voicingF3(() => slider, design)).toBe(f3)
})

test('an empty form voices with foam, a panel at 300 Hz and a low-pass at 20 kHz', () => {
  expect(voicingStages(() => '', 80).slice(3)).toMatchObject([
    { frequency: 300, gain: expect.closeTo(0.24) },
    { frequency: 20_000 },
  ])
})

test('the loudest source plays at unity, and no delay is longer than a second', () => {
  const sources = [
    { speaker: 'L', dB: 100 },
    { speaker: 'L', dB: 94, delayMs: 12.5, polarityInverted: true },
    { speaker: 'R', dB: 80, delayMs: 1500 },
  ]
  // Gains are relative to the loudest, 100 dB: 94 dB gives 10^(−6/20) = 0.501, negative for the
  // inverted polarity. The 1500 ms are cut to 1 s here, but the notice still names them.
  expect(arrayBranches(sources).map(Object.values)).toEqual([
    [0, 1],
    [0.0125, expect.closeTo(-0.501, 3)],
    [1, 0.1],
  ])
  expect(arrayNotice(sources)).toBe('▶ Array 3D: 3 elemen digabung (delay 1500.0ms, 2 speaker)')
})

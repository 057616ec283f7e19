/*
 * Checks when `otherBox` speaks up about a simulation that strays from a solved box of 60 L, 38 Hz
 * and F3 40 Hz. In the first table volume and tuning agree, so only F3 can bring a notice; in the
 * second one of them is too far off.
 */
import { expect, test } from 'vitest'
import { otherBox } from './other-box'
import { NOT_SOLVED } from './solved-box'

const solved = { ...NOT_SOLVED, Vb: '60.0', Fb: '38.0', F3: '40' }

test.each([
  ['the solved box', 60, 38, 44, ''],
  ['rounded sliders and a thin brace', 54, 39.9, 44, ''],
  ['a lining', 60, 38, 77, 'an F3 of 77 Hz, not 40 Hz. Reverse reckons without lining.'],
])('with %s', (_, boxVolume, tuningFreq, f3, notice) =>
  expect(otherBox(solved, { boxVolume, tuningFreq, f3 }, true)).toBe(
    notice && `⚠ This box is simulated with ${notice}`,
  ),
)

// The volume may differ by 10 %, here 6 L: 54 L still passes above, 53.9 L doesn't.
test.each([
  ['a divider', 53.9, 38, '53.9 L, 38.0 Hz, F3 56 Hz'],
  ['a duct path, which is larger', 66.1, 38, '66.1 L, 38.0 Hz, F3 56 Hz'],
  ['a built port length', 60, 25, '60.0 L, 25.0 Hz, F3 56 Hz'],
  ['a path without tuning', 60, 0, '60.0 L, 0.0 Hz, F3 56 Hz'],
])('with %s', (_, boxVolume, tuningFreq, simulated) => {
  const notice = otherBox(solved, { boxVolume, tuningFreq, f3: 56 }, true)
  expect(notice).toBe(`⚠ Another box was simulated: ${simulated}. Solved: 60.0 L, 38.0 Hz, F3 40 Hz.`)
})

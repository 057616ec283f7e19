/*
 * Shifts plain speakers and one sub group together, because a group's delay comes from its
 * cabinets' delays and not from its own field.
 */
import { expect, test } from 'vitest'
import { newSpeaker } from './default-project'
import { delayTogether } from './speaker-delay'

// In the first row the earliest delay is 1.5 ms, so −5 is cut to −1.5 for all. In the last, −3
// makes the limit min(0, 3) = 0, and nothing moves.
test.each([
  ['the first stops all at 0 ms', [4, 1.5], [3, 7], -5, [2.5, 0], [1.5, 5.5]],
  ['also when it is a cabinet of a sub group', [9, 12], [2, 7], -5, [7, 10], [0, 5]],
  ['later is always possible', [0, 1], [0, 4], 2.5, [2.5, 3.5], [2.5, 6.5]],
  // Older projects may hold one.
  ['a delay below 0 ms pulls nobody along', [-3, 1], [2, 3], -1, [-3, 1], [2, 3]],
])('a common delay keeps the differences: %s', (_, delays, cabinets, ms, expected, expectedCabinets) => {
  const place = { x: 0, y: 0, z: 0 }
  const singles = delays.map((delay, id) => newSpeaker(id, '', 'pt12', { ...place, delay }))
  const group = newSpeaker(9, '', 'kx18', {
    ...place,
    subgrid: { rows: 1, perRow: 2, spacingX: 1, spacingZ: 1 },
    elementX: [0, 1],
    elementDelayMs: cabinets,
  })
  delayTogether([...singles, group], ms)
  expect(singles.map(({ delay }) => delay)).toEqual(expected)
  expect(group.elementDelayMs).toEqual(expectedCabinets)
})

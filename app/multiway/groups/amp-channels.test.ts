/*
 * Checks how shareAmpPower splits a channel, caps by rating and reports labels without a group.
 */
import { expect, test } from 'vitest'
import { shareAmpPower } from './amp-channels'
import { exampleGroup } from './example-group'

test('drivers in series share their channel, none gets more than its rating, a label finds its first group', () => {
  const channels = [
    { label: '', ampWatts: 900, wiring: 'series', groupLabels: ['L', 'R'] },
    { label: '', ampWatts: 200, wiring: 'parallel', groupLabels: ['HF', 'MF'] },
  ]
  // L is two drivers and R is one, so series gives 900 / 3 = 300 W each; R's ownPe of 1000 counts,
  // not its Pe of 100.
  const groups = [
    // A smaller amplifier came before.
    { label: 'R', driver: { Pe: 100 }, ownPe: 1000 },
    { label: 'L', quantity: '2', driver: {} },
    { label: 'HF', quantity: 2, driver: { Pe: 50 } },
    { label: 'HF' },
  ]
  // Shares follow the order of the labels, hence index 1 before 0.
  expect(shareAmpPower({ label: '', channels }, groups.map(exampleGroup))).toEqual({
    shares: [
      { index: 1, watts: 300 },
      { index: 0, watts: 300 },
      { index: 2, watts: 50 },
    ],
    missing: ['MF'],
  })
})

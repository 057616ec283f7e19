/*
 * Checks that a chamber's litres are split in the ratio of the groups' volumes, add up to the
 * hundredth, and stay put when they are shared again.
 */
import { expect, test } from 'vitest'
import { rounded, sum } from '../../../core/numbers'
import { exampleGroup } from '../groups/example-group'
import { chamberShares } from './chamber-shares'

const shares = (litres: number, volumes: unknown[]) =>
  chamberShares(
    litres,
    volumes.map(volume => exampleGroup({ volume })),
  )

// In the third row the missing volume counts as 40, the mean of 60 and 20, so 90 L is split
// 60:40:20.
test.each<[number, unknown[], number[]]>([
  [179.9, [60, 40], [107.94, 71.96]],
  [12.3456, [60], [12.35]],
  [90, [60, null, 20], [45, 30, 15]],
  [90, [null, 'small'], [45, 45]],
])('of %d L groups with %j get %j', (litres, volumes, expected) => {
  expect(shares(litres, volumes)).toEqual(expected)
})

test('the shares add up to the chamber, and sharing again changes nothing', () => {
  for (let i = 1; i <= 200; i++) {
    const litres = rounded(5 + ((i * 7919) % 400) * 1.017, 2)
    const once = shares(litres, [1, 2 + (i % 30), (i * i) % 90, 0.5 + (i % 7)].slice(0, 1 + (i % 4)))
    expect(rounded(sum(once), 2)).toBe(litres)
    expect(shares(litres, once)).toEqual(once)
  }
})

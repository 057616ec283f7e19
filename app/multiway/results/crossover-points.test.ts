/*
 * Checks that corners rounding to the same hertz merge, keeping the first one's unrounded
 * frequency and every reference, and that zero or empty corners are skipped.
 */
import { expect, test } from 'vitest'
import { exampleGroup } from '../groups/example-group'
import { crossoverPoints } from './crossover-points'

test('corners within the same hertz are one point; an empty one is none', () => {
  const groups = [
    { crossoverLow: 0, crossoverHigh: 499.6 },
    { crossoverLow: '500.4', crossoverHigh: '' },
  ]
  const refs = [
    { idx: 0, field: 'crossoverHigh' },
    { idx: 1, field: 'crossoverLow' },
  ]
  expect(crossoverPoints(groups.map(exampleGroup))).toEqual([{ freq: 499.6, refs }])
})

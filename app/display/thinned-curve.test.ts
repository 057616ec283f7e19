/*
 * Checks thinnedRuns on one curve whose null splits a single pixel column into two runs.
 */
import { expect, test } from 'vitest'
import { thinnedRuns } from './thinned-curve'

test('thinning keeps every peak and every gap', () => {
  const y = [5, 6, 9, 4, 1, 3, 2, null, 7, 7, 7, 8]
  const x = y.map((_, i) => i)
  expect(thinnedRuns(x, y, x => Math.floor(x / 11))).toEqual([
    [0, 2, 4, 6],
    [8, 10, 11],
  ])
})

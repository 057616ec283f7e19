/*
 * Checks how loose measured points become a polar table, and how a table passes through a file and
 * back. Results are mostly read through `dirDbTable`, so the tests also cover what a look-up needs
 * from a table: ascending angles and levels relative to on axis.
 */
import { expect, test } from 'vitest'
import { dirDbTable } from './directivity'
import { isFrequencyIndependent, polarFromPoints } from './measured-polar'
import { packPolar, unpackPolar } from './packed-polar'

test('levels without a frequency hold at every frequency', () => {
  // The level on axis is subtracted: 88 − 94 = −6. The −90° point folds to 90°, and 10 Hz takes
  // the level at 20 Hz.
  const table = polarFromPoints([
    { angleDeg: 0, splDb: 94 },
    { angleDeg: -90, splDb: 88 },
  ])!
  expect([10, 40, 1000, 20000].map(f => dirDbTable(table, 90, f))).toEqual([-6, -6, -6, -6])
  expect([table.angles, isFrequencyIndependent(table)]).toEqual([[0, 90], true])
})

test('levels by frequency: both sides fold together, the later point holds', () => {
  const table = polarFromPoints([
    { angleDeg: 30, freqHz: 1000, splDb: -3 },
    { angleDeg: 0, freqHz: 500, splDb: 0 },
    { angleDeg: -30, freqHz: 1000, splDb: -4 },
    { angleDeg: 60, freqHz: 1000 },
  ])!
  expect(table.freqs).toEqual([500, 1000])
  expect(table.angles).toEqual([0, 30])
  expect(dirDbTable(table, 30, 1000)).toBe(-4)
  expect(isFrequencyIndependent(table)).toBe(false)
})

// An angle beyond the full circle rejects all points, not just its own.
test.each([
  ['nothing', undefined],
  ['no points', []],
  ['a frequency in place of an angle', [{ angleDeg: 1000, freqHz: 30, splDb: -3 }]],
  ['no numbers', [{ angleDeg: 'x', splDb: 1 }, null]],
  [
    'frequencies for some points only',
    [
      { angleDeg: 0, splDb: 0 },
      { angleDeg: 9, splDb: -1, freqHz: 100 },
    ],
  ],
])('%s makes no table', (_, points) => {
  expect(polarFromPoints(points)).toBeNull()
})

test('a table survives a file; what is malformed in it is left out', () => {
  const table = polarFromPoints([{ angleDeg: 7.5, freqHz: 1000, splDb: -3 }])
  const packed = JSON.parse(JSON.stringify(packPolar(table)))
  expect(packed).toEqual({ freqs: [1000], angles: [7.5], grid: [['1000|7.5', -3]] })
  expect(unpackPolar(packed)).toEqual(table)
  // The null matters: `Number(null)` is 0, so without its own check a missing level would turn
  // into 0 dB.
  const grid = [...packed.grid, ['1000|0'], ['1000|1', 'x'], ['1000|2', null], ['1000|3', 1, 2], 5]
  expect(unpackPolar({ ...packed, grid })).toEqual(table)
  for (const broken of [null, 'text', { ...packed, grid: {} }, { ...packed, freqs: undefined }]) {
    expect(unpackPolar(broken)).toBeNull()
  }
})

test('a stored table in disorder is put in order, as a look-up needs it', () => {
  // `nearestAngle` halves the list of angles, which works only in ascending order. 31° then finds
  // 30°, and 1 kHz takes the only frequency.
  const table = unpackPolar({ freqs: [500], angles: [30, 0, 60], grid: [['500|30', -3]] })
  expect(dirDbTable(table!, 31, 1000)).toBe(-3)
})

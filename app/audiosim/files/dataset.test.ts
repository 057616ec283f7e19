/*
 * Checks how datasets are built, numbered and read back from unchecked project data.
 */
import { expect, test } from 'vitest'
import { points } from '../analysis/example-measurements'
import { bumpMeasIdCounterPast, createMeasurementDataset, nextMeasId, pointsOf } from './dataset'

test('a dataset assumes nothing that the user left out', () => {
  const rows = points('100 85')
  // The distance 0 must survive, while the empty axis and the blank label count as left out.
  const reference = { distanceM: 0, axis: '' }
  const dataset = createMeasurementDataset({
    type: 'spl',
    label: ' ',
    rows,
    reference,
    sourceFilename: 'a.frd',
  })
  expect(dataset).toMatchObject({ label: 'a.frd', data: rows, designId: null })
  expect(dataset.reference).toEqual({ distanceM: 0, excitation: null, levelReference: null, axis: null })
  expect(dataset.data[0]).not.toBe(rows[0])
})

test('ids count on past those of a project, and never back', () => {
  // 7 moves the counter to 8, 3 is below it, and the rest don't match the whole pattern.
  for (const id of ['meas-7', 'meas-3', 'meas-99x', 'x-meas-99', undefined]) bumpMeasIdCounterPast(id)
  expect([nextMeasId(), nextMeasId()]).toEqual(['meas-8', 'meas-9'])
  // Beyond 2^53 adding 1 to a double can be lost, which would give the same id twice.
  bumpMeasIdCounterPast('meas-90071992547409920')
  expect(nextMeasId()).not.toBe(nextMeasId())
})

test("a project's points are read as far as they are points", () => {
  const data = [
    { frequencyHz: '200', value: '86' },
    null,
    { frequencyHz: 50, value: '' },
    ...points('100 85 5'),
  ]
  expect(pointsOf(data)).toEqual(points('100 85 5, 200 86'))
})

/*
 * Checks the level figures, the driver estimates and the envelope on inputs small enough to work
 * out by hand.
 */
import { expect, test } from 'vitest'
import { driverEstimates, envelope, fileLevels } from './file-figures'

const near = (values: number[]) => values.map(value => expect.closeTo(value, 1))

// Silence stops at the −200 dB floor, and an F3 of 80 Hz takes off 2.4 dB more.
test.each([
  ['silence', () => 0, [-200, -202.4, 0]],
  ['a sine', (i: number) => Math.sin((Math.PI * i) / 50), [-3, -5.4, 3]],
])('the levels of %s', (_, sample, levels) => {
  const samples = Float32Array.from({ length: 1000 }, (_, i) => sample(i))
  expect(Object.values(fileLevels(samples, 80))).toEqual(near(levels))
})

test.each<[Record<string, number>, number[]]>([
  [{}, [0.3, 17, 300]],
  [{ Xmax: 20 }, [0.3, 27.7, 300]],
  [{ Xmax: 5, Pe: 50, Bl: 6, Mms: 15, Re: 6, Fs: 60 }, [0.5, 10, 50]],
])('distortion, excursion and power of the driver %j', (form, figures) => {
  expect(Object.values(driverEstimates(id => String(form[id] ?? '')))).toEqual(near(figures))
})

test('the envelope is silent beyond the end of the file', () => {
  // Five samples in four columns make two per column, so the third is half file, half silence.
  expect(envelope(Float32Array.of(0.5, 0.25, -1, 1, 0.5), 4).map(Object.values)).toEqual([
    [0.25, 0.5],
    [-1, 1],
    [0, 0.5],
    [0, 0],
  ])
})

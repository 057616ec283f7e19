/*
 * Gives `parseCsvPolar` short CSV texts and compares the whole resulting table or, where a text
 * holds no usable table, part of the error's message. Levels pass through `relativeToAxis` on the
 * way, so a line at 0° shifts the other levels of its column, while a table without that line
 * keeps them as written.
 */
import { expect, test } from 'vitest'
import { parseCsvPolar } from './polar-csv'

const entries = (text: string) => {
  const { freqs, angles, grid } = parseCsvPolar(text)
  return { freqs, angles, grid: Object.fromEntries(grid) }
}

// In the last case 94.1 − 95.3 gives −1.2 at 100 Hz. At 400 Hz the axis already stands at 0, so
// nothing is taken off or rounded there and −3.12345 survives.
test.each([
  [
    'both sides fold together, the later line holds',
    'angle,63,125\r\n-30,-1,-2\r\n\r\n 30 , -3 , -4 \r\n',
    { freqs: [63, 125], angles: [30], grid: { '63|30': -3, '125|30': -4 } },
  ],
  [
    'a header cell that is no frequency takes its column along',
    'angle,1e3,,low,500\n7.5,1,2,3,4',
    { freqs: [500, 1000], angles: [7.5], grid: { '1000|7.5': 1, '500|7.5': 4 } },
  ],
  [
    'an empty cell is 0 dB; other texts and missing cells leave gaps',
    'angle,100,200,400\n0,,x\nback,1,1,1\n10,0x10,-1,-2',
    { freqs: [100, 200, 400], angles: [0, 10], grid: { '100|0': 0, '200|10': -1, '400|10': -2 } },
  ],
  [
    'levels in dB SPL or dBFS count from the axis',
    'angle,100,200,400\n0,95.3,-20,0\n10,94.1,-17.5,-3.12345\n20,,-30,x',
    {
      freqs: [100, 200, 400],
      angles: [0, 10, 20],
      grid: {
        ...{ '100|0': 0, '100|10': -1.2, '100|20': 0 },
        ...{ '200|0': 0, '200|10': 2.5, '200|20': -10, '400|0': 0, '400|10': -3.12345 },
      },
    },
  ],
])('%s', (_, text, table) => {
  expect(entries(text)).toEqual(table)
})

// The angles 40 and 80 stay under the limit of 360; that text fails because its header holds a 0
// and none of its lines does.
test.each([
  ['', 'CSV kosong atau cuma header'],
  ['angle,63,125\n\n', 'CSV kosong atau cuma header'],
  ['angle,63\nfront,1', 'CSV kosong atau cuma header'],
  ['angle,low,-5,0\n0,1,2,3', 'frekuensi'],
  ['freq,0,30,60\n63,0,0,-1\n1000,0,-3,-9', 'frekuensi'],
  ['freq,-30,0,30\n40,0,0,0\n80,-1,0,-1', 'frekuensi'],
  ['angle,500\n0,0\n-361,-9', 'frekuensi'],
])('%j is no table', (text, message) => {
  expect(() => parseCsvPolar(text)).toThrow(message)
})

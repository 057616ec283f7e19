/*
 * Feeds both parsers short texts and compares either the whole result or the exact error message.
 * The messages matter because the import dialog shows them to the user, and their row numbers
 * count every line of the file, blank ones and comments included.
 */
import { expect, test } from 'vitest'
import { points } from '../analysis/example-measurements'
import { parseFrdOrRewTxt, parseMeasurementCsv } from './parsers'

test('a CSV file comes out ascending, each value and phase beside its frequency', () => {
  // The comma after 7.5 keeps that row at the header's three columns, and its empty phase is read
  // as none. "+20", ".5" and "-12." are all valid decimals.
  const text = '# bench\r\n\r\n Frequency , Impedance,PHASE\r\n1e3, 7.5,\r\n# between\r\n+20,.5,-12.\r\n'
  expect(parseMeasurementCsv(text)).toEqual({ type: 'impedance', rows: points('20 0.5 -12, 1000 7.5') })
})

const HEADER = 'expected "frequency,spl[,phase]" or "frequency,impedance[,phase]"'

// In the case with 9, 5, 20 and 20.0, the 5 breaks the order and starts the map of frequencies;
// 20.0 is then found there under row 4.
test.each([
  ['\nfrequency,spl,', `Unsupported header at row 2: ${HEADER}`],
  ['frequency;spl', `Unsupported header at row 1: ${HEADER}`],
  ['frequency,spl\r\r20,80,', 'Malformed row at row 3: expected 2 columns, got 3'],
  ['frequency,spl\n0,80', 'Invalid frequency at row 2'],
  ['frequency,spl\n0x10,80', 'Invalid frequency at row 2'],
  ['frequency,spl\n100Hz,80', 'Invalid frequency at row 2'],
  ['frequency,spl\n20,', 'Invalid spl value at row 2'],
  ['frequency,impedance\n20,Infinity', 'Invalid impedance value at row 2'],
  ['frequency,spl,phase\n20,80,1e999', 'Invalid phase at row 2'],
  ['frequency,spl\n100,1\n#\n1e2,2', 'Duplicate frequency at row 4 (100Hz already defined at row 2)'],
  ['frequency,spl\n9,1\n5,1\n20,1\n20.0,1', 'Duplicate frequency at row 5 (20Hz already defined at row 4)'],
  ['# nothing\n', 'Empty measurement dataset — no header row found'],
  ['frequency,spl\n', 'Empty measurement dataset — no data rows found'],
])('the CSV file %j is refused', (text, message) => {
  // An `Error` object compares the whole message, where a plain string would also accept a part of
  // it.
  expect(() => parseMeasurementCsv(text)).toThrow(new Error(message))
})

// "300,,87" has no phase, since empty fields vanish between separators. In "400, 88,7" the comma
// before the space marks commas as separators, so 7 is the phase and not a decimal.
test.each([
  [
    'a block of comments, CR LF',
    '* Source: mic\r\n*\r\n* Freq(Hz) SPL(dB) Phase\r\n20.000 85.1 -12\r\n',
    '20 85.1 -12',
  ],
  [
    'aligned columns',
    '; sweep\n    20.00    85.1   -12.0\n  1000.00    90.0   170.5',
    '20 85.1 -12, 1000 90 170.5',
  ],
  ['tabs, two columns and three', '# x\n200\t86\n100\t85\t5', '100 85 5, 200 86'],
  ['commas', '100,85,5\n200, 86, 6\n300,,87\n400, 88,7', '100 85 5, 200 86 6, 300 87, 400 88 7'],
])('an export with %s is read', (_, text, rows) => {
  expect(parseFrdOrRewTxt(text)).toEqual({ type: 'spl', rows: points(rows), assumedType: true })
})

const WORDS = 'Invalid frequency at row 2 — hapus baris itu, atau awali dengan tanda bintang (*)'
const FOUR_VALUES = 'Malformed row at row 1: expected "frequency magnitude [phase]" (2 or 3 values), got 4'

// "20,5 85,5" splits into four values and fails on the count. "100 85,5" splits into three, passes
// the count, and fails only when 85,5 is read with its comma kept.
test.each([
  ['20 85 1 2', FOUR_VALUES],
  ['20,5 85,5', FOUR_VALUES],
  ['100 85,5', 'Invalid magnitude value at row 1'],
  ['100,5\t85', 'Invalid frequency at row 1'],
  ['*\n"Freq."\tSPL\tPhase\n20 85 0', WORDS],
  ['*\nFreq (Hz)  SPL (dB)\n20 85', WORDS],
  ['20 85 deg', 'Invalid phase at row 1'],
  ['* only', 'Empty .frd/.txt measurement — no data rows found'],
])('the export %j is refused', (text, message) => {
  expect(() => parseFrdOrRewTxt(text)).toThrow(new Error(message))
})

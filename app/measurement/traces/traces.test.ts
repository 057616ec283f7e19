/*
 * Checks the rules that traces and predictions obey when they are aligned, compared, drawn, listed
 * and read from a file. The tests share one prediction with two points and spread it into a new
 * object where they need a variant, so none may change it. Traces are made per test, with empty
 * curves where just delays or times count. Expected rows and texts are written out in full, so a
 * changed order, word or tab makes a test fail.
 */
import { expect, test } from 'vitest'
import type { ArrayTrace } from '../../array/model/array-project'
import { equalisedCopy } from '../eq/chain-response'
import { firstSettings } from '../eq/settings'
import { alignedCopy } from '../xover/band-sum'
import { alignmentRows, alignmentSummary, polarityWord } from './alignment'
import { getTraceRegistry, meanDifferenceDb, typedPoint } from './comparison'
import { exampleTrace } from './example-trace'
import { drawnLevels, predictedPoint, traceOfPrediction } from './trace'
import { readTraceFile } from './trace-file'

/**
 * The offset of 12 dB is there to be left out: an import that took it in would give 102 and 112
 * instead of 90 and 100.
 */
const prediction: ArrayTrace = {
  id: 1,
  label: 'Depan',
  micName: 'FOH',
  pt: [0, 1.2, 8],
  freqs: [100, 1000],
  curve: [90, 100],
  kind: 'predicted',
  savedAt: 5,
  color: '',
  visible: true,
  offset: 12,
}
const arrivals = (...delays: number[]) =>
  delays.map((delayMs, i) => exampleTrace({ id: i + 1, freqs: [], delayMs }))

test('the reference is the pinned trace while that is included, else the first of the latest', () => {
  const traces = arrivals(1, 3.5, 2, 3.5)
  const suggested = (pinned: number | null) => alignmentRows(traces, pinned, 25).map(row => row.suggestedMs)
  // The latest arrival is 3.5 ms, and the first of the two equals is the reference, with null. The
  // others wait for it: 3.5 − 1 = 2.5, 3.5 − 2 = 1.5, and 0 for the second 3.5.
  expect(suggested(null)).toEqual([2.5, null, 1.5, 0])
  expect(suggested(1)).toEqual([null, -2.5, -1, -2.5])
  traces[0].alignInclude = false
  expect(suggested(1)).toEqual([null, null, 1.5, 0])
})

test("a subwoofer's row holds nothing of the top before it, also once it was aligned; a prediction's none", () => {
  const [top, fill] = arrivals(25.28, 20)
  // The sub repeats the top's 25.28 ms without an arrival of its own. So even pinned it is no
  // reference, the top takes over, and the fill gets 25.28 − 20 = 5.28.
  const sub = exampleTrace({ id: 3, label: 'Sub', freqs: [], delayMs: 25.28, arrivalUnknown: true })
  const aligned = { id: 4, ...alignedCopy({ trace: sub, delayMs: 3.75, flipped: true }) }
  const prediction = exampleTrace({ id: 5, freqs: [], kind: 'predicted-imported' })
  const rows = alignmentRows([sub, aligned, top, fill, prediction], sub.id, 25)
  expect(rows.map(({ suggestedMs }) => suggestedMs)).toEqual([null, null, null, expect.closeTo(5.28), null])
  expect(rows[2].isReference).toBe(true)
  expect(alignmentSummary(rows, '', 25).split('\n').slice(2, 4)).toEqual([
    'tidak\t\tSub\t—\t—\t—\t',
    "tidak\t\tSub · XOVER'd\t—\t—\t—\t",
  ])
})

test('the summary is a table with tabs, at the present temperature', () => {
  const traces = arrivals(10, 8.75, 1)
  Object.assign(traces[2], { alignInclude: false, polarity: 'inverted' })
  // Distances follow the 20 °C passed in: 8.75 ms at 343.4 m/s is 3.00 m. The suggestion is 10 −
  // 8.75 = 1.25 ms; the excluded trace gets none.
  expect(alignmentSummary(alignmentRows(traces, null, 20), 'Posisi 2', 20).split('\n')).toEqual([
    'Alignment — posisi mic: Posisi 2, suhu 20°C, 343.4 m/s',
    'Hitung\tAcuan\tTrace\tDelay\tJarak\tPolaritas\tSaran delay',
    'ya\tACUAN\tTop\t10.00ms\t3.43m\tNormal\t',
    'ya\t\tTop\t8.75ms\t3.00m\tNormal\t+1.25ms',
    'tidak\t\tTop\t1.00ms\t0.34m\tTERBALIK\t',
  ])
})

test.each([
  ['normal', 'Normal'],
  ['inverted', 'TERBALIK'],
  ['unknown', '—'],
  [undefined, 'Normal'],
])(
  'a trace that was stored with the polarity %s tells %s, and its flipped copy the opposite',
  (polarity, told) => {
    // JSON.stringify leaves out a key that is undefined, so the last case reads a file without a
    // polarity, which counts as normal.
    const [stored] = readTraceFile(JSON.stringify([{ ...exampleTrace(), polarity }]))
    const trace = { id: 1, ...stored }
    const flipped = { id: 2, ...alignedCopy({ trace, delayMs: 0, flipped: true }) }
    const opposites: Record<string, string> = { Normal: 'TERBALIK', TERBALIK: 'Normal' }
    expect([trace, flipped].map(polarityWord)).toEqual([told, opposites[told] ?? told])
  },
)

// 310 Hz pairs with 100 Hz, 91 − 90 = 1, and 320 Hz with 1 kHz, 103 − 100 = 3, so the mean is 2.
// The points at 0 and 22000 Hz don't count; with no point left the result is NaN.
test('a comparison pairs by pitch, over the audible points, without the offset of the display', () => {
  // 320 Hz is nearer to 1 kHz than to 100 Hz.
  expect(meanDifferenceDb(prediction, { freqs: [0, 310, 320, 22_000], magDb: [0, 91, 103, 0] })).toBe(2)
  expect(meanDifferenceDb(prediction, { freqs: [10], magDb: [0] })).toBeNaN()
  expect(traceOfPrediction(prediction)).toMatchObject({ magDb: [90, 100], kind: 'predicted-imported' })
  expect(typedPoint(traceOfPrediction(prediction))).toEqual([0, 1.2, 8])
  expect(typedPoint({ micPosM: { x: 1, y: null, z: 0 } })).toBeNull()
})

test('a prediction is drawn around its median, its copies too, and keeps its levels', () => {
  const imported = {
    id: 1,
    ...traceOfPrediction({ ...prediction, freqs: [100, 200, 400], curve: [145, 111, 120] }),
  }
  const copy = equalisedCopy({ ...imported }, [], firstSettings(), 48_000)
  for (const trace of [imported, copy]) {
    // Sorted, the levels are 111, 120 and 145. The median 120 is taken off each.
    expect(drawnLevels(trace)).toEqual([25, -9, 0])
    expect(trace.magDb).toEqual([145, 111, 120])
  }
  expect(drawnLevels(exampleTrace({ freqs: [100], magDb: [-7] }))).toEqual([-7])
})

test('a comparison passes over the points at which the prediction has no level, also once it was stored', () => {
  const silent = { ...prediction, curve: [-Infinity, 100] }
  // JSON has no -Infinity and writes null, so both forms are tried. Either way 1 kHz alone counts:
  // 103 − 100 = 3.
  for (const each of [silent, JSON.parse(JSON.stringify(silent))]) {
    expect(meanDifferenceDb(each, { freqs: [100, 1000], magDb: [91, 103] })).toBe(3)
  }
})

test.each(['"FOH"', '{"x":1}', '[1,2]', '[1,null,3]', 'null'])('%s in a design file is no point', pt => {
  const odd = { ...prediction, pt: JSON.parse(pt) }
  expect([predictedPoint(odd), traceOfPrediction(odd).micPosM]).toEqual([null, null])
})

test('the registry has the newest first and those without a time last', () => {
  const traces = [undefined, 5, 9].map(savedAt => exampleTrace({ freqs: [], label: `${savedAt}`, savedAt }))
  // Where both have the time 5, the prediction comes before the trace.
  expect(getTraceRegistry([prediction], traces).map(({ label }) => label)).toEqual([
    '9',
    'Depan',
    '5',
    'undefined',
  ])
})

test('a trace file gives what it can, and nothing in it poses as a prediction', () => {
  const curves = { freqs: [100], magDb: [1], phaseDeg: [2] }
  // Among these are a coherence whose length differs from that of freqs, hRe without hIm, and a
  // time beyond what Date can hold. Each wrong field gets a neutral value or is dropped.
  const wrong = {
    label: 7,
    coherence: [],
    delayMs: '3',
    hRe: [1],
    kind: 'predicted',
    micPosM: { x: 1, y: 'a' },
    savedAt: 1e99,
  }
  const entries = [
    null,
    [],
    { ...curves, magDb: [1, 2] },
    { ...curves, phaseDeg: [null] },
    { ...curves, ...wrong, note: 'kept' },
  ]
  expect(readTraceFile(JSON.stringify(entries))).toEqual([
    {
      ...curves,
      note: 'kept',
      label: '',
      micLabel: '',
      coherence: [1],
      delayMs: 0,
      polarity: 'normal',
      distanceM: 0,
      alignInclude: true,
      kind: 'measured',
      micPosM: { x: 1, y: null, z: null },
    },
  ])
  expect(() => readTraceFile('{')).toThrow('bukan JSON')
  // The bare curves would do as an entry, but a file has to be a list.
  for (const traceless of [curves, [], [null]])
    expect(() => readTraceFile(JSON.stringify(traceless))).toThrow('tidak berisi trace')
})

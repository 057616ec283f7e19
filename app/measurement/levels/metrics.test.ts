import { expect, test } from 'vitest'
import { blockLevelsAt, LEVEL_WINDOW } from '../dsp/block-levels'
import { append } from '../dsp/running-estimate'
import {
  advanceLevels,
  computeSplMetric,
  emptyLevels,
  leqOf,
  type MetricCode,
  restartMetrics,
} from './metrics'

const RATE = 48_000
const BLOCK = LEVEL_WINDOW / 4
/** A tone of 0 dBFS mean square reads 120 dB SPL. */
const microphone = () => ({ ...emptyLevels(), calOffsetDb: 120, calibrated: true })
const blockLevels = blockLevelsAt(RATE)

/** Plays a tone at one dB SPL after the other: by default of 1 kHz, whose A, C and Z levels are equal. */
function hear(
  mic: ReturnType<typeof microphone>,
  passages: [seconds: number, db: number][],
  startMs = 0,
  hertz = 1000,
): number {
  const window = new Float32Array(LEVEL_WINDOW)
  let frame = 0
  for (const [seconds, db] of passages) {
    const size = Math.SQRT2 * 10 ** ((db - 120) / 20)
    for (const end = frame + seconds * RATE; frame < end; frame += BLOCK) {
      const block = new Float32Array(BLOCK).map(
        (_, i) => size * Math.sin((2 * Math.PI * hertz * (frame + i)) / RATE),
      )
      append(window, block)
      const endMs = startMs + (1000 * (frame + BLOCK)) / RATE
      advanceLevels(mic, {
        endMs,
        seconds: BLOCK / RATE,
        levels: blockLevels(window),
        peak: Math.max(...block),
      })
    }
  }
  return startMs + (1000 * frame) / RATE
}

const near = (db: number) => expect.closeTo(db, 1)

test('a loud passage counts by its time, and leaves its maxima', () => {
  const mic = microphone()
  const read = (...codes: MetricCode[]) => codes.map(code => computeSplMetric(mic, code))
  const endMs = hear(mic, [
    [5, 80],
    [6, 105],
    [5, 80],
  ])
  // 10·log10((6 · 10^10.5 + 10 · 10^8) / 16)
  for (const { val } of read('LAeq1m', 'LAeq15m', 'LCeq15m')) expect(val).toBeCloseTo(100.76, 1)
  expect(read('LAfast', 'LAmax', 'RMS', 'Peak')).toEqual([
    ...Array(3).fill({ val: near(80), max: near(105) }),
    { val: near(83.01), max: near(108.01) },
  ])

  // Out of the short window, and still in the long one: 6 s of 105 dB in 77 s.
  hear(mic, [[61, 80]], endMs)
  expect(read('LAeq1m', 'LAeq15m').map(({ val }) => val)).toEqual([near(80), near(94.08)])
  restartMetrics(mic)
  expect(read('LAeq15m', 'LAmax')).toEqual(Array(2).fill({ val: near(80), max: near(80) }))
  // The sidebar's Leq is no card's.
  expect(leqOf(mic, 'A', 900) + mic.calOffsetDb).toBeCloseTo(94.08, 1)
})

test('each level has its own weighting, and falls at its own speed', () => {
  const mic = microphone()
  const read = (...codes: MetricCode[]) => codes.map(code => computeSplMetric(mic, code).val)
  // The band of 125 Hz, where IEC 61672 has A at −16.1 dB and C at −0.2 dB.
  const endMs = hear(mic, [[10, 100]], 0, 10 ** 2.1)
  expect(read('LAfast', 'LAslow', 'LAmax', 'LAeq1m', 'LAeq5m', 'LAeq15m')).toEqual(Array(6).fill(near(83.9)))
  expect(read('LCfast', 'LCeq1m', 'LCeq15m', 'LZfast')).toEqual([...Array(3).fill(near(99.8)), near(100)])

  const speeds = ['LAfast', 'LCfast', 'LZfast', 'LAslow'] as const
  const before = read(...speeds)
  const seconds = (hear(mic, [[1, Number.NEGATIVE_INFINITY]], endMs) - endMs) / 1000
  const fallen = read(...speeds).map((db, i) => (before[i] - db) / seconds)
  // In its time constant, 125 ms or 1 s, a power falls to 1/e, which is 4.343 dB.
  expect(fallen).toEqual([...Array(3).fill(near(4.343 / 0.125)), near(4.343)])
})

test('what is heard first is no maximum of a mean, neither at first, nor after a reset, nor after a gap', () => {
  const mic = microphone()
  const maxima = () => (['LAeq1m', 'LAslow'] as const).map(code => computeSplMetric(mic, code).max)
  const loudThenTrue: [number, number][] = [
    [0.1, 104],
    [58, 90],
  ]
  let endMs = hear(mic, loudThenTrue, 700_000)
  // The minute isn't full, and its maximum is the value.
  expect(maxima()[0]).toBe(computeSplMetric(mic, 'LAeq1m').val)
  endMs = hear(mic, [[3, 90]], endMs)
  // 10·log10((0.1 · 10^10.4 + 59.9 · 10^9) / 60)
  const heldMaxima = [near(90.2), expect.closeTo(90, 0)]
  expect(maxima()).toEqual(heldMaxima)

  restartMetrics(mic)
  endMs = hear(mic, [...loudThenTrue, [3, 90], [61, 80]], endMs)
  expect(maxima()).toEqual(heldMaxima)
  expect(computeSplMetric(mic, 'LAeq1m').val).toBeCloseTo(80, 1)

  hear(mic, loudThenTrue, endMs + 300_000)
  expect(maxima()[0]).toEqual(heldMaxima[0])
})

test.each([
  // Half of the time at 100 dB, and the windows that reach back into it: 9.5 blocks of 16.
  { quietSeconds: 0.34, rms: 97.74, peak: 103.01 },
  { quietSeconds: 0.9, rms: 70, peak: 73.01 },
])('RMS and Peak look back 0.7 s: $quietSeconds s after a loud passage', ({ quietSeconds, rms, peak }) => {
  const mic = microphone()
  hear(mic, [
    [2, 100],
    [quietSeconds, 70],
  ])
  const read = (['RMS', 'Peak'] as const).map(code => computeSplMetric(mic, code).val)
  expect(read).toEqual([near(rms), near(peak)])
})

test('silence has its floors', () => {
  const silent = { ...emptyLevels(), calOffsetDb: 0, calibrated: false }
  const codes: MetricCode[] = ['LAfast', 'LCeq1m', 'Peak', 'RMS', 'PeakHz']
  expect(codes.map(code => computeSplMetric(silent, code).val)).toEqual([-200, -200, -180, -180, 0])
})

test.each([0, 700, 2047])('a click counts once wherever in its block it falls: at sample %d', at => {
  const window = new Float32Array(LEVEL_WINDOW)
  let energy = 0
  for (let block = 0; block < 4; block++) {
    append(window, new Float32Array(BLOCK).fill(block === 0 ? 1 : 0, at, at + 1))
    energy += BLOCK * 10 ** (blockLevels(window).Z / 10)
  }
  expect(energy).toBeCloseTo(1, 2)
})

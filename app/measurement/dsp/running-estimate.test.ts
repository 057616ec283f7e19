/*
 * Runs known pairs of signals block by block through the running transfer function and checks the
 * readings it leaves behind. Where a reading is checked by value, the microphone signal is made
 * from the same noise `ref` by a filter or a delay, so the right answer is known beforehand.
 * `feed` changes the estimate it is given and hands it back, so a test can go on where an earlier
 * call stopped.
 */
import { expect, test } from 'vitest'
import { mean } from '../../../core/numbers'
import { cascadeResponseAt, type EqFilter } from '../../../core/signal/filter-response'
import { phaseOfDelay, wrapBelow180 } from '../../../core/signal/phase'
import { delayed, filtered, noise } from './example-signals'
import { emptyEstimate, feedEstimate, type RunningEstimate } from './running-estimate'

const RATE = 44_100
const BLOCK = 2048
const ref = noise(60 * BLOCK)
/**
 * 4096 is the estimate's window, so bins lie 10.77 Hz apart and bin 186, at 2003 Hz, sits almost
 * on the 2000 Hz peak tested below.
 */
const hertzOf = (bin: number) => (bin * RATE) / 4096

function feed(estimate: RunningEstimate, mic: Float32Array, delayMs = 0, from = 0, to = 60, tauSeconds = 2) {
  for (let at = from * BLOCK; at < to * BLOCK; at += BLOCK) {
    const block = { ref: ref.subarray(at, at + BLOCK), mic: mic.subarray(at, at + BLOCK) }
    feedEstimate(estimate, block, { sampleRate: RATE, tauSeconds, delayMs })
  }
  return estimate
}

test('the estimate agrees with the response of a known filter', () => {
  const filters: EqFilter[] = [{ type: 'peaking', freq: 2000, gainDb: 9, q: 1, bypass: false }]
  const mic = filtered(ref, filters, RATE)
  const { magDb, phaseDeg, coherence } = feed(emptyEstimate(RATE), mic).tfLastRead!
  for (const bin of [10, 120, 186, 300, 1500]) {
    const { db, deg } = cascadeResponseAt(filters, hertzOf(bin), RATE)
    expect(Math.abs(magDb[bin] - db)).toBeLessThan(0.1)
    expect(Math.abs(phaseDeg[bin] - deg)).toBeLessThan(1)
    expect(coherence[bin]).toBeGreaterThan(0.99)
  }
})

// 20 000 samples are 454 ms, still within the longest shift of 22 050. At −700 the microphone is
// the earlier signal and is the one held back.
test.each([1286, -700, 20_000])(
  'told of its delay of %d samples, it loses nothing and keeps it in the phase',
  lag => {
    const mic = delayed(ref, lag, 0.5)
    const delayMs = (1000 * lag) / RATE
    // Stops two blocks early: a microphone 700 samples ahead needs `ref` from beyond the last
    // block fed.
    const estimate = feed(emptyEstimate(RATE), mic, delayMs, 0, 58)
    const { magDb, phaseDeg, coherence } = estimate.tfLastRead!
    for (const bin of [7, 100, 1801]) {
      expect(magDb[bin]).toBeCloseTo(-6.02, 1)
      expect(coherence[bin]).toBeCloseTo(1)
      expect(wrapBelow180(phaseDeg[bin] - phaseOfDelay(hertzOf(bin), delayMs))).toBeCloseTo(0)
    }
    expect(estimate.tfLastRaw?.ref.at(-1)).toBe(ref[58 * BLOCK - 1])
    expect(estimate.tfLastRaw?.mic.at(-1)).toBe(mic[58 * BLOCK - 1])
  },
)

test('averages of two shifts are never mixed', () => {
  const mic = delayed(ref, 1323)
  const estimate = feed(emptyEstimate(RATE), mic, 0, 1, 59)
  expect(mean([...estimate.tfLastRead!.magDb])).toBeLessThan(-4)
  // The shift goes from 0 to 1323 samples, which starts the averages anew, so this one block
  // counts whole. Folded into the old ones it would weigh 1 − e^(−0.0464/2), about 2 %.
  feed(estimate, mic, 30, 59, 60)
  expect(estimate.tfLastRead?.magDb[100]).toBeCloseTo(0)
})

test('it waits for a whole window, freezes on a silent microphone and clears on a silent REF', () => {
  const estimate = emptyEstimate(RATE)
  expect(feed(estimate, ref, 0, 0, 1).tfLastRead).toBeNull()
  const reading = feed(estimate, ref, 0, 1, 2).tfLastRead
  expect(reading).not.toBeNull()
  const silence = new Float32Array(BLOCK)
  const settings = { sampleRate: RATE, tauSeconds: 1, delayMs: 0 }
  feedEstimate(estimate, { ref: silence, mic: silence }, settings)
  // The microphone is tested first, so when both are silent the reading stays.
  expect([estimate.tfLastRead, estimate.tfLastRaw]).toEqual([reading, null])
  feedEstimate(estimate, { ref: silence, mic: noise(BLOCK) }, settings)
  expect([estimate.tfLastRead, estimate.tfLastRaw]).toEqual([null, null])
})

test('after a pause in REF, what it held before is not compared with the room', () => {
  const [lag, delayMs] = [4410, 100]
  const estimate = feed(emptyEstimate(RATE), delayed(ref, lag), delayMs, 0, 20)
  const room = noise(ref.length, 7).map(sample => sample / 1000)
  const pause = { ref: new Float32Array(BLOCK), mic: room.subarray(0, BLOCK) }
  feedEstimate(estimate, pause, { sampleRate: RATE, tauSeconds: 2, delayMs })
  const heardAnew = delayed(ref, lag).map((sample, i) => (i < 30 * BLOCK + lag ? room[i] : sample))
  // The pause emptied the history and a reading needs 4096 + 4410 = 8506 samples, so the fifth of
  // these six blocks gives the first one.
  expect(mean([...feed(estimate, heardAnew, delayMs, 30, 36).tfLastRead!.magDb])).toBeCloseTo(0, 1)
})

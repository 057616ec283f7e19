import { expect, test } from 'vitest'
import { linkwitzRiley } from '../traces/example-trace'
import { filtered, heardInARoom, noise } from './example-signals'
import { findArrival } from './gcc-phat'

/** What a microphone slot keeps: half a second and a window. */
const played = (sampleRate: number) => noise(4096 + sampleRate / 2)
const found = (ref: Float32Array, mic: Float32Array, sampleRate: number) =>
  findArrival(ref, mic, Math.round(0.051 * sampleRate))

test.each([44_100, 48_000, 96_000])(
  'at %d Hz a top is found in a room up to ±50 ms, and not beyond',
  rate => {
    const ref = played(rate)
    const top = filtered(ref, linkwitzRiley('highpass'), rate)
    for (const [seed, delayMs] of [-50, -20, 0, 26.2, 48, 50].entries()) {
      for (const [polarity, gain] of [
        ['normal', 1],
        ['inverted', -0.1],
      ] as const) {
        const mic = heardInARoom(top, rate, delayMs, 10 * seed + 3).map(sample => gain * sample)
        const arrival = found(ref, mic, rate)
        expect((1000 * arrival!.delaySamples) / rate).toBeCloseTo(delayMs, 1)
        expect(arrival!.polarity).toBe(polarity)
      }
    }
    for (const delayMs of [-60, 60]) expect(found(ref, heardInARoom(top, rate, delayMs), rate)).toBeNull()
  },
)

test('a subwoofer, a tone, another sound and silence have no arrival that stands out', () => {
  const rate = 48_000
  const ref = played(rate)
  for (let seed = 1; seed <= 5; seed++) {
    const sub = filtered(ref, linkwitzRiley('lowpass'), rate)
    expect(found(ref, heardInARoom(sub, rate, 23.4, seed), rate)).toBeNull()
    expect(found(ref, noise(ref.length, 7919 * seed), rate)).toBeNull()
  }
  const tone = ref.map((_, i) => Math.sin((2000 * Math.PI * i) / rate))
  expect(found(tone.subarray(960), tone.subarray(0, -960), rate)).toBeNull()
  expect(found(ref, new Float32Array(ref.length), rate)).toBeNull()
})

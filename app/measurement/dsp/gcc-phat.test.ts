/*
 * Checks findArrival on sounds whose delay and direction are known beforehand. Seeded noise gets a
 * loudspeaker's filters or phase, passes through heardInARoom and is searched for against the
 * untouched noise. That room adds a reflection 1.6 ms later at 1.1 times the direct sound, so an
 * answer taken from the strongest peak would come out late. Silence, unrelated noise and a steady
 * tone must give null instead of a guess.
 */
import { expect, test } from 'vitest'
import { ifftInPlace } from '../../../core/signal/fft'
import { linkwitzRiley } from '../traces/example-trace'
import { filtered, heardInARoom, noise } from './example-signals'
import { findArrival } from './gcc-phat'
import { fft } from './transform'

/** What a microphone slot keeps: half a second and a window. */
const played = (sampleRate: number) => noise(4096 + sampleRate / 2)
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
        const arrival = findArrival(ref, mic, rate)
        // Within 0.05 ms, some 2 samples at 44.1 kHz: 26.2 ms is 1155.42 samples there, which
        // heardInARoom rounds to 1155.
        expect((1000 * arrival!.delaySamples) / rate).toBeCloseTo(delayMs, 1)
        expect(arrival!.polarity).toBe(polarity)
      }
    }
    // The search reaches 51 ms. At −60 ms the strongest lag lies before it, which must give null
    // although reflections fall inside; at 60 ms the direct sound lies past its end.
    for (const delayMs of [-60, 60])
      expect(findArrival(ref, heardInARoom(top, rate, delayMs), rate)).toBeNull()
  },
)

test('a subwoofer, a tone, another sound and silence have no arrival that stands out', () => {
  const rate = 48_000
  const ref = played(rate)
  for (let seed = 1; seed <= 5; seed++) {
    const sub = filtered(ref, linkwitzRiley('lowpass'), rate)
    expect(findArrival(ref, heardInARoom(sub, rate, 23.4, seed), rate)).toBeNull()
    expect(findArrival(ref, noise(ref.length, 7919 * seed), rate)).toBeNull()
  }
  // The period of 1 kHz is 48 samples, so the shift of 960 below is 20 whole periods: delays 48
  // samples apart fit equally well.
  const tone = ref.map((_, i) => Math.sin((2000 * Math.PI * i) / rate))
  expect(findArrival(tone.subarray(960), tone.subarray(0, -960), rate)).toBeNull()
  // The correlation is zero throughout, and the least size of 1e-12 keeps its first lag from
  // passing as a peak.
  expect(findArrival(ref, new Float32Array(ref.length), rate)).toBeNull()
})

test('beyond 50 ms the search looks around a rough delay, before and after', () => {
  const rate = 48_000
  const ref = played(rate)
  const top = filtered(ref, linkwitzRiley('highpass'), rate)
  for (const delayMs of [-87.5, 87.5, 290]) {
    const mic = heardInARoom(top, rate, delayMs)
    for (const offMs of [-40, 40]) {
      // For 87.5 ms looked for 40 ms too early, the microphone's block starts 2280 samples in, at
      // 47.5 ms. The peak then lies at 40 ms, and the two are added.
      const arrival = findArrival(ref, mic, rate, Math.round(((delayMs + offMs) * rate) / 1000))
      expect((1000 * arrival!.delaySamples) / rate).toBeCloseTo(delayMs, 1)
      expect(arrival!.polarity).toBe('normal')
    }
  }
})

/** The phase that a crossover leaves in the sum of its two sides, whose level is flat; `w` is 1 at its frequency. */
const CROSSOVERS = {
  '12 dB/octave, its tweeter reversed': (w: number) => -2 * Math.atan(w),
  '18 dB/octave': (w: number) => -Math.atan(w) - Math.atan2(w, 1 - w * w) - Math.atan(w ** 3),
  '24 dB/octave': (w: number) => -2 * Math.atan2(Math.SQRT2 * w, 1 - w * w),
}

/** A circular signal after a loudspeaker that turns the phase, and `lateSeconds` of air. */
function turned(signal: Float32Array, rate: number, phaseAt: (hertz: number) => number, lateSeconds: number) {
  const { re, im } = fft(signal)
  const size = signal.length
  // 0 Hz keeps its single weight, having no negative twin; the bin at half the rate is cleared
  // with the upper half.
  for (let k = 1; k < size / 2; k++) {
    const hertz = (k * rate) / size
    const angle = phaseAt(hertz) - 2 * Math.PI * hertz * lateSeconds
    const [cos, sin] = [2 * Math.cos(angle), 2 * Math.sin(angle)]
    ;[re[k], im[k]] = [re[k] * cos - im[k] * sin, re[k] * sin + im[k] * cos]
  }
  // Twice the positive frequencies alone: the real part is the signal.
  re.fill(0, size / 2)
  im.fill(0, size / 2)
  ifftInPlace(re, im)
  return Float32Array.from(re)
}

test.each<[string, [keyof typeof CROSSOVERS, number][], number]>([
  ['one driver', [], 1],
  ...Object.keys(CROSSOVERS).flatMap(slope =>
    [1250, 2200].map((hertz): [string, [keyof typeof CROSSOVERS, number][], number] => [
      `two ways, ${slope}, at ${hertz} Hz`,
      [[slope as keyof typeof CROSSOVERS, hertz]],
      1,
    ]),
  ),
  [
    'three ways',
    [
      ['24 dB/octave', 300],
      ['24 dB/octave', 2500],
    ],
    0.6,
  ],
  // A crossover where the push is taken: no telling, but never the opposite.
  ...[700, 800, 950].map((hertz): [string, [keyof typeof CROSSOVERS, number][], number] => [
    `two ways at ${hertz} Hz`,
    [['24 dB/octave', hertz]],
    0,
  ]),
])('%s: every 3 mm the polarity is the same', (_, crossovers, leastTold) => {
  const rate = 48_000
  const signal = noise(32_768)
  const phaseAt = (hertz: number) =>
    crossovers.reduce((sum, [slope, at]) => sum + CROSSOVERS[slope](hertz / at), 0)
  const told = Array.from({ length: 16 }, (_, step) => {
    // 3 mm of air are 0.42 samples at 48 kHz, so the peak wanders between samples. Only a phase
    // can delay by that: heardInARoom rounds to whole ones.
    const sound = turned(signal, rate, phaseAt, (0.003 * step) / 343)
    const isInverted = step % 2 === 1
    const mic = heardInARoom(sound, rate, 9, step + 1).map(sample => (isInverted ? -sample : sample))
    const polarity = findArrival(signal, mic, rate)?.polarity
    if (polarity === 'unknown') return polarity
    return (polarity === 'inverted') === isInverted ? 'right' : 'wrong'
  })
  expect(told).not.toContain('wrong')
  // An unknown polarity counts against this share alone. Of 16 steps, 0.6 asks for 10, as 9 fall
  // short of 9.6.
  expect(told.filter(answer => answer === 'right').length).toBeGreaterThanOrEqual(leastTold * told.length)
})

/*
 * Checks the way of a host's samples from base64 through the rings and out again. Blocks are
 * decoded or made by hand, written at some ratio of rates and read back as plain arrays. The
 * rings' positions matter as much as the samples, as all channels share them.
 */
import { expect, test } from 'vitest'
import { decodePcm, makePcmRings, readRings, writeRings } from './pcm-rings'

const base64 = (...words: number[]) => Buffer.from(Int16Array.from(words).buffer).toString('base64')
const plain = (block: Float32Array[] | null) => block?.map(samples => [...samples])

// Five words make two frames of two channels; the fifth is left out. 16 384 / 32 768 gives 0.5.
test('a block is signed, interleaved and read in whole frames', () => {
  expect(plain(decodePcm(base64(16_384, -32_768, -8192, 0, 1), 2))).toEqual([
    [0.5, -0.25],
    [-1, 0],
  ])
  expect([decodePcm(base64(1), 2), decodePcm('%%', 1)]).toEqual([null, null])
})

test.each([
  [44_100, 48_000],
  [48_000, 44_100],
  [96_000, 44_100],
])(
  'from %d to %d Hz every tone keeps its level, in blocks of any size, and what is too high goes',
  (from, to) => {
    // One second of a tone, in dB against a full sine, whose mean square is ½. Blocks of 997
    // rarely fill whole samples at the new rate, so `write` meets `to` only if the rest is carried
    // over. The ends are cut off, where the resampler lacks neighbours.
    const levelOf = (hertz: number) => {
      const rings = makePcmRings(1, to)
      const tone = Float32Array.from({ length: from }, (_, i) => Math.sin((2 * Math.PI * hertz * i) / from))
      for (let at = 0; at < from; at += 997) writeRings(rings, [tone.subarray(at, at + 997)], to / from)
      expect(rings.write).toBe(to)
      const [heard] = readRings(rings, [0], to)
      const middle = heard.subarray(1000, -1000)
      return 10 * Math.log10((2 * middle.reduce((sum, value) => sum + value * value, 0)) / middle.length)
    }
    for (const hertz of [20, 1000, 10_000, 18_000]) expect(levelOf(hertz), `${hertz} Hz`).toBeCloseTo(0, 1)
    if (from > 2 * 30_000) expect(levelOf(30_000)).toBeLessThan(-70)
  },
)

test('muted, unchosen and missing channels advance with the others', () => {
  const rings = makePcmRings(3, 48_000)
  writeRings(rings, [Float32Array.of(1, 2, 3), undefined, Float32Array.of(7, 8, 9)], 1)
  expect(plain(readRings(rings, [0, null], 2))).toEqual([
    [1, 2],
    [0, 0],
  ])
  expect(plain(readRings(rings, [0, 2], 1))).toEqual([[3], [9]])
  writeRings(
    rings,
    [4, 5, 6].map(value => Float32Array.of(value)),
    1,
  )
  expect(plain(readRings(rings, [0, 1], 1))).toEqual([[4], [5]])
})

// The ring holds 32 768 samples here, more than 2 s at 8000 Hz, so 32 770 push out the first two.
test('full rings drop their oldest samples', () => {
  const rings = makePcmRings(1, 8000)
  writeRings(rings, [new Float32Array(32_770).map((_, i) => i)], 1)
  expect(plain(readRings(rings, [0], 2))).toEqual([[2, 3]])
})

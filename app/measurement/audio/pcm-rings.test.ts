import { expect, test } from 'vitest'
import { decodePcm, makePcmRings, readRings, writeRings } from './pcm-rings'

const base64 = (...words: number[]) => Buffer.from(Int16Array.from(words).buffer).toString('base64')
const plain = (block: Float32Array[] | null) => block?.map(samples => [...samples])

test('a block is signed, interleaved and read in whole frames', () => {
  expect(plain(decodePcm(base64(16_384, -32_768, -8192, 0, 1), 2))).toEqual([
    [0.5, -0.25],
    [-1, 0],
  ])
  expect([decodePcm(base64(1), 2), decodePcm('%%', 1)]).toEqual([null, null])
})

test('a block is resampled to the rate of the rings', () => {
  const rings = makePcmRings(1, 48_000)
  writeRings(rings, [Float32Array.of(0, 1)], 2)
  expect(plain(readRings(rings, [0], 4))).toEqual([[0, 0.5, 1, 1]])
  writeRings(rings, [new Float32Array(4410)], 48_000 / 44_100)
  expect(rings.write - rings.read).toBe(4800)
})

test('blocks of any size add up to the sound that they are', () => {
  const ratio = 44_100 / 48_000
  const rings = makePcmRings(1, 44_100)
  const ramp = Float32Array.from({ length: 48_000 }, (_, i) => i)
  for (let at = 0; at < ramp.length; at += 1000) writeRings(rings, [ramp.subarray(at, at + 1000)], ratio)
  expect(rings.write).toBe(44_100)
  const errors = readRings(rings, [0], 44_100)[0].map((value, i) => Math.abs(value - i / ratio))
  expect(Math.max(...errors)).toBeLessThan(1.1)
})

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

test('full rings drop their oldest samples', () => {
  const rings = makePcmRings(1, 8000)
  writeRings(rings, [new Float32Array(32_770).map((_, i) => i)], 1)
  expect(plain(readRings(rings, [0], 2))).toEqual([[2, 3]])
})

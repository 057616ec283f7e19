/*
 * Checks the walk along a chain, in which each segment's end becomes the next one's start, and the
 * fallbacks for sizes that are missing or too small. The two factories cast their result, so a
 * case names just the fields it is about.
 */
import { expect, test } from 'vitest'
import type { NetworkSegment } from '../../contract/network-segment'
import { computeSegmentChainGeometry, segmentDirection } from './segment-chain'

const duct = (fields: object = {}) => ({ type: 'duct', length: 300, ...fields }) as NetworkSegment
const chamber = (fields: object = {}) => ({ type: 'chamber', ...fields }) as NetworkSegment
const origin = { x: 100, y: 200, z: 0 }

test('a chain runs on from the end of each segment, chambers always straight back', () => {
  // 8 litres make a cube of 200 mm, so the walk goes from (100, 200, 0) to x 400, back to z 200
  // and up to y 1200.
  const chain = [duct({ azimuthDeg: 90 }), chamber({ volume: 8 }), duct({ length: 1000, elevationDeg: 90 })]
  const [side, box, up] = computeSegmentChainGeometry(chain, origin)
  expect(side).toMatchObject({ index: 0, type: 'duct', lengthMm: 300, azimuthDeg: 90, elevationDeg: 0 })
  expect(side.end.x).toBeCloseTo(400)
  expect(side.end.z).toBeCloseTo(0)
  expect(box).toMatchObject({ type: 'chamber', widthMm: 200, depthMm: 200, volumeL: 8, start: side.end })
  expect(box.end.z).toBeCloseTo(200)
  expect(up.end.y).toBeCloseTo(1200)
  expect(computeSegmentChainGeometry(undefined, origin)).toEqual([])
})

// A length of 0 counts as absent and becomes 300, while 0.5 is raised to 1. No volume means 5
// litres, and 0.01 is raised to 0.05. An own size replaces one side of the cube and leaves the
// others at 100.
test.each([
  ['no length', duct({ length: 0 }), { lengthMm: 300, mid: { x: 100, y: 200, z: 150 } }],
  ['a tiny length', duct({ length: 0.5 }), { lengthMm: 1 }],
  ['no volume', chamber(), { widthMm: expect.closeTo(171, 1) }],
  ['a tiny volume', chamber({ volume: 0.01 }), { heightMm: expect.closeTo(36.84, 2) }],
  ['one own size', chamber({ volume: 1, widthMm: 250 }), { widthMm: 250, heightMm: 100, depthMm: 100 }],
])('a segment with %s is walked with a fallback', (_, segment, expected) => {
  expect(computeSegmentChainGeometry([segment], origin)[0]).toMatchObject(expected)
})

test('a direction is a unit vector, straight back without angles', () => {
  expect(segmentDirection()).toEqual({ dx: 0, dy: 0, dz: 1 })
  const { dx, dy, dz } = segmentDirection(35, -20)
  expect(Math.hypot(dx, dy, dz)).toBeCloseTo(1, 12)
  expect(dy).toBeLessThan(0)
})

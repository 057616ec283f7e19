/*
 * Checks the wall lengths of folded duct paths, partly through the cut list and partly on the raw
 * walls. The `duct` helper lets the tests speak in clear heights and converts them to the areas
 * that a segment holds. Simple folds are compared with numbers worked out by hand, a tapering path
 * with a separate construction of its joints, and impossible ducts with the expected refusal.
 */
import { expect, test } from 'vitest'
import type { NetworkSegment } from '../../contract/network-segment'
import { Refusal } from '../refusal'
import { ductCutList } from './duct-cut-list'
import { ductWalls } from './duct-walls'

/**
 * In mm. A clear height of 40 mm gives 40 × 250 / 100 = 100 cm².
 */
const WIDTH = 250

/** @param height clear height in mm where the duct begins and ends */
const duct = (length: number, [start, end]: [number, number], turnAngle = 0): NetworkSegment => ({
  type: 'duct',
  length,
  areaStart: (start * WIDTH) / 100,
  areaEnd: (end * WIDTH) / 100,
  turnAngle,
  fill: 'none',
})
const chamber: NetworkSegment = { type: 'chamber', volume: 10 }

test('a straight duct has two walls alike, a chamber none', () => {
  // The chamber takes a number too, so the duct after it is number 2.
  expect(ductCutList(ductWalls([chamber, duct(600, [40, 40])], WIDTH), WIDTH)).toEqual([
    { name: 'Duct 2', qty: 2, lengthMm: 600, heightStartMm: 40, heightEndMm: 40, note: '250 mm wide' },
  ])
  expect(ductWalls([chamber], WIDTH)).toEqual([])
})

test('a right-angled fold takes half the height off the inner walls and adds it to the outer ones', () => {
  const list = ductCutList(ductWalls([duct(300, [50, 50]), duct(200, [50, 50], 90)], WIDTH), WIDTH)
  expect(list.map(({ name, lengthMm }) => [name, lengthMm])).toEqual([
    ['Duct 1 A', 275],
    ['Duct 1 B', 325],
    ['Duct 2 A', 175],
    ['Duct 2 B', 225],
  ])
  expect(list[0].note).toBe('250 mm wide; end mitred 45°, back 1.00 × thickness shorter')
  expect(list[3].note).toBe('250 mm wide; start mitred 45°, back 1.00 × thickness longer')
})

test('where the path widens at a fold, each wall ends at that of the next duct', () => {
  const chain = [duct(820, [80, 80]), duct(210, [132, 132], 90), duct(780, [192, 192], 90)]
  const lengths = ductWalls(chain, WIDTH).flatMap(({ a, b }) => [a.length, b.length])
  // At a fold, half the neighbour's height counts, not half the duct's own: 820 ∓ 132 / 2, then
  // 210 ∓ (80 + 192) / 2, then 780 ∓ 132 / 2.
  expect(lengths).toEqual([754, 886, 74, 346, 714, 846].map(mm => expect.closeTo(mm)))
})

/**
 * The same path drawn from nothing: the middle line as a walk of complex steps, the joints as the crossings of each
 * duct's own wall lines with the plane that halves the fold.
 */
test('walls of a folded, tapering path meet exactly at its joints', () => {
  // One height per joint, so there is one more than there are ducts.
  const heights = [80, 60, 60, 110]
  const lengths = [310, 270, 420]
  const turns = [0, 64, -37]
  const chain = lengths.map((length, i) => duct(length, [heights[i], heights[i + 1]], turns[i]))

  let heading = 0
  let [x, y] = [0, 0]
  const headings = turns.map(turn => {
    heading += (turn * Math.PI) / 180
    return heading
  })
  const corners = heights.map((height, joint) => {
    // The outer joints have a duct on one side only. Clamping the index makes both headings equal
    // there, which gives a square end.
    const before = headings[Math.max(0, joint - 1)]
    const after = headings[Math.min(headings.length - 1, joint)]
    // The cut through a fold is longer than the duct is high: for 60 mm and 64°, 30 / cos 32° =
    // 35.4 mm to either side.
    const half = height / 2 / Math.cos((after - before) / 2)
    const square = (before + after) / 2 + Math.PI / 2
    const [dx, dy] = [half * Math.cos(square), half * Math.sin(square)]
    const pair = { a: [x + dx, y + dy], b: [x - dx, y - dy] }
    // The walk moves on only after the corners of this joint are fixed. Past the last duct there
    // is no length, so it adds 0.
    x += (lengths[joint] ?? 0) * Math.cos(after)
    y += (lengths[joint] ?? 0) * Math.sin(after)
    return pair
  })

  ductWalls(chain, WIDTH).forEach((walls, i) => {
    for (const side of ['a', 'b'] as const) {
      const [from, to] = [corners[i][side], corners[i + 1][side]]
      expect(walls[side].length).toBeCloseTo(Math.hypot(to[0] - from[0], to[1] - from[1]), 9)
    }
  })
})

// Turning back by 180° would need an endless mitre, so no length is enough. In the last case the
// fold takes 90 / 2 = 45 mm from a wall of 40 mm.
test.each([
  ['no length', [duct(0, [50, 50])], /Duct 1: its length/],
  ['no area', [duct(300, [50, 0])], /Duct 1: its areas/],
  ['a fold back onto itself', [duct(300, [50, 50]), duct(300, [50, 50], 180)], /Duct 1: 300 mm is too short/],
  [
    'a duct shorter than its fold',
    [duct(300, [90, 90]), duct(40, [90, 90], 90)],
    /Duct 2: 40 mm is too short/,
  ],
])('%s is refused with the number of the duct', (_, chain, text) => {
  expect(() => ductWalls(chain, WIDTH)).toThrow(text)
  // The class matters as much as the text, because the cut list route turns nothing but a
  // `Refusal` into a reply.
  expect(() => ductWalls(chain, WIDTH)).toThrow(Refusal)
})

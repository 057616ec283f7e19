/*
 * Checks where labels and captions land on an area of 400 by 300 px, for a text of 100 by 24 px.
 * The helper `at` puts an 18 px box round the label's own handle as well as round the others, so a
 * place pushed back over that handle counts as covering it.
 */
import { expect, test } from 'vitest'
import { placeCaption, placeLabel, pointsAlong } from './label-place'

const area = { width: 400, height: 300 }
const size = { width: 100, height: 24 }
const at = (
  x: number,
  y: number,
  taken: { x: number; y: number }[] = [],
  curve: { x: number; y: number }[] = [],
) => {
  const { left, top } = placeLabel({ x, y }, size, area, {
    boxes: [{ x, y }, ...taken].map(({ x, y }) => ({ left: x - 9, top: y - 9, width: 18, height: 18 })),
    lines: pointsAlong(curve),
  })
  return [left, top]
}

test('a label stands to the right of its handle, at the right edge to the left', () => {
  expect(at(100, 150)).toEqual([112, 136])
  expect(at(395, 150)).toEqual([283, 136])
})

test('a label keeps off another handle', () => {
  expect(at(200, 150, [{ x: 230, y: 150 }])).toEqual([88, 136])
  expect(at(20, 150, [{ x: 40, y: 150 }])).toEqual([14, 162])
})

test('labels and captions keep off a curve, however far apart its corners are', () => {
  const level = [
    { x: 0, y: 150 },
    { x: 400, y: 150 },
  ]
  // Both places beside the handle cross the curve, so the first one below wins: 100 - 6 and 150 +
  // 12.
  expect(at(100, 150, [], level)).toEqual([94, 162])
  const upright = pointsAlong([
    { x: 60, y: 0 },
    { x: 60, y: 300 },
  ])
  const place = placeCaption({ left: 50, top: 100, ...size }, area, { boxes: [], lines: upright })
  expect([place.left, place.top]).toEqual([74, 100])
})

test('a label in a corner stays on the canvas', () => {
  expect(at(2, 2)).toEqual([14, 0])
  expect(at(398, 298)).toEqual([286, 276])
})

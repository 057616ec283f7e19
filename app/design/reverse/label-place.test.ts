import { expect, test } from 'vitest'
import { placeLabel } from './label-place'

const area = { width: 400, height: 300 }
const size = { width: 100, height: 24 }
const at = (x: number, y: number, taken: { x: number; y: number }[] = []) => {
  const { left, top } = placeLabel(
    { x, y },
    size,
    area,
    [{ x, y }, ...taken].map(({ x, y }) => ({ left: x - 9, top: y - 9, width: 18, height: 18 })),
  )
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

test('a label in a corner stays on the canvas', () => {
  expect(at(2, 2)).toEqual([14, 0])
  expect(at(398, 298)).toEqual([286, 276])
})

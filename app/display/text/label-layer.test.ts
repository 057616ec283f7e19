/*
 * Runs `writeApart` on equal boxes on one sheet and compares the y at which each label is finally
 * written.
 */
import { expect, test } from 'vitest'
import type { Rect } from '../../../core/geometry/outline'
import { writeApart } from './label-layer'

const paper = { x: 0, y: 0, w: 400, h: 300 }
const row = (y: number, x = 100): Rect => ({ x, y, w: 60, h: 10 })

// In the third case 62 is free and goes first, so 52 would have to drop to 72; up to 40 is
// shorter.
test.each<[string, Rect[], Rect[], number[]]>([
  ['side by side they stay', [row(50), row(50, 160)], [], [50, 50]],
  ['three in one place stand in three rows', [row(50), row(50), row(50)], [], [50, 60, 40]],
  ['one that gives way leaves a later one its place', [row(50), row(52), row(62)], [], [50, 40, 62]],
  ['under a badge at the top one stays on the paper', [row(2)], [{ x: 90, y: 5, w: 30, h: 24 }], [29]],
  ['without room near it one stays where it belongs', [row(150)], [paper], [150]],
])('labels: %s', (_, boxes, taken, rows) => {
  const written: number[] = []
  const labels = boxes.map((box, i) => ({
    text: String(i),
    box,
    yields: ['y' as const],
    // The argument is a shift, not a place. Crowded labels are written last, so the index restores
    // the given order.
    write: ({ y }: { y: number }) => (written[i] = box.y + y),
  }))
  writeApart(labels, taken, paper)
  expect(written).toEqual(rows)
})

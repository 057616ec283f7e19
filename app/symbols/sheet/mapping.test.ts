/*
 * Checks that places in the box map to pixels and back on the four sheets, that skewed boxes stay
 * centred, and that spans are clamped and ordered as the drawing expects. All sheets are built for
 * one canvas size from an example box.
 */
import { expect, test } from 'vitest'
import type { BoxFigures } from '../../../core/geometry/box-dims'
import { exampleBox } from '../../../core/geometry/shell/example-boxes'
import { cavityRect, frameOf, outlineRect, sheetOf, toCanvas, toNorm, type View } from './mapping'
import { applySpan, applySpanNoClamp, drawnSpan } from './spans'

const sheet = (view: View, figures?: Partial<BoxFigures>) => sheetOf(view, 866, 584, exampleBox(figures))

/**
 * A precision of 1.9 allows a difference of about 0.0063, just enough for figures written with two
 * decimals, whose rounding error can reach 0.005.
 */
const near = (record: Record<string, number>) =>
  Object.fromEntries(Object.entries(record).map(([name, value]) => [name, expect.closeTo(value, 1.9)]))

test.each<[View, Record<string, number>, Record<string, number>, Record<string, number>]>([
  ['front', { scale: 0.8333, offX: 254.17 }, { x: 386.58, y: 160.5 }, { nx: 0.25, ny: 0.75, nz: 0.5 }],
  ['back', { scale: 0.8333, usedW: 291.67 }, { x: 517.42, y: 160.5 }, { nx: 0.25, ny: 0.75, nz: 0.5 }],
  ['side', { scale: 0.8333, offX: 233.33 }, { x: 330.67, y: 160.5 }, { nx: 0.5, ny: 0.75, nz: 0.1 }],
  ['plan', { scale: 1.25, offX: 181.25 }, { x: 353.88, y: 96 }, { nx: 0.25, ny: 0.5, nz: 0.1 }],
])('the %s sheet maps a place to its pixel and back', (view, frame, pixel, shown) => {
  const point = toCanvas(sheet(view), { nx: 0.25, ny: 0.75, nz: 0.1 })
  expect(frameOf(sheet(view))).toMatchObject(near(frame))
  expect(point).toEqual(near(pixel))
  expect(toNorm(sheet(view), point)).toEqual(near(shown))
})

test.each([
  { shape: 'tapered', taperDeg: -15 },
  { shape: 'tapered', taperDeg: 15 },
  { shape: 'trapezoid', tiltDeg: -15 },
  { shape: 'trapezoid', tiltDeg: 15 },
])('the middle of the cavity is the middle of every sheet: %j', figures => {
  for (const view of ['plan', 'front', 'side', 'back'] as const) {
    const { x, y, w, h } = outlineRect(sheet(view, figures))
    expect(toCanvas(sheet(view, figures), { nx: 0.5, ny: 0.5, nz: 0.5 })).toEqual(
      near({ x: x + w / 2, y: y + h / 2 }),
    )
  }
})

test('a span follows its shares whichever is the start', () => {
  // With 100 at share 0 and 0 at share 1, share 0.2 lies at 80 and 0.8 at 20: the smaller share
  // comes first.
  expect(applySpan(100, 0, 0.8, 0.2)).toEqual([80, 20])
  expect(applySpan(0, 100)).toEqual([0, 100])
  expect(applySpan(0, 100, -0.5, 1.4)).toEqual([0, 100])
  expect(applySpanNoClamp(0, 100, -0.5, 1.4)).toEqual([-50, 140])
})

test('in a box that widens, an end at 0 is drawn at the wall and any other where it is cut', () => {
  const plan = sheet('plan', { shape: 'tapered', taperDeg: -15 })
  // `nx` equals the span's end, so the pixel of this place is where that end should be drawn.
  const place = { nx: 0.25, ny: 0.5, nz: 0.5 }
  expect(drawnSpan(plan, { id: 1, type: 'h_brace', ...place, spanNxEnd: 0.25 }, 'x')).toEqual([
    cavityRect(plan).x,
    expect.closeTo(toCanvas(plan, place).x),
  ])
})

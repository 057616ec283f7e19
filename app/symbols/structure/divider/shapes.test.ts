import { expect, test } from 'vitest'
import { boxDimsOf } from '../../../../core/geometry/box-dims'
import { geomCtxOf, sheetOf } from '../../sheet/mapping'
import { faceFromSide, reachBeyondLine, turnedExtent } from './shapes'

test('in a widening box a free shelf is drawn on to the wall from an end at the full width, and from no other', () => {
  const bd = boxDimsOf({ W: 440, H: 440, D: 440, T: 20, shape: 'tapered', taperDeg: -10 })
  // One pixel per millimetre.
  const sheet = sheetOf('plan', 600, 440, bd, { l: 0, t: 0, r: 0, b: 0 })
  const planPoints = { p1: { nx: 0, nz: 0.5 }, p2: { nx: 0.9, nz: 0.5 } }
  const shelf = { id: 1, type: 'v_shelf', nx: 0.45, ny: 0.5, nz: 0.5, planPoints }
  // Its back face lies 229 mm behind the front, and each wall runs out by 0.0882 mm per mm.
  expect(reachBeyondLine(shelf, sheet)).toEqual([expect.closeTo(20.1, 1), expect.closeTo(0)])
})

test('from the front and from the side a shelf with free ends lies between them', () => {
  const bd = boxDimsOf({ W: 440, H: 440, D: 440, T: 20 })
  const sheetFrom = (view: 'front' | 'side') => sheetOf(view, 440, 440, bd, { l: 0, t: 0, r: 0, b: 0 })
  // A corner deflector: from 120 mm in front of the back wall to 160 mm beside the left one, so 200 mm long.
  const planPoints = { p1: { nx: 0, nz: 0.7 }, p2: { nx: 0.4, nz: 1 } }
  const shelf = { id: 1, type: 'v_shelf', nx: 0.5, ny: 0.5, nz: 0.5, thickMm: 10, planPoints }
  // Its thickness of 10 mm adds 6 mm across and 8 mm in depth.
  expect(geomCtxOf(sheetFrom('front'), shelf).pt.x).toBeCloseTo(20 + 80)
  expect(turnedExtent(shelf, sheetFrom('front')).width).toBeCloseTo(160 + 6)
  const [front, back] = faceFromSide(shelf, sheetFrom('side')).columns
  expect([front, back]).toEqual([expect.closeTo(20 + 280 - 4), expect.closeTo(20 + 400 + 4)])
})

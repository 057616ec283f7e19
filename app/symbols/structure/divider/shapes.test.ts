import { expect, test } from 'vitest'
import { boxDimsOf } from '../../../../core/geometry/box-dims'
import { sheetOf } from '../../sheet/mapping'
import { reachBeyondLine } from './shapes'

test('in a widening box a free shelf is drawn on to the wall from an end at the full width, and from no other', () => {
  const bd = boxDimsOf({ W: 440, H: 440, D: 440, T: 20, shape: 'tapered', taperDeg: -10 })
  // One pixel per millimetre.
  const sheet = sheetOf('plan', 600, 440, bd, { l: 0, t: 0, r: 0, b: 0 })
  const planPoints = { p1: { nx: 0, nz: 0.5 }, p2: { nx: 0.9, nz: 0.5 } }
  const shelf = { id: 1, type: 'v_shelf', nx: 0.45, ny: 0.5, nz: 0.5, planPoints }
  // Its back face lies 229 mm behind the front, and each wall runs out by 0.0882 mm per mm.
  expect(reachBeyondLine(shelf, sheet)).toEqual([expect.closeTo(20.1, 1), expect.closeTo(0)])
})

/*
 * Derives the example boxes from one set of base figures, each overriding just what sets it apart.
 * `satisfies` checks the entries yet keeps their names as literal keys, so a test that asks for an
 * unknown box doesn't compile.
 */
import type { BoxDims } from '../../../contract/box-dims'
import { type BoxFigures, boxDimsOf } from '../box-dims'

/** 314 × 564 × 364 mm inside, unless told otherwise. */
export const exampleBox = (figures?: Partial<BoxFigures>) =>
  boxDimsOf({ W: 350, H: 600, D: 400, T: 18, ...figures })

/**
 * Widens from 100 to 350 mm over the first 150 mm of depth, so each cheek is hypot(125, 150) ≈
 * 195.26 mm long.
 */
const nose = { shape: 'pentagon', noseWidthMm: 100, noseLengthMm: 150 }

/** For tests and benchmarks: every shape, with both signs of its angle. */
export const EXAMPLE_BOXES = {
  plain: exampleBox(),
  wedge: exampleBox({ shape: 'trapezoid', tiltDeg: 8 }),
  'steep wedge': exampleBox({ shape: 'trapezoid', tiltDeg: 45, T: 24 }),
  'rising wedge': exampleBox({ shape: 'trapezoid', tiltDeg: -30 }),
  taper: exampleBox({ shape: 'tapered', taperDeg: 8 }),
  'widening taper': exampleBox({ shape: 'tapered', taperDeg: -35, T: 15 }),
  nose: exampleBox(nose),
  'nose on a wedge': exampleBox({ ...nose, tiltDeg: 20 }),
  'nose on a rising wedge': exampleBox({ ...nose, tiltDeg: -20 }),
  'pointed nose': exampleBox({ ...nose, noseWidthMm: 0 }),
  'nose as long as the box': exampleBox({ ...nose, noseLengthMm: 400, tiltDeg: 10 }),
} satisfies Record<string, BoxDims>

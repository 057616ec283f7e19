import type { BoxDims } from '../../../contract/box-dims'
import { type BoxFigures, boxDimsOf } from '../box-dims'

const box = (figures: Partial<BoxFigures>) => boxDimsOf({ W: 350, H: 600, D: 400, T: 18, ...figures })
const nose = { shape: 'pentagon', noseWidthMm: 100, noseLengthMm: 150 }

/** For tests and benchmarks: every shape, with both signs of its angle. */
export const EXAMPLE_BOXES = {
  plain: box({}),
  wedge: box({ shape: 'trapezoid', tiltDeg: 8 }),
  'steep wedge': box({ shape: 'trapezoid', tiltDeg: 45, T: 24 }),
  'rising wedge': box({ shape: 'trapezoid', tiltDeg: -30 }),
  taper: box({ shape: 'tapered', taperDeg: 8 }),
  'widening taper': box({ shape: 'tapered', taperDeg: -35, T: 15 }),
  nose: box(nose),
  'nose on a wedge': box({ ...nose, tiltDeg: 20 }),
  'nose on a rising wedge': box({ ...nose, tiltDeg: -20 }),
  'pointed nose': box({ ...nose, noseWidthMm: 0 }),
  'nose as long as the box': box({ ...nose, noseLengthMm: 400, tiltDeg: 10 }),
} satisfies Record<string, BoxDims>

import * as v from 'valibot'
import { number } from './plain-values'

/** mm. It keeps a mistyped size from laying out a million sheets of wood. */
export const LARGEST_BOX = 20_000

export const boxLength = v.pipe(
  number,
  v.gtValue(0, 'should be a positive number'),
  v.maxValue(LARGEST_BOX, `should be at most ${LARGEST_BOX} mm`),
)

export const notNegative = v.pipe(number, v.minValue(0, 'should not be negative'))

const ANGLE = 'should be an angle between −90 and 90 degrees'
export const angle = v.pipe(number, v.gtValue(-90, ANGLE), v.ltValue(90, ANGLE))

/** A number in an address's query. */
const written = <Checked extends v.GenericSchema<number>>(checked: Checked) =>
  v.pipe(v.string('should be given once'), v.transform(Number), checked)

const shellFields = {
  /** Outer size at the front, and the wall. */
  W: written(boxLength),
  H: written(boxLength),
  D: written(boxLength),
  T: written(boxLength),
  tilt: v.optional(written(angle), '0'),
  taper: v.optional(written(angle), '0'),
  noseW: v.optional(written(notNegative), '0'),
  noseLen: v.optional(written(notNegative), '0'),
}

/** Of the overlay and of a view's DXF file. */
export const ViewQuery = v.object({
  view: v.picklist(['plan', 'front', 'side', 'back'], 'should be plan, front, side or back'),
  ...shellFields,
})

const Joint = v.picklist(
  ['butt', 'dado', 'rabbet', 'finger', 'dovetail'],
  'should be butt, dado, rabbet, finger or dovetail',
)
export type Joint = v.InferOutput<typeof Joint>

export const ShellPanelsQuery = v.object({ ...shellFields, joint: v.optional(Joint, 'butt') })

/** The box as a request describes it. */
export type ShellFigures = Omit<v.InferOutput<typeof ViewQuery>, 'view'>

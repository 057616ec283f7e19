import type { BoxDims } from '../../contract/box-dims'
import {
  boxDimsOf,
  hasFigure,
  wallHalfWidthAtDepthMm,
  wallHeightAtDepthMm,
} from '../../core/geometry/box-dims'
import { isEnglish } from '../shell/i18n/tr'
import { publish } from '../shell/page'
import { g } from '../shell/page-helpers'
import { type Form, numberIn } from './form-values'

/** The cabinet's shape as the form has it at this moment. While a size is being typed anew, a usual one stands in. */
export const boxDims = (form: Form = g): BoxDims =>
  boxDimsOf({
    W: numberIn(form, 'boxW', 350),
    H: numberIn(form, 'boxH', 600),
    D: numberIn(form, 'boxD', 400),
    T: numberIn(form, 'wallThick', 18),
    shape: form('boxShape'),
    tiltDeg: numberIn(form, 'wedgeTiltDeg'),
    taperDeg: numberIn(form, 'taperWidthDeg'),
    noseWidthMm: numberIn(form, 'noseWidthMm'),
    noseLengthMm: numberIn(form, 'noseLengthMm'),
  })

const SIZES = { boxW: 'Width (W)', boxH: 'Height (H)', boxD: 'Depth (D)', wallThick: 'Wall Thick' }
/** The fields of the box's outer sizes and its wall. */
export const SIZE_FIELDS = Object.keys(SIZES)
/** What only some shapes have beyond them. Here a typed 0 is a size, too. */
const SIZES_OF_SHAPE = [
  ['tiltDeg', 'wedgeTiltDeg', 'Wedge Tilt Angle'],
  ['taperDeg', 'taperWidthDeg', 'Width Taper Angle'],
  ['noseLengthMm', 'noseLengthMm', 'Nose Length'],
  ['noseWidthMm', 'noseWidthMm', 'Nose Width'],
] as const

/** Why nothing can be cut, listed or printed yet: the size that stands in for an emptied one is nobody's. */
export function emptySize(): string | undefined {
  const name =
    Object.entries(SIZES).find(([id]) => !numberIn(g, id))?.[1] ??
    SIZES_OF_SHAPE.find(([figure, id]) => hasFigure(g('boxShape'), figure) && g(id) === '')?.[2]
  if (!name) return undefined
  return isEnglish() ? `${name} is empty. Enter it first.` : `${name} masih kosong. Isi dulu ukurannya.`
}

const published = publish({
  gDE: g,
  boxDims,
  /** For callers on the page the form says which shape it is, whatever the record was made for. */
  wallHalfWidthAtDepthMm: (bd: BoxDims, nz: number) =>
    wallHalfWidthAtDepthMm(boxDimsOf({ ...bd, shape: g('boxShape') }), nz),
  wallHeightAtDepthMm,
})
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

/*
 * Works out how many litres each chamber holds when straight, whole dividers of one axis cut the
 * cavity. The acoustic dividers are picked out, checked for a common axis, full span and no turn,
 * then sorted, so that the faces of neighbours bound the air between them. Each stretch of air is
 * then integrated over the depth against the shell's real walls. A refusal comes back as a value
 * with `valid: false`, so callers have to test that field before reading chambers.
 */
import type { BoxDims } from '../../contract/box-dims'
import type { DesignElement } from '../../contract/design-element'
import { wallHalfWidthAtDepthMm, wallHeightAtDepthMm, wallOverhangMm } from '../../core/geometry/box-dims'
import { placeOf, type Span } from '../../core/geometry/interior/element-place'
import {
  freeEndsOf,
  isAcousticDivider,
  isTransverse,
  thicknessOf,
  turnOf,
} from '../../core/geometry/interior/panel-record'
import { asItStands } from '../../core/geometry/interior/shelf-in-plan'
import { clamp, rounded } from '../../core/numbers'
import { tr } from '../shell/i18n/tr'
import { MM3_PER_LITER } from './displacement'
import { type Refused, refusedFor, spansFully } from './dividers'

export interface StraightChamber {
  index: number
  volumeL: number
  /** Between which shares of the width it lies, or of the depth. */
  xRangeFrac?: Span
  zRangeFrac?: Span
  invalid?: 'DIVIDER_TOO_THICK_FOR_SPACE'
}

type Refusal = Refused<'MIXED_AXIS_DIVIDERS' | 'DIVIDER_NOT_FULL_SPAN' | 'DIVIDER_IS_ANGLED'>

/** Dividers and chambers in the order of their position. */
export type DividerChamberVolumes =
  | {
      valid: true
      axis: 'lateral' | 'transverse' | null
      dividers: { id: number; label?: string; pos: number }[]
      chambers: StraightChamber[]
      note?: string
    }
  | Refusal

/** Slices of depth per chamber. */
const N_SAMPLES = 400

/** The litres between dividers that are straight, whole and of one axis, in the shell's true shape. Others are refused. */
export function straightChambers(elements: DesignElement[], bd: BoxDims): DividerChamberVolumes {
  const dividers = elements.filter(isAcousticDivider).map(divider => asItStands(divider, bd))
  if (!dividers.length)
    return { valid: true, axis: null, dividers: [], chambers: [], note: tr('des_no_acoustic_divider_note') }
  // The first divider sets the axis that the others must share; the early return above guarantees
  // there is one.
  const transverse = isTransverse(dividers[0])
  if (dividers.some(divider => isTransverse(divider) !== transverse))
    return { valid: false, error: 'MIXED_AXIS_DIVIDERS', message: tr('des_mixed_axis_dividers') }
  const refusal = dividers.map(refusalFor).find(Boolean)
  if (refusal) return refusal

  const length = transverse ? bd.iD : bd.iW
  // Across the width, the outer chambers may reach past 0 and `iW`; `litresWithin` cuts them back
  // to where the walls stand at each depth.
  const overhang = transverse ? 0 : wallOverhangMm(bd)
  const walls = dividers
    .map(divider => ({ divider, pos: clamp(placeOf(divider)[transverse ? 'nz' : 'nx'], 0, 1) }))
    .sort((a, b) => a.pos - b.pos)
  const bounds = [0, ...walls.map(({ pos }) => pos), 1]
  // Side 1 gives the face towards higher positions, −1 the one towards lower. An 18 mm divider at
  // 0.5 of 314 mm has its centre at 157 and its faces at 148 and 166, so without overhang the
  // chambers are 0 to 148 and 166 to 314.
  const face = (side: number) =>
    walls.map(({ divider, pos }) => pos * length + (side * thicknessOf(divider)) / 2)
  const [starts, ends] = [
    [-overhang, ...face(1)],
    [...face(-1), length + overhang],
  ]

  const chambers = starts.map((start, index): StraightChamber => {
    const air: Span = [start, ends[index]]
    // The range runs between divider centres, not faces, so neighbouring ranges meet without a
    // gap.
    const range = { [transverse ? 'zRangeFrac' : 'xRangeFrac']: bounds.slice(index, index + 2) }
    // Dividers at 0.50 and 0.52 of 314 mm, each 18 mm thick, overlap: the air would start at 166
    // and end at 154.28. The chamber stays in the list with 0 litres, which keeps the indexes in
    // step with the dividers.
    if (air[1] <= air[0]) return { index, volumeL: 0, ...range, invalid: 'DIVIDER_TOO_THICK_FOR_SPACE' }
    const litres = transverse
      ? litresWithin(bd, [-Infinity, Infinity], air)
      : litresWithin(bd, air, [0, bd.iD])
    return { index, volumeL: rounded(litres, 2), ...range }
  })
  return {
    valid: true,
    axis: transverse ? 'transverse' : 'lateral',
    dividers: walls.map(({ divider: { id, label }, pos }) => ({ id, label, pos: rounded(pos, 3) })),
    chambers,
  }
}

function refusalFor(divider: DesignElement): Refusal | undefined {
  // Span is tested before angle, so a divider that fails both is reported as not spanning.
  if (!spansFully(divider, isTransverse(divider) ? 'x' : 'z') || !spansFully(divider, 'y'))
    return refusedFor(
      divider,
      'DIVIDER_NOT_FULL_SPAN',
      'tidak membentang penuh di kedua sumbu lainnya — divider akustik harus jadi dinding utuh yang benar-benar memisahkan volume, bukan brace/panel parsial.',
    )
  const { angleDeg, planPoints } = divider
  if (turnOf({ angleDeg }) || freeEndsOf({ planPoints }))
    return refusedFor(
      divider,
      'DIVIDER_IS_ANGLED',
      'dipasang miring (angleDeg/planPoints) — perhitungan volume ini cuma mendukung dinding lurus tegak lurus terhadap axis-nya. Divider diagonal tetap valid sebagai desain fisik, tapi volume per-chamber di sini tidak bisa dihitung untuknya.',
    )
}

/** What the cavity holds between two widths and two depths, given in mm: the midpoint rule over the depth. */
function litresWithin(bd: BoxDims, [left, right]: Span, [front, back]: Span): number {
  if (back <= front) return 0
  const slice = (back - front) / N_SAMPLES
  let sum = 0
  for (let i = 0; i < N_SAMPLES; i++) {
    // Each slice is sampled at its middle. Over 364 mm a slice is 0.91 mm, and the first sample
    // lies 0.455 mm in.
    const nz = (front + (i + 0.5) * slice) / bd.iD
    const half = wallHalfWidthAtDepthMm(bd, nz)
    // Infinite limits drop out here and leave the walls themselves as the bounds.
    const width = Math.min(right, bd.iW / 2 + half) - Math.max(left, bd.iW / 2 - half)
    // Where the wall has drawn in past the chamber's near side the width turns negative;
    // unclamped, it would take volume away from the other slices.
    sum += Math.max(0, width) * wallHeightAtDepthMm(bd, nz)
  }
  return (sum * slice) / MM3_PER_LITER
}

/*
 * Pairs each panel with each driver, port, horn and duct, and words a warning where the two meet.
 * A straight panel is judged in shares of the cavity, so that check works without a box size. A
 * shelf turned in plan is judged in millimetres and stays silent unless width and depth are known.
 * Either way, a hole near the place where a driver passes turns the warning into a note that this
 * is probably meant.
 */
import { type DesignElement, ET } from '../../../contract/design-element'
import {
  type Axis,
  LENGTH_FIELD,
  placeOf,
  SPAN_FIELDS,
  spanOf,
} from '../../../core/geometry/interior/element-place'
import {
  holesOf,
  isPanel,
  isTransverse,
  thicknessOf,
  turnOf,
} from '../../../core/geometry/interior/panel-record'
import { asItStands, inPlan, lateralStrip, turnedPoint } from '../../../core/geometry/interior/shelf-in-plan'
import { storedNumber } from '../../../core/numbers'
import { axesOf, distanceFromFace, liesInSpan, shareOn } from './panel-plane'
import { AXIS_WORD, elTag, type LayoutOptions, mmFmt } from './wording'

type Options = LayoutOptions & { positionTolerance?: number }

const DRIVERS: string[] = [ET.DRIVER, ET.GROUP_DRIVER]
const CROSSABLE = [...DRIVERS, ET.PORT, ET.GROUP_PORT, ET.GROUP_HORN, ET.GROUP_DUCT]

/** Braces and shelves that run through a driver, port, horn or duct. */
export function computeDividerCrossings(elements: DesignElement[], opts?: Options): string[] {
  const crossable = elements.filter(({ type }) => CROSSABLE.includes(type))
  return elements.filter(isPanel).flatMap(panel => {
    const crossing = panel.type === ET.V_SHELF && turnOf(panel) ? turnedCrossing : straightCrossing
    return crossable.flatMap(element => crossing(panel, element, opts ?? {}) ?? [])
  })
}

/** Generous on purpose: a panel carries a hole even when nobody placed it for a driver. */
export const holeLikelyCoversPosition = (div: DesignElement, fracU: number, fracV: number): boolean =>
  holesOf(div).some(({ u, v }) => Math.abs(u - fracU) < 0.15 && Math.abs(v - fracV) < 0.15)

/** Where a place in plan lies within a turned shelf, in mm from its middle; null outside it. */
export function rotatedLateralCrossing(
  div: DesignElement,
  elNxFrac: number,
  elNzFrac: number,
  bd: LayoutOptions['bd'],
): { across: number; along: number } | null {
  // An angle holds in millimetres but not in shares, which stretch width and depth differently. A
  // size of 0 counts as missing.
  if (!bd?.iW || !bd.iD) return null
  const size = { iW: bd.iW, iD: bd.iD }
  const { pivot, length, radians } = lateralStrip(div, size)
  const place = inPlan({ nx: elNxFrac, nz: elNzFrac }, size)
  // Turning the place back by the shelf's angle lays the shelf straight, so two plain comparisons
  // do. With a thickness of 18 and a length of 400, a place 5 across and 150 along is inside (5 ≤
  // 9, 150 ≤ 200), one 10 across is not.
  const { x: across, y: along } = turnedPoint({ x: 0, y: 0 }, place.x - pivot.x, place.y - pivot.y, -radians)
  return Math.abs(across) <= thicknessOf(div) / 2 && Math.abs(along) <= length / 2 ? { across, along } : null
}

/**
 * Holes are compared in shares of the panel, not of the cavity: over a span from 0.2 to 0.6, an
 * element at 0.5 sits at 0.3 / 0.4 = 0.75. A span of no length is divided by 1 instead of 0.
 */
function shareOfSpan(panel: DesignElement, element: DesignElement, axis: Axis): number {
  const [low, high] = spanOf(panel, axis)
  return (shareOn(element, axis) - low) / (high - low || 1)
}

/**
 * A port, horn or duct gets no such leniency: even at a hole it is reported as cut.
 */
const passesThrough = (panel: DesignElement, element: DesignElement, u: number, v: number) =>
  DRIVERS.includes(element.type) && holeLikelyCoversPosition(panel, u, v)

const likelyMeant = (noun: string, example = '') =>
  ` — ${noun} ini punya lubang (holes) yang posisinya kira-kira cocok, jadi KEMUNGKINAN BESAR ini pass-through yang disengaja${example}, bukan tabrakan kayu solid. Cek visual dulu sebelum menganggap ini masalah.`

const positionText = (element: DesignElement, axes: Axis[], { bd }: Options) =>
  axes.map(axis => `${AXIS_WORD[axis]} ${mmFmt(shareOn(element, axis), bd?.[LENGTH_FIELD[axis]])}`).join(', ')

function rangeText(panel: DesignElement, axis: Axis, { bd }: Options): string {
  const bounds = spanOf(panel, axis).map(share => mmFmt(share, bd?.[LENGTH_FIELD[axis]]))
  return `rentang ${AXIS_WORD[axis]} ${bounds.join('-')}`
}

function straightCrossing(panel: DesignElement, element: DesignElement, opts: Options): string | undefined {
  const [normal, u, v] = axesOf(panel)
  const length = opts.bd?.[LENGTH_FIELD[normal]]
  const halfThickness = length ? storedNumber(panel.thickMm, 0) / 2 / length : 0
  // Beside the panel the distance is Infinity, which ends here too. The tolerance is a share: 0.06
  // is 18 mm where the cavity measures 300. Half the thickness replaces it once larger, as for a
  // 30 mm panel across 200 mm: 15 / 200 = 0.075.
  if (distanceFromFace(panel, element) >= Math.max(opts.positionTolerance ?? 0.06, halfThickness)) return

  const isBrace = panel.type === ET.H_BRACE
  const transverse = !isBrace && isTransverse(panel)
  const noun = isBrace ? 'brace' : 'sekat'
  const [own, other, position] = [elTag(panel), elTag(element), positionText(element, [u, v], opts)]
  if (passesThrough(panel, element, shareOfSpan(panel, element, u), shareOfSpan(panel, element, v))) {
    if (transverse) return `${own} (transverse) melintasi ${other} di posisi ${position}${likelyMeant(noun)}`
    if (isBrace) return `${own} melintasi ${other} di posisi ${position}${likelyMeant(noun)}`
    return `${own} melintasi ${other} di ${position}${likelyMeant(noun, ' (brace baffle dengan lubang driver)')}`
  }
  const ranges = [u, v].map(axis => rangeText(panel, axis, opts)).join(', ')
  const fields = [u, v].map(axis => `${SPAN_FIELDS[axis][0]}/End`).join(' atau ')
  return `${own} (${transverse ? 'transverse, ' : ''}${ranges}) memotong ${other} yang berada di posisi ${position} — geser posisi elemen, atau pendekkan ${noun} via ${fields}.`
}

/** Where a turned shelf would have its hole for an element: by the depth, unless it has the same one throughout. */
function shareAlong(shelf: DesignElement, nz: number, along: number, { bd }: Options): number {
  // The zeros are never used, since turnedCrossing calls this after a hit, which takes both sizes.
  // The distance along counts from the shelf's middle, so 100 on a length of 400 becomes 0.75.
  const size = { iW: bd?.iW ?? 0, iD: bd?.iD ?? 0 }
  return isTransverse(asItStands(shelf, size)) ? 0.5 + along / lateralStrip(shelf, size).length : nz
}

function turnedCrossing(panel: DesignElement, element: DesignElement, opts: Options): string | undefined {
  const { nx, nz } = placeOf(element)
  const hit = rotatedLateralCrossing(panel, nx, nz, opts.bd)
  // The hit is found in plan and says nothing of height, so that span is asked separately.
  if (!hit || !liesInSpan(panel, element, 'y')) return
  const own = `${elTag(panel)} (dipasang miring ${turnOf(panel)}°)`
  const other = `${elTag(element)} di ${positionText(element, ['z', 'y'], opts)}`
  return passesThrough(
    panel,
    element,
    shareAlong(panel, nz, hit.along, opts),
    shareOfSpan(panel, element, 'y'),
  )
    ? `${own} melintasi ${other}${likelyMeant('sekat')}`
    : `${own} memotong ${other} — geser posisi elemen, pendekkan panjang panel (spanNzStart/End), atau geser nx/angleDeg.`
}

/*
 * Checks that panels stay within the cabinet, in height and along the axes that each kind spans in
 * plan. Stored shares are held against 0 and 1, both allowed, which needs no box size. In plan a
 * turned shelf can't be judged that way: its strip is worked out in millimetres and held against
 * the side walls, and without width and depth that part is skipped.
 */
import { type DesignElement, ET } from '../../../contract/design-element'
import { type Axis, SPAN_FIELDS, storedSpan } from '../../../core/geometry/interior/element-place'
import { isPanel, isTransverse, thicknessOf, turnOf } from '../../../core/geometry/interior/panel-record'
import { extentOfStrip, lateralStrip } from '../../../core/geometry/interior/shelf-in-plan'
import { AXIS_WORD, elTag, type LayoutOptions } from './wording'

/** By which a turned shelf may pass a side wall, mm. */
const SLACK = 1

/** Panels that reach out of the cabinet. */
export function computeSpanRangeWarnings(elements: DesignElement[], opts?: LayoutOptions): string[] {
  return elements
    .filter(isPanel)
    .flatMap(panel => [...warningsInPlan(panel, opts), ...pairWarning(panel, 'y')])
}

function warningsInPlan(panel: DesignElement, opts?: LayoutOptions): string[] {
  if (panel.type === ET.H_BRACE) return [...pairWarning(panel, 'x'), ...pairWarning(panel, 'z')]
  if (isTransverse(panel)) return pairWarning(panel, 'x')
  // A turned shelf's depth pair is its length, and may well be more than the cabinet is deep.
  return turnOf(panel) ? turnedWarning(panel, opts) : pairWarning(panel, 'z')
}

function pairWarning(panel: DesignElement, axis: Axis): string[] {
  const pair = storedSpan(panel, axis)
  if (pair.every(share => share >= 0 && share <= 1)) return []
  const values = pair.map(share => share.toFixed(3)).join(', ')
  return [
    `${elTag(panel)}: ${SPAN_FIELDS[axis].join('/')} (${AXIS_WORD[axis]}) = [${values}] melebihi rentang kabinet [0, 1] — sekat secara matematis menembus dinding. Perbaiki span, atau ini indikasi field ini bukan bidang bentang yang aktif untuk axis elemen ini (lihat field "axis").`,
  ]
}

function turnedWarning(shelf: DesignElement, opts?: LayoutOptions): string[] {
  const { iW = 0, iD = 0 } = opts?.bd ?? {}
  if (!(iW > 0 && iD > 0)) return []
  const strip = lateralStrip(shelf, { iW, iD })
  const reach = extentOfStrip(strip, thicknessOf(shelf)).width / 2
  // The left wall comes first, and passing it hides an overshoot on the right. With the pivot at
  // 100, a reach of 120 and a width of 400, the two are 20 and −180, so 20 is told. Exactly 1 mm
  // is still let through.
  const overshoot = [reach - strip.pivot.x, strip.pivot.x + reach - iW].find(mm => mm > SLACK)
  if (overshoot === undefined) return []
  const [length, pivot, over] = [strip.length, strip.pivot.x, overshoot].map(Math.round)
  return [
    `${elTag(shelf)}: dipasang miring ${turnOf(shelf)}° — ujung panelnya (panjang ${length}mm, pivot di ${pivot}mm dari tepi kiri) menembus dinding samping sejauh ≈${over}mm. Pendekkan span (spanNzStart/End) atau geser nx.`,
  ]
}

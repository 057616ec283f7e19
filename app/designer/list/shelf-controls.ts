/*
 * Builds the controls that only a shelf's chip has: role, full span, corners, extents, holes and
 * plan angle. The record decides which of them appear: independent corners replace the height
 * span, and a transverse shelf gets no plan controls. Extents are stored as shares of the box and
 * shown in millimetres, so the same shelf reads differently once the box changes. Entries go back
 * as text to the shelf commands, which turn them into shares again.
 */
import { html, nothing } from 'lit-html'
import type { BoxDims } from '../../../contract/box-dims'
import type { DesignElement } from '../../../contract/design-element'
import { type Axis, LENGTH_FIELD, SPAN_FIELDS } from '../../../core/geometry/interior/element-place'
import { CORNER_NAMES, isTransverse } from '../../../core/geometry/interior/panel-record'
import { storedNumber, toTenth } from '../../../core/numbers'
import { isFullSpan, shownSpan } from '../edits/shelf-shape'
import { lengthAxisOf } from '../edits/span'
import { mmField, numberField, smallButton } from './fields'
import { baffleFlag, holeControls } from './hole-controls'
import {
  makeVShelfFullSpan,
  setVShelfAngle,
  setVShelfCornerHeightMm,
  setVShelfSpanMm,
  toggleShelfRole,
  toggleVShelfCorners,
  toggleVShelfPlanFree,
} from './shelf-commands'

/**
 * Begins with a blank because it is joined to the word before it in the tips for x and z.
 */
const BY_NUMBERS =
  ' sekat ini (mm) — kontrol numerik, tidak butuh drag canvas (Side view belum punya handle drag untuk sumbu ini)'

/**
 * The keys x, y and z are the names of the axes, so `spanFields` finds its tip by axis.
 */
const TIPS = {
  role: 'Toggle Structural / Acoustic Divider',
  fullSpan:
    "Set span ke penuh (0..1) di kedua sumbu — syarat computeChamberVolumesFromDividers() supaya volume chamber bisa dihitung dari geometri. Menghapus 'Sudut Independen' kalau aktif (full-span harus persegi, tidak bisa sekaligus custom corners).",
  corners:
    'Aktifkan/matikan 4 sudut independen (Side view) — untuk mencocokkan panel ke bentuk dinding wedge/tapered secara manual',
  cornerHeights:
    'Tinggi tiap sudut (mm dari dasar internal) — independen, untuk membuat panel miring/non-sejajar',
  angle: 'Putar sekat ini di Plan/Top view (derajat, 0 = lurus)',
  planFree:
    'Aktifkan/matikan drag bebas 2 ujung sekat (Plan view) — masing-masing ujung bisa digeser ke posisi manapun',
  x: `Lebar${BY_NUMBERS}`,
  y: 'Tinggi sekat ini (mm dari dasar internal, bukan dari atas) — bawah–atas',
  z: `Kedalaman (depan–belakang)${BY_NUMBERS}`,
}

/** All that a shelf's chip holds beyond what every chip has. */
export function shelfControls(shelf: DesignElement, bd: BoxDims) {
  const { id, corners } = shelf
  // Every other role, a missing one included, is shown as structural.
  const divides = shelf.role === 'acoustic_divider'
  // lit-html matches the items of an array by position. Controls that don't apply stay in it as
  // `nothing`, so those behind them keep their places and their fields aren't built anew.
  return [
    smallButton(
      divides ? '🔊 Acoustic' : '⚙ Structural',
      TIPS.role,
      () => toggleShelfRole(id),
      divides ? 'el-acoustic' : '',
    ),
    baffleFlag(shelf),
    divides && !isFullSpan(shelf, bd)
      ? smallButton('⬌ Full-span', TIPS.fullSpan, () => makeVShelfFullSpan(id), 'warn')
      : nothing,
    smallButton(corners ? '◈ Sudut Independen' : '▭ Persegi', TIPS.corners, () => toggleVShelfCorners(id)),
    corners ? nothing : spanFields('H', shelf, 'y', bd),
    spanFields('D', shelf, lengthAxisOf(shelf), bd),
    corners ? cornerFields(shelf, bd) : nothing,
    holeControls(shelf, bd),
    isTransverse(shelf) ? nothing : planControls(shelf),
  ]
}

/**
 * Shows where the shelf starts and ends along one axis: shares of 0.25 and 1 in an inner length of
 * 400 mm read 100–400mm.
 */
function spanFields(letter: string, shelf: DesignElement, axis: Axis, bd: BoxDims) {
  const [start, end] = shownSpan(shelf, axis).map((share, i) =>
    mmField({
      name: `${letter} ${i + 1}`,
      value: share * bd[LENGTH_FIELD[axis]],
      // The index picks the stored field, so `SPAN_FIELDS` must name start and end in the same
      // order as `shownSpan` gives them.
      onChange: text => setVShelfSpanMm(shelf.id, SPAN_FIELDS[axis][i], text),
    }),
  )
  return html`<span class="el-fields" title=${TIPS[axis]}>${letter}:${start}–${end}mm</span>`
}

/**
 * One field for each corner, measured from the inner floor: an `ny` of 0.25 in an inner height of
 * 600 mm shows 150.
 */
function cornerFields({ id, corners }: DesignElement, bd: BoxDims) {
  const fields = CORNER_NAMES.map(key =>
    mmField({
      name: key,
      title: key,
      value: storedNumber(corners?.[key]?.ny) * bd.iH,
      onChange: text => setVShelfCornerHeightMm(id, key, text),
    }),
  )
  return html`<span class="el-fields" title=${TIPS.cornerHeights}>${fields}mm</span>`
}

function planControls({ id, angleDeg, planPoints }: DesignElement) {
  // Uses `numberField` because `mmField` would round the degrees to whole numbers.
  const angle = numberField({
    name: '↻',
    value: toTenth(storedNumber(angleDeg)),
    onChange: text => setVShelfAngle(id, text),
  })
  // The button's text follows `planPoints`: while the record has them, both ends are free in the
  // plan.
  return html`<span class="el-fields" title=${TIPS.angle}>↻${angle}°</span>
    ${smallButton(planPoints ? '↗ Bebas (Plan)' : '— Terkunci', TIPS.planFree, () => toggleVShelfPlanFree(id))}`
}

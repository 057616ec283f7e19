/*
 * Builds the part of a shelf's chip that deals with its holes: the fields for place and diameter,
 * a button for each driver group in the layout, and the baffle mark. All of it is read afresh from
 * the record and the page at each rendering. Nothing is written here: entries and presses go to
 * the hole commands by the shelf's id.
 */
import { html, nothing } from 'lit-html'
import type { BoxDims } from '../../../contract/box-dims'
import type { DesignElement } from '../../../contract/design-element'
import { holeRadiusOf, holesOf } from '../../../core/geometry/interior/panel-record'
import { page } from '../../shell/page'
import { faceOf } from '../edits/shelf-face'
import { mountOf } from '../edits/shelf-holes'
import { mmField, smallButton } from './fields'
import {
  attachVShelfHoleToDriver,
  setVShelfHoleDiameterMm,
  setVShelfHoleMm,
  toggleNotDriverHole,
} from './hole-commands'

const TIPS = {
  flag: 'Tandai: panel ini BUKAN baffle driver manapun (mis. dinding engine chamber yang kebetulan dekat driver) — holeMismatchWarnings tidak akan menandai panel ini lagi',
  hole: 'Lubang pass-through (mis. mounting driver) — posisi/radius mm, benar-benar dipotong saat export DXF cut-list (bukan cuma penanda visual)',
}

/**
 * The text tells the present state, not what a press will do.
 */
export const baffleFlag = ({ id, notDriverHole }: DesignElement) =>
  smallButton(notDriverHole ? '🚫 Bukan Baffle' : '🕳 Bisa Jadi Baffle', TIPS.flag, () =>
    toggleNotDriverHole(id),
  )

/** The first hole's place, the size of all, and the driver groups for which they can be cut. */
export function holeControls(shelf: DesignElement, bd: BoxDims) {
  const { id } = shelf
  const first = holesOf(shelf).at(0)
  // Turns the stored shares of the first hole into millimetres on the shelf's face. Without a hole
  // or a face this is undefined, and U and V show as empty fields.
  const mm = first && faceOf(shelf, bd)?.mmOf(first)
  return html`<span class="el-fields" title=${TIPS.hole}>
      🕳 U:${mmField({ name: 'U', value: mm?.u, onChange: text => setVShelfHoleMm(id, 'nx', text) })}
      V:${mmField({ name: 'V', value: mm?.v, onChange: text => setVShelfHoleMm(id, 'ny', text) })}
      ⌀${mmField({ name: '⌀', min: 0, value: 2 * holeRadiusOf(shelf, bd.iW), onChange: text => setVShelfHoleDiameterMm(id, text) })}mm
    </span>
    ${mountButtons(shelf, bd)}`
}

function mountButtons(shelf: DesignElement, bd: BoxDims) {
  const groups = page.groupLayoutPositions?.() ?? []
  if (!groups.length) return nothing
  // Tells which group the holes are fitted to and whether that fit still holds where the shelf now
  // stands.
  const mount = mountOf(shelf, groups, bd)
  const button = (label: string) => {
    // The same command fits and undoes, so every look of the button shares it: pressing the marked
    // group's button takes the fit back.
    const attach = () => attachVShelfHoleToDriver(shelf.id, label)
    if (!mount || mount.label !== label) return smallButton(label, undefined, attach)
    if (mount.fits)
      return smallButton(label, `Lubang ini sudah dipasang utk driver ${label}`, attach, 'active')
    // The shelf has a fit to this group but stands too far from its driver, so the button warns
    // instead of showing as active.
    const warning = `Lubang dipasang utk "${label}", TAPI posisi panel ini jauh dari posisi real driver ${label} — cek lagi`
    return smallButton(`⚠ ${label}`, warning, attach, 'warn')
  }
  return html`<span class="el-fields">Pasang utk:${groups.map(({ grp }) => button(grp.label))}</span>`
}

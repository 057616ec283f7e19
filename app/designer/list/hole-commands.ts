/*
 * Changes the holes of a shelf: the place of the first, their diameter and their fit to a driver
 * group. These commands only choose an edit from the shelf-holes module and pass it to `editShelf`
 * or `editShelfByMm`, which write it and commit. The mark that a shelf is no driver baffle is set
 * on the record directly. Fitting also reports its result, as a toast and as returned text.
 */
import type { DesignElement } from '../../../contract/design-element'
import { holesOf } from '../../../core/geometry/interior/panel-record'
import { boxDims } from '../../design/box-dims'
import { tr } from '../../shell/i18n/tr'
import { page, publish } from '../../shell/page'
import { toast } from '../../shell/page-helpers'
import {
  type GroupPlace,
  holesFit,
  mountedFor,
  mountingRadiusMm,
  unmounted,
  withFirstHoleAt,
  withHoleDiameter,
} from '../edits/shelf-holes'
import { nameOf } from './element-commands'
import { editShelf, editShelfByMm, shelfById } from './shelf-commands'

export function setVShelfHoleMm(id: number, field: string, mmValue: string | number): void {
  editShelfByMm(id, mmValue, (shelf, mm, bd) => withFirstHoleAt(shelf, field, mm, bd))
}

export function setVShelfHoleDiameterMm(id: number, mmValue: string | number): void {
  editShelfByMm(id, mmValue, withHoleDiameter)
}

/** Fits a shelf's holes to a driver group, or undoes that when they are fitted to it. Tells what it did. */
export function attachVShelfHoleToDriver(id: number, groupLabel: string): string | undefined {
  // The page may have no group layout to offer; then nothing is changed and undefined is returned,
  // as for an id that is no shelf.
  const [shelf, groups] = [shelfById(id), page.groupLayoutPositions?.()]
  if (!shelf || !groups) return undefined
  const group = groups.find(({ grp }) => grp.label === groupLabel)
  // A label that the layout doesn't hold throws, unlike a missing shelf or layout. As this comes
  // before the undoing, a fit can be undone here only while its group is in the layout.
  if (!group) throw new Error(`Grup "${groupLabel}" tidak ditemukan di layout.`)

  if (shelf.holeGroupLabel === groupLabel) {
    editShelf(id, unmounted)
    toast(`✕ Lubang ${nameOf(shelf)} dibatalkan dari "${groupLabel}" — kembali ke default`)
    return `Lubang di ${nameOf(shelf)} dibatalkan dari driver "${groupLabel}", kembali ke posisi default.`
  }
  // The report runs after the edit has been written, so it counts and checks the new holes. A
  // refused edit gives no report.
  return editShelf(id, (_, bd) => mountedFor(shelf, group, bd)) ? reportMount(shelf, group) : undefined
}

/** A mount far from its driver is made all the same, with a warning. */
function reportMount(shelf: DesignElement, group: GroupPlace): string {
  const [name, { label }, count] = [nameOf(shelf), group.grp, holesOf(shelf).length]
  const fits = holesFit(shelf, group, boxDims())
  const radius = mountingRadiusMm(group)
  // A radius of 70.4 mm reads as Ø141mm; without a positive radius the size is left out.
  const size = radius > 0 ? ` — Ø${Math.round(2 * radius)}mm` : ''
  const holes = count > 1 ? ` (${count} lubang, 1 per unit fisik)` : ''
  // The label goes in through a function, because `replace` would read signs such as `$&` in a
  // plain string as patterns.
  const warning = (key: string) => (fits ? '' : tr(key).replace('{group}', () => label))
  toast(
    `${fits ? '✓' : '⚠'} Lubang ${name} dipasang utk "${label}"${size}${holes}${warning('des_panel_position_warning')}`,
  )
  return `Lubang di ${name} dipasang untuk driver "${label}"${holes} — posisi & radius dari data driver asli.${warning('des_panel_position_warning_long')}`
}

export function toggleNotDriverHole(id: number): void {
  const shelf = shelfById(id)
  if (!shelf) return
  // A shelf that has never been marked has no value here, so the first call marks it.
  shelf.notDriverHole = !shelf.notDriverHole
  // This doesn't go through `editShelf`, so nothing is committed and only the list is rebuilt.
  page.updateElementPanel?.()
  toast(
    shelf.notDriverHole
      ? `🚫 ${nameOf(shelf)} ditandai BUKAN baffle driver — tidak akan muncul lagi di holeMismatchWarnings`
      : `🕳 ${nameOf(shelf)} bisa dianggap baffle driver lagi`,
  )
}

const published = publish({
  setVShelfHoleMm,
  setVShelfHoleDiameterMm,
  attachVShelfHoleToDriver,
  toggleNotDriverHole,
  // A caller may test against another inner width; the other dimensions are those of the present
  // box.
  vShelfHoleMatchesGroup: (shelf: DesignElement, entry: GroupPlace, iW = boxDims().iW) =>
    holesFit(shelf, entry, { ...boxDims(), iW }),
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

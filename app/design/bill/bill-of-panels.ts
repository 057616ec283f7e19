/*
 * Turns a box, its placed elements and its multi-way bands into the rows of a quick bill of
 * materials. Wooden panels come first and are numbered in one run: shell, inner panels, then
 * reflectors. Horns and hardware follow without a number. The functions only read what they are
 * given, so the same bill gives the same rows.
 */
import type { BoxDims } from '../../../contract/box-dims'
import { type DesignElement, ET } from '../../../contract/design-element'
import type { DriverGroup } from '../../../contract/driver-group'
import type { MultiwayBand } from '../../../contract/multiway-result'
import { innerPanels } from '../../../core/geometry/interior/inner-panels'
import { isAcousticDivider } from '../../../core/geometry/interior/panel-record'
import { buildPanels, sizeText } from '../../../core/geometry/shell/panels'
import { countElements, type ElementCounts } from './element-counts'

/** A row of the quick bill of materials. What is bought or made elsewhere has no number. */
export interface BillRow {
  number?: number
  component: string
  qty: number
  size: string
  thickness: string
}

export interface Bill {
  bd: BoxDims
  placed: DesignElement[]
  /** Empty unless multi-way mode is on. */
  groups: DriverGroup[]
  /**
   * Matched to `groups` by index, so both lists must keep the same order.
   */
  bands: MultiwayBand[]
}

export const billOfPanels = (bill: Bill): BillRow[] => [
  ...panels(bill),
  ...horns(bill.bands, bill.groups),
  ...hardware(countElements(bill.placed)),
]

/**
 * Width and height are rounded to whole millimetres; the thickness is printed as given.
 */
const panelOf = (
  component: string,
  qty: number,
  width: number,
  height: number,
  thickness: number,
): BillRow => ({
  component,
  qty,
  size: `${Math.round(width)} × ${Math.round(height)}`,
  thickness: `${thickness}mm`,
})

function panels({ bd, placed }: Bill): BillRow[] {
  const inner = innerPanels(placed, bd, { nameOf }).map(({ name, qty, w, h, t }) =>
    panelOf(name, qty, w, h, t),
  )
  // A size of 0 falls back just as a missing one does. Reflectors are listed at the wall's
  // thickness.
  const reflectors = countElements(placed).reflectors.map(({ widthMm, heightMm }, i) =>
    panelOf(`Reflector Panel #${i + 1}`, 1, widthMm || 100, heightMm || 60, bd.T),
  )
  // One non-zero figure is enough to leave the plain list, whose sizes hold only for a square box.
  const isShaped = bd.tiltDeg || bd.taperDeg || bd.noseLengthMm
  const shell = isShaped ? cutShell(bd) : plainShell(bd)
  // Numbering happens after joining, so inner panels start at 5 behind the four rows of a plain
  // shell.
  return [...shell, ...inner, ...reflectors].map((row, i) => ({ number: i + 1, ...row }))
}

function nameOf(panel: DesignElement): string {
  if (panel.type === ET.H_BRACE) return 'H-Brace'
  // Tested before the acoustic role, so a divider that has both is listed as the one between
  // driver groups.
  if (panel.mwAutoDivider) return 'Internal Divider (antar grup driver)'
  return isAcousticDivider(panel) ? 'Internal Divider (Acoustic Chamber)' : 'V-Shelf'
}

/**
 * Front and back cover the full outer face and the sides fit between the other panels, so no
 * corner is counted twice. At 350 × 600 × 400 with 18 mm walls the sides are 364 × 564.
 */
const plainShell = ({ W, H, T, iH, iD }: BoxDims): BillRow[] => [
  panelOf('Front Panel', 1, W, H, T),
  panelOf('Back Panel', 1, W, H, T),
  panelOf('Side Panel', 2, iD, iH, T),
  // Between front and back, on top of and under the sides: as wide as the whole box.
  panelOf('Top/Bot Panel', 2, W, iD, T),
]

/** A box that isn't square all over is listed as it is cut. */
const cutShell = (bd: BoxDims): BillRow[] =>
  buildPanels(bd).map(panel => ({
    component: panel.name,
    qty: 1,
    size: sizeText(panel, Math.round),
    thickness: `${bd.T}mm`,
  }))

const horns = (bands: MultiwayBand[], groups: DriverGroup[]): BillRow[] =>
  bands.flatMap(({ label, directivity }, i) => {
    if (!directivity) return []
    // By position, since two groups may carry one label. Past the end this is undefined, and the
    // fallbacks below give one piece and dashes.
    const group = groups.at(i)
    return {
      component: `Horn/Waveguide — ${label} (${directivity.profile.toUpperCase()}, beli/fabrikasi terpisah)`,
      qty: group?.quantity ?? 1,
      size: `${group?.horn?.mouthWidth ?? '—'}×${group?.horn?.mouthHeight ?? '—'}`,
      thickness: '—',
    }
  })

const hardware = ({ hardwareByKind }: ElementCounts): BillRow[] =>
  Object.entries(hardwareByKind).map(([kind, qty]) => ({
    component: `Hardware — ${kind.charAt(0).toUpperCase()}${kind.slice(1)} (beli/fabrikasi terpisah)`,
    qty,
    size: '—',
    thickness: '—',
  }))

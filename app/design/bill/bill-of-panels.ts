import type { BoxDims } from '../../../contract/box-dims'
import type { DesignElement } from '../../../contract/design-element'
import type { DriverGroup } from '../../../contract/driver-group'
import type { MultiwayBand } from '../../../contract/multiway-result'
import { innerPanels } from '../../../core/geometry/interior/inner-panels'
import { buildPanels, sizeText } from '../../../core/geometry/shell/panels'
import type { ElementCounts } from './element-counts'

/** Outer size and wall of the cabinet, mm. */
export interface Cabinet {
  W: number
  H: number
  D: number
  T: number
}

/** A row of the quick bill of materials. What is bought or made elsewhere has no number. */
export interface BillRow {
  number?: number
  component: string
  qty: number
  size: string
  thickness: string
}

export interface Bill {
  cabinet: Cabinet
  /** A box that isn't square all over is listed as it is cut. */
  shaped?: { bd: BoxDims; elements: DesignElement[] }
  elements: ElementCounts
  /** Whether the acoustic divider parts front from back. */
  isDividedAcross?: boolean
  /** Empty unless multi-way mode is on. */
  groups: DriverGroup[]
  bands: MultiwayBand[]
}

export const billOfPanels = (bill: Bill): BillRow[] => [
  ...panels(bill),
  ...horns(bill.bands, bill.groups),
  ...hardware(bill.elements),
]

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

function panels(bill: Bill): BillRow[] {
  const { cabinet, shaped, elements, groups } = bill
  const [innerW, , innerD] = innerSize(cabinet)
  const reflectors = elements.reflectors.map(({ widthMm, heightMm }, i) =>
    panelOf(`Reflector Panel #${i + 1}`, 1, widthMm || 100, heightMm || 60, cabinet.T),
  )
  const rows = [
    ...(shaped ? cutPanels(shaped) : plainPanels(bill)),
    ...reflectors,
    panelOf('Internal Divider (antar grup driver)', groups.length - 1, innerW, innerD, cabinet.T),
  ]
  return rows.filter(({ qty }) => qty > 0).map((row, i) => ({ number: i + 1, ...row }))
}

const innerSize = ({ W, H, D, T }: Cabinet) => [W, H, D].map(size => size - 2 * T)

function plainPanels({ cabinet, elements, isDividedAcross }: Bill): BillRow[] {
  const { W, H, T } = cabinet
  const [innerW, innerH, innerD] = innerSize(cabinet)
  const divider = 'Internal Divider (Acoustic Chamber)'
  return [
    panelOf('Front Panel', 1, W, H, T),
    panelOf('Back Panel', 1, W, H, T),
    panelOf('Side Panel', 2, innerD, innerH, T),
    // Between front and back, on top of and under the sides: as wide as the whole box.
    panelOf('Top/Bot Panel', 2, W, innerD, T),
    panelOf('H-Brace', elements.braceCount, innerW - 4, innerD - 4, T),
    panelOf(divider, elements.dividerPresent ? 1 : 0, innerH, isDividedAcross ? innerW : innerD, T),
  ]
}

/** The cut list's panels, and the braces and shelves of the cut file. */
const cutPanels = ({ bd, elements }: NonNullable<Bill['shaped']>): BillRow[] => [
  ...buildPanels(bd).map(panel => ({
    component: panel.name,
    qty: 1,
    size: sizeText(panel, Math.round),
    thickness: `${bd.T}mm`,
  })),
  ...innerPanels(elements, bd).map(({ name, qty, w, h, t }) => panelOf(name, qty, w, h, t)),
]

const horns = (bands: MultiwayBand[], groups: DriverGroup[]): BillRow[] =>
  bands.flatMap(({ label, directivity }) => {
    if (!directivity) return []
    const group = groups.find(candidate => candidate.label === label)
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

import type { DriverGroup } from '../../../contract/driver-group'
import type { MultiwayBand } from '../../../contract/multiway-result'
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
  elements: ElementCounts
  /** Empty unless multi-way mode is on. */
  groups: DriverGroup[]
  bands: MultiwayBand[]
}

export function billOfPanels({ cabinet, elements, groups, bands }: Bill): BillRow[] {
  return [...panels(cabinet, elements, groups), ...horns(bands, groups), ...hardware(elements)]
}

function panels({ W, H, D, T }: Cabinet, elements: ElementCounts, groups: DriverGroup[]): BillRow[] {
  const [innerW, innerH, innerD] = [W, H, D].map(size => size - 2 * T)
  const rows: [string, number, number, number][] = [
    ['Front Panel', 1, W, H],
    ['Back Panel', 1, W, H],
    ['Side Panel', 2, innerD, innerH],
    // Between front and back, on top of and under the sides: as wide as the whole box.
    ['Top/Bot Panel', 2, W, innerD],
    ['H-Brace', elements.braceCount, innerW - 4, innerD - 4],
    ['Internal Divider (Acoustic Chamber)', elements.dividerPresent ? 1 : 0, innerH, innerD],
    ...elements.reflectors.map(({ widthMm, heightMm }, i): [string, number, number, number] => [
      `Reflector Panel #${i + 1}`,
      1,
      widthMm || 100,
      heightMm || 60,
    ]),
    ['Internal Divider (antar grup driver)', groups.length - 1, innerW, innerD],
  ]
  return rows
    .filter(([, qty]) => qty > 0)
    .map(([component, qty, width, height], i) => ({
      number: i + 1,
      component,
      qty,
      size: `${Math.round(width)} × ${Math.round(height)}`,
      thickness: `${T}mm`,
    }))
}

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

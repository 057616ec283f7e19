import type { BoxDims } from '../../../contract/box-dims'
import type { DriverGroup } from '../../../contract/driver-group'
import type { MultiwayBand } from '../../../contract/multiway-result'
import { boundsOf, sizeOf } from '../../../core/geometry/outline'
import { buildPanels, sizeText } from '../../../core/geometry/shell/panels'
import { wallOutlines } from '../../../core/geometry/shell/views'
import { type Shell, shellOf } from '../../../core/geometry/shell/walls'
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
  /** Of a box that isn't square all over: its panels are the cut list's. */
  shape?: BoxDims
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

type Panel = [component: string, qty: number, size: string]

const sized = (component: string, qty: number, width: number, height: number): Panel => [
  component,
  qty,
  `${Math.round(width)} × ${Math.round(height)}`,
]

function panels(bill: Bill): BillRow[] {
  const { cabinet, shape, elements, groups, isDividedAcross } = bill
  const shell = shape && shellOf(shape)
  if (shape && !shell) return []
  const [innerW, innerH, innerD] = shell ? cavityIn(shell) : innerSize(cabinet)
  const rows = [
    ...(shape ? shapedShell(shape) : plainShell(cabinet)),
    sized('H-Brace', elements.braceCount, innerW - 4, innerD - 4),
    sized(
      'Internal Divider (Acoustic Chamber)',
      elements.dividerPresent ? 1 : 0,
      innerH,
      isDividedAcross ? innerW : innerD,
    ),
    ...elements.reflectors.map(({ widthMm, heightMm }, i) =>
      sized(`Reflector Panel #${i + 1}`, 1, widthMm || 100, heightMm || 60),
    ),
    sized('Internal Divider (antar grup driver)', groups.length - 1, innerW, innerD),
  ]
  return rows
    .filter(([, qty]) => qty > 0)
    .map(([component, qty, size], i) => ({
      number: i + 1,
      component,
      qty,
      size,
      thickness: `${cabinet.T}mm`,
    }))
}

const innerSize = ({ W, H, D, T }: Cabinet) => [W, H, D].map(size => size - 2 * T)

/** At its widest, highest and deepest. */
function cavityIn(shell: Shell): number[] {
  const [plan, side] = (['plan', 'side'] as const).map(view =>
    sizeOf(boundsOf(wallOutlines(shell, view).inner)),
  )
  return [plan.width, side.height, plan.height]
}

function plainShell(cabinet: Cabinet): Panel[] {
  const { W, H } = cabinet
  const [, innerH, innerD] = innerSize(cabinet)
  return [
    sized('Front Panel', 1, W, H),
    sized('Back Panel', 1, W, H),
    sized('Side Panel', 2, innerD, innerH),
    // Between front and back, on top of and under the sides: as wide as the whole box.
    sized('Top/Bot Panel', 2, W, innerD),
  ]
}

const shapedShell = (shape: BoxDims): Panel[] =>
  buildPanels(shape).map(panel => [panel.name, 1, sizeText(panel, Math.round)])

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

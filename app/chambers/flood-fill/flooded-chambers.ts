/*
 * Splits the cavity into the closed air spaces left between acoustic dividers and braces, and
 * gives their litres. Panels become obstacles on a grid, the open cells are gathered into regions,
 * and each driver group is then matched to the region at or near its place. Some cases leave
 * before the fill: a design without dividers with a note, free corners or too many cells with a
 * refusal. Region ids are indices into one list, from which chambers, regions without a group and
 * leak warnings are all read.
 */
import type { BoxDims } from '../../../contract/box-dims'
import { type DesignElement, ET } from '../../../contract/design-element'
import { type Place, placeOf, storedSpan } from '../../../core/geometry/interior/element-place'
import { freeCornersOf, isAcousticDivider } from '../../../core/geometry/interior/panel-record'
import { rounded, storedSize } from '../../../core/numbers'
import { tr } from '../../shell/i18n/tr'
import { MM3_PER_LITER } from '../displacement'
import { type Refused, refusedFor, spansFully } from '../dividers'
import { cellCount, GRID_MM, type Grid, gridOver, MAX_VOXELS, xOfColumn, zOfRow } from './grid'
import { nearestOpenRegion } from './nearest-region'
import { braceObstacle, dividerObstacle, type Obstacle } from './obstacles'
import { fillRegions, type Region } from './regions'

/** Its box in plan runs through the middles of its outermost cells, in mm from the front's left wall and the baffle. */
export interface RegionEntry {
  regionId: number
  volumeL: number
  xMinMm: number
  xMaxMm: number
  zMinMm: number
  zMaxMm: number
}

export interface FloodedChambers {
  valid: true
  method: 'flood-fill-3d'
  gridMm: number
  /**
   * True when the cells had to grow beyond the size asked for, as from 4 to 6 mm, which makes
   * volumes and narrow gaps less exact.
   */
  coarsenedForSize: boolean
  gridCellsY: number
  regionCount: number
  dividers: { id: number; label?: string }[]
  partialHeightDividers: { id: number; label?: string; spanNyStart: number; spanNyEnd: number }[]
  /** One per driver group, with the whole region that it stands in. */
  chambers: (RegionEntry & { label: string })[]
  /** Regions without a group. */
  orphanRegions: RegionEntry[]
  leakWarnings: string[]
}

/**
 * The two undefined fields let a caller read them from either valid result without first telling
 * the methods apart.
 */
interface Undivided {
  valid: true
  method: 'flood-fill'
  chambers: []
  note: string
  orphanRegions?: undefined
  leakWarnings?: undefined
}

export type FloodFillRefusal = Refused<'DIVIDER_HAS_CUSTOM_CORNERS' | 'BOX_TOO_LARGE_FOR_CHAMBER_GRID'>
export type FloodFillChamberVolumes = FloodedChambers | Undivided | FloodFillRefusal

export interface PlacedGroup extends Partial<Place> {
  label: string
}

/** The litres of every closed space between dividers of any kind and braces, and whether two groups share their air. */
export function floodedChambers(
  elements: DesignElement[],
  bd: BoxDims,
  groups: PlacedGroup[] = [],
  gridMm?: number,
): FloodFillChamberVolumes {
  const dividers = elements.filter(isAcousticDivider)
  if (!dividers.length)
    return { valid: true, method: 'flood-fill', chambers: [], note: tr('des_no_acoustic_divider_short') }
  // An obstacle fills the same cells in each of its layers, which cannot express a panel with four
  // free corners.
  const cornered = dividers.find(({ corners }) => freeCornersOf({ corners }))
  if (cornered)
    return refusedFor(
      cornered,
      'DIVIDER_HAS_CUSTOM_CORNERS',
      'pakai mode Sudut Independen (quad bebas) — belum didukung kalkulator ini, cuma pelat datar/rotasi (angleDeg) yang bisa dimodelkan.',
    )
  const cellMm = storedSize(gridMm, GRID_MM)
  const grid = gridOver(bd, cellMm)
  // `gridOver` stops coarsening once cells reach 64 mm, even over its budget, so up to four times
  // that budget is still accepted here. The negated test also refuses a count of NaN, which a
  // plain `>` would let through.
  if (!(cellCount(grid) <= 4 * MAX_VOXELS)) return tooLarge(grid)

  const filled = fillRegions(grid, obstaclesOf(elements, grid))
  // The index becomes the id, and the lookups in `entries` and `labelsIn` rely on that, so nothing
  // may be filtered or sorted in between.
  const entries = filled.regions.map((region, id) => entryOf(region, id, grid))
  // Groups in the same region each carry its whole volume, so adding up the chambers can count air
  // twice. A group with no open cell in reach gets −1, finds no entry and is dropped.
  const chambers = groups.flatMap(group => {
    const entry = entries[nearestOpenRegion(grid, filled, placeOf(group))]
    return entry ? [{ label: group.label, ...entry }] : []
  })
  const labelsIn = entries.map(({ regionId }) =>
    chambers.filter(chamber => chamber.regionId === regionId).map(({ label }) => label),
  )
  return {
    valid: true,
    method: 'flood-fill-3d',
    gridMm: grid.gridMm,
    coarsenedForSize: grid.gridMm !== cellMm,
    gridCellsY: grid.nY,
    regionCount: entries.length,
    dividers: dividers.map(({ id, label }) => ({ id, label })),
    partialHeightDividers: dividers.filter(divider => !spansFully(divider, 'y')).map(withHeightSpan),
    chambers,
    orphanRegions: entries.filter(({ regionId }) => !labelsIn[regionId].length),
    leakWarnings: labelsIn.filter(labels => labels.length > 1).map(leakWarning),
  }
}

/** Structural shelves hold no air back. */
export const obstaclesOf = (elements: DesignElement[], grid: Grid): Obstacle[] => [
  ...elements.filter(isAcousticDivider).map(divider => dividerObstacle(divider, grid)),
  ...elements.filter(({ type }) => type === ET.H_BRACE).map(brace => braceObstacle(brace, grid)),
]

/**
 * In a straight box 314 mm wide, 4 mm cells make 79 columns of 3.97 mm, so a region from wall to
 * wall is told as 2 to 312 mm.
 */
const entryOf = (region: Region, regionId: number, grid: Grid): RegionEntry => ({
  regionId,
  volumeL: rounded(region.volume / MM3_PER_LITER, 2),
  xMinMm: rounded(xOfColumn(grid, region.firstColumn), 1),
  xMaxMm: rounded(xOfColumn(grid, region.lastColumn), 1),
  zMinMm: rounded(zOfRow(grid, region.firstRow), 1),
  zMaxMm: rounded(zOfRow(grid, region.lastRow), 1),
})

function withHeightSpan(divider: DesignElement) {
  const [spanNyStart, spanNyEnd] = storedSpan(divider, 'y')
  return { id: divider.id, label: divider.label, spanNyStart, spanNyEnd }
}

const leakWarning = (labels: string[]) =>
  `Chamber untuk grup ${labels.join(' & ')} TERHUBUNG jadi satu region yang sama (bukan 2 chamber terpisah) — ada celah nyata (termasuk kemungkinan celah TINGGI, bukan cuma bentuk plan) di antara divider yang seharusnya memisahkan mereka. Kalau ini disengaja (mis. untuk menaikkan volume efektif salah satu chamber), volumeL di bawah SUDAH menghitung gabungannya dengan benar — kalau tidak disengaja, ini kebocoran nyata yang perlu ditutup.`

function tooLarge({ bd, meanHeight }: Grid): FloodFillRefusal {
  const size = [bd.iW, bd.iD, meanHeight].map(mm => mm.toFixed(0)).join('×')
  return {
    valid: false,
    error: 'BOX_TOO_LARGE_FOR_CHAMBER_GRID',
    message: `Dimensi box (${size}mm) terlalu besar untuk dihitung grid chamber ini bahkan di resolusi paling kasar — kemungkinan ada bug satuan (mm vs m) di suatu tempat. Tidak dijalankan supaya browser tidak freeze.`,
  }
}

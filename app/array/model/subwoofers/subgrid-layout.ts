import { clamp } from '../../../../core/numbers'
import type { PerCabinet, SubGroup, Subgrid } from '../array-project'
import type { Catalogue } from '../loudspeakers/loudspeaker-catalogue'

/** Height of a tier when the model tells neither its height nor its pitch, m. */
const TIER_PITCH = 0.55
/** More would hold up the page with every edit. */
export const MOST_CABINETS = 1000
/** Per-cabinet lists that begin with the front row. Older projects began with the rear one. */
const FRONT_ROW_FIRST = 2

type Counts = Pick<Subgrid, 'rows' | 'perRow'>

/** The counts of a grid, whatever was typed for them. `allowance` is what the venue has room for. */
export function wholeCounts(counts: Counts, allowance = MOST_CABINETS): Counts {
  const most = Math.min(allowance, MOST_CABINETS)
  const perRow = clamp(Math.round(counts.perRow) || 1, 1, most)
  return { perRow, rows: clamp(Math.round(counts.rows) || 1, 1, Math.floor(most / perRow)) }
}

/**
 * Places a group's cabinets by its grid. Their delays, polarities, mutes and facings stay with their row and column,
 * and new cabinets play along with them. The front row stays where it is, and further rows stand behind it, toward the
 * stage.
 */
export function regenerateSubgrid(group: SubGroup, models: Catalogue): void {
  const { subgrid, x, y } = group
  const { rows, perRow, spacingX, spacingZ } = subgrid
  const isStack = subgrid.layout === 'stack'
  const cells = Array.from({ length: rows * perRow }, (_, i) => ({
    r: Math.floor(i / perRow),
    c: i % perRow,
  }))
  const keep = settingsBefore(group, cells)
  const isInAll = (flags: readonly boolean[]) => flags.every(Boolean)

  group.elementDelayMs = keep(group.elementDelayMs, 0, delays => Math.min(...delays))
  group.elementPol = keep(group.elementPol, false, isInAll).map(Boolean)
  group.elementMute = keep(group.elementMute, false).map(Boolean)
  group.elementFacingBack = keep(group.elementFacingBack, false, isInAll).map(Boolean)

  const model = models.get(group.model)
  const pitch = subgrid.spacingY || model?.h || model?.elH || TIER_PITCH
  if (!isStack && group.elementZ?.length) group.z = Math.max(...group.elementZ)
  group.elementX = cells.map(({ c }) => x + (c - (perRow - 1) / 2) * spacingX)
  group.elementY = cells.map(({ r }) => (isStack ? y + r * pitch : y))
  group.elementZ = cells.map(({ r }) => (isStack ? group.z : group.z - r * spacingZ))
  subgrid._generatedPerRow = perRow
  subgrid._rowOrderVersion = FRONT_ROW_FIRST
}

/**
 * Reads a per-cabinet list of the old grid in the order of the new one. With `common`, which tells what a list's cabinets
 * share, a new row takes that over, and a new cabinet in a row the entry of the one beside it.
 */
function settingsBefore({ elementX, subgrid }: SubGroup, cells: readonly { r: number; c: number }[]) {
  const count = elementX?.length ?? 0
  const perRow = subgrid._generatedPerRow || subgrid.perRow
  const rows = count && Math.max(1, Math.round(count / perRow))
  const isReversed = subgrid.layout !== 'stack' && subgrid._rowOrderVersion !== FRONT_ROW_FIRST && rows > 1

  return <Value>(list: PerCabinet<Value> = [], neutral: Value, common?: (entries: Value[]) => Value) => {
    const before = Array.from({ length: count }, (_, i) => list[i] ?? neutral)
    const ordered = isReversed ? rowsReversed(before, perRow) : before
    const shared = common && count ? common(before) : neutral
    return cells.map(({ r, c }) => {
      if (r >= rows) return shared
      if (c >= perRow && !common) return neutral
      return ordered[r * perRow + Math.min(c, perRow - 1)] ?? neutral
    })
  }
}

function rowsReversed<Value>(list: readonly Value[], perRow: number): Value[] {
  const rows = Array.from({ length: Math.ceil(list.length / perRow) }, (_, r) =>
    list.slice(r * perRow, (r + 1) * perRow),
  )
  return rows.reverse().flat()
}

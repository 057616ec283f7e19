import { tr } from '../../../shell/i18n/tr'
import { FULL_CIRCLE, type PolarTable, polarKey, relativeToAxis } from './polar-table'

/**
 * Reads a measured polar: the first line holds the frequencies in Hz after a first cell that is ignored, each further
 * line an angle in degrees and its levels in dB, of which only the distance from on axis counts. Angles fold onto one
 * side; where two lines then meet, the later one holds. The message of an error is a text for the user.
 */
export function parseCsvPolar(text: string): PolarTable {
  const [header, ...lines] = text
    .trim()
    .split(/\r?\n/)
    .filter(line => line.trim())
    .map(line => line.split(','))
  if (!lines.length) throw new Error(tr('csv_empty_or_header_only'))
  const columns = header
    .map((cell, column) => ({ column, freq: numberIn(cell) }))
    .filter(({ column, freq }) => column > 0 && freq > 0)
  if (!columns.length) throw new Error(tr('csv_invalid_freq_header'))

  const angles = new Set<number>()
  const grid = new Map<string, number>()
  /** Empty cells: as loud as on axis, whatever the others were measured in. */
  const gaps = new Map<string, number>()
  for (const cells of lines) {
    const angle = Math.abs(numberIn(cells[0]))
    if (Number.isNaN(angle)) continue
    angles.add(angle)
    for (const { column, freq } of columns) {
      const db = numberIn(cells[column])
      if (!Number.isNaN(db)) (cells[column].trim() ? grid : gaps).set(polarKey(freq, angle), db)
    }
  }
  if (!angles.size) throw new Error(tr('csv_empty_or_header_only'))
  // A subwoofer's frequencies may pass for angles, but then the angle 0 stands in the header.
  const hasAxisInHeader = header.slice(1).some(cell => cell.trim() && numberIn(cell) === 0)
  if (Math.max(...angles) > FULL_CIRCLE || (hasAxisInHeader && !angles.has(0))) {
    throw new Error(tr('csv_invalid_freq_header'))
  }
  const ascending = (a: number, b: number) => a - b
  const freqs = columns.map(({ freq }) => freq).sort(ascending)
  const table = relativeToAxis({ freqs, angles: [...angles].sort(ascending), grid })
  return { ...table, grid: new Map([...gaps, ...table.grid]) }
}

const DECIMAL = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i

/** An empty cell reads as 0; a missing one, or any other text, is not a number. */
function numberIn(cell: string | undefined): number {
  const text = cell?.trim()
  if (text === '') return 0
  const value = text && DECIMAL.test(text) ? Number(text) : Number.NaN
  return Number.isFinite(value) ? value : Number.NaN
}

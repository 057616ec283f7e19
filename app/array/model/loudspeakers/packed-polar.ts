import type { StoredPolarTable } from '../array-project'
import type { PolarTable } from './polar-table'

/** A table as projects and design files keep it, or null without one. */
export function packPolar(table: PolarTable | null | undefined): StoredPolarTable | null {
  if (!Array.isArray(table?.freqs) || !Array.isArray(table.angles)) return null
  const grid = [...table.grid].filter(([, db]) => Number.isFinite(db))
  return { freqs: [...table.freqs], angles: [...table.angles], grid }
}

/** A table from a project or a file, or null when there is none in it. Entries without a level are left out. */
export function unpackPolar(packed: unknown): PolarTable | null {
  const { freqs, angles, grid } = (packed ?? {}) as Partial<Record<keyof StoredPolarTable, unknown>>
  if (!Array.isArray(freqs) || !Array.isArray(angles) || !Array.isArray(grid)) return null
  const levels = grid
    .filter(pair => Array.isArray(pair) && pair.length === 2)
    .map(([key, db]): [string, number] => [String(key), db === null ? Number.NaN : Number(db)])
    .filter(([, db]) => Number.isFinite(db))
  const table = { freqs: numbers(freqs), angles: numbers(angles), grid: new Map(levels) }
  return table.freqs.length && table.angles.length ? table : null
}

/** In order, whatever wrote the file: a look-up relies on it. */
const numbers = (list: unknown[]) =>
  list
    .map(Number)
    .filter(Number.isFinite)
    .sort((a, b) => a - b)

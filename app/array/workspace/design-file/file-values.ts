// What a file holds may be of any type.

export type Fields = Record<string, unknown>

/** A design file whose format, sizes and speakers are right. All else may still be missing or malformed. */
export interface CheckedDesign extends Fields {
  project: Fields & { room: Fields; aud: Fields; spk: Fields[]; mic: unknown[] }
  modelDefinitions?: Fields | null
}

/** Numbers may be written as text. An empty text reads as 0, and so does null, which is how NaN is saved. */
export const asNumber = (value: unknown): number =>
  value === null || typeof value === 'string' || typeof value === 'number' ? Number(value) : Number.NaN

export const isNumber = (value: unknown) => Number.isFinite(asNumber(value))

/** Fields that hold text, whatever it looks like. */
const TEXTS = new Set(['name', 'model', 'label', 'micName', 'projectId', 'projectName', '_sourceSig'])

/** For JSON.parse: reads numbers that are written as text, and names that are written as numbers. */
export function typed(key: string, value: unknown): unknown {
  if (TEXTS.has(key)) return typeof value === 'number' ? String(value) : value
  return typeof value === 'string' && value.trim() && isNumber(value) ? Number(value) : value
}

/** Gives a record what it lacks, or holds in another type. */
export function fill(record: object, defaults: object): void {
  const fields = record as Fields
  for (const [name, value] of Object.entries(defaults)) {
    if (typeof fields[name] !== typeof value) fields[name] = value
  }
}

import { isRecord } from '../../../core/is-record'

/** A number, or a text that is one, which the wire's single precision can hold; else null. */
export function wireNumber(given: unknown): number | null {
  const isNumeric = typeof given === 'number' || (typeof given === 'string' && given.trim() !== '')
  return isNumeric && Number.isFinite(Math.fround(Number(given))) ? Number(given) : null
}

/**
 * The value with these fields as numbers, or null when one of them is given and is none. The encoders would put a
 * default in its place, and a corner's default means "no filter".
 */
export function sendable<Value>(value: Value, numberFields: readonly (keyof Value & string)[]): Value | null {
  if (!isRecord(value)) return null
  const given = numberFields.filter(field => value[field] !== undefined && value[field] !== null)
  const numbers = given.map(field => [field, wireNumber(value[field])])
  return numbers.some(([, number]) => number === null) ? null : { ...value, ...Object.fromEntries(numbers) }
}

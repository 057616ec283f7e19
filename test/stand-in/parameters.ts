/** A parameter's fields in the order of the wire. */
export type Values = Record<string, number>

interface Family {
  from: number
  count: number
  /** What a new device holds. */
  start(index: number): Values
}

/**
 * Both EQ families use this: the one with six bands takes the first six frequencies. The order of
 * the keys is the order on the wire, here and in the other families.
 */
const eqBand = (index: number): Values => ({
  type: { 0: 0, 5: 2 }[index] ?? 1,
  hz: [80, 200, 500, 1500, 4000, 10_000, 12_000, 16_000][index],
  gain: 0,
  q: 1,
  enabled: 1,
})

const dynamicsBand = (index: number): Values => ({
  hz: [100, 500, 2500, 8000][index],
  q: 1,
  gain: 0,
  range: -6,
  threshold: -30,
  attack: 15,
  release: 150,
  bypassed: 1,
})

/**
 * An id is `from` plus the index, so the second family has 0x100 to 0x107. Ranges must not
 * overlap, or the later family would replace entries of the earlier one in the map.
 */
const FAMILIES: Family[] = [
  { from: 0, count: 6, start: eqBand },
  { from: 0x100, count: 8, start: eqBand },
  { from: 0x1000, count: 32, start: () => ({ low: 30, high: 0, order: 4 }) },
  { from: 0x2000, count: 32, start: () => ({ delay: 0 }) },
  { from: 0x3000, count: 4, start: dynamicsBand },
  { from: 0x4000, count: 1, start: () => ({ threshold: -3, release: 80, bypassed: 0 }) },
]

/** Every other field is a single-precision number. */
const BYTE_FIELDS = ['type', 'enabled', 'order', 'bypassed']
/**
 * Looked up by field name alone, so `threshold` has the same range in both families that have it.
 */
const LIMITS: Record<string, [number, number]> = {
  gain: [-18, 18],
  low: [0, 20_000],
  high: [0, 20_000],
  delay: [0, 100],
  threshold: [-60, 0],
}

/**
 * `start` runs once per id, since `takeValues` changes each object in place.
 */
export const startValues = () =>
  new Map(
    FAMILIES.flatMap(({ from, count, start }) =>
      Array.from({ length: count }, (_, index) => [from + index, start(index)] as const),
    ),
  )

export function packValues(values: Values): Buffer {
  const fields = Object.entries(values).map(([name, value]) => {
    if (BYTE_FIELDS.includes(name)) return Buffer.of(value)
    const field = Buffer.alloc(4)
    field.writeFloatLE(value)
    return field
  })
  return Buffer.concat(fields)
}

/** Writes `bytes` into `values`, each field held to the device's limits. True when one of them had to be. */
export function takeValues(values: Values, bytes: Buffer): boolean {
  let [at, clamped] = [0, false]
  for (const name of Object.keys(values)) {
    const isByte = BYTE_FIELDS.includes(name)
    const asked = isByte ? bytes[at] : bytes.readFloatLE(at)
    // A field without limits gets its own value as both bounds and passes unchanged. A gain of 20
    // becomes 18 and sets `clamped`.
    const [least, most] = LIMITS[name] ?? [asked, asked]
    values[name] = Math.min(most, Math.max(least, asked))
    clamped ||= values[name] !== asked
    at += isByte ? 1 : 4
  }
  return clamped
}

/** With the bounds crossed, the upper one holds. */
export const clamp = (value: number, low: number, high: number) => Math.min(high, Math.max(low, value))

/** The middle of something so long, moved no more than it takes to fit in. What is too long for that lies in the middle. */
export const middleWithin = (middle: number, length: number, low: number, high: number) =>
  length < high - low ? clamp(middle, low + length / 2, high - length / 2) : (low + high) / 2

export const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0)

export const sumOf = <Item>(items: readonly Item[], figure: (item: Item, index: number) => number) =>
  items.reduce((total, item, index) => total + figure(item, index), 0)

export const mean = (values: readonly number[]) => sum(values) / values.length

/** The first of `count` ascending things that is past some point, found in few steps; `count` when none is. */
export function firstPast(count: number, isPast: (index: number) => boolean): number {
  let [low, high] = [0, count]
  while (low < high) {
    const middle = (low + high) >> 1
    if (isPast(middle)) high = middle
    else low = middle + 1
  }
  return low
}

/** What a file holds in a number's place counts as 0. */
export const numberOr0 = (value: unknown): number => (Number.isFinite(value) ? (value as number) : 0)

/** Without the last digits that binary fractions leave: the inspector shows every digit. Adding 0 turns −0 into 0. */
export const rounded = (value: number, decimals: number) => Number(value.toFixed(decimals)) + 0

/** To one decimal; a half goes up. */
export const toTenth = (value: number) => Math.round(value * 10) / 10

/** "—" for what is no finite number. */
export const figure = (value: number | undefined, decimals = 1) =>
  value !== undefined && Number.isFinite(value) ? value.toFixed(decimals) : '—'

/** "+2.50", "+0.00", "-1.00" */
export const signed = (value: number, decimals: number) => (value >= 0 ? '+' : '') + figure(value, decimals)

/** "−1.5": with the real minus sign, which a small negative value keeps when it rounds to zero. */
export const fmt = (value: number, decimals = 1) => (value < 0 ? '−' : '') + Math.abs(value).toFixed(decimals)

/** A field of a stored record: a finite number, or a text that reads as one. Anything else counts as missing. */
export function storedNumber(value: unknown, whenMissing = 0): number {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  return Number.isFinite(number) ? (number as number) : whenMissing
}

/** So many equal things: a whole number of them, and at least one. */
export const wholeCount = (value: unknown) => Math.max(1, Math.round(storedNumber(value)))

/** A stored size, which counts as missing unless it is above 0. */
export const storedSize = (value: unknown, whenMissing: number): number =>
  Math.max(0, storedNumber(value, 0)) || whenMissing

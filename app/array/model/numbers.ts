/** With the bounds crossed, the upper one holds. */
export const clamp = (value: number, low: number, high: number) => Math.min(high, Math.max(low, value))

/** Without the last digits that binary fractions leave: the inspector shows every digit. */
export const rounded = (value: number, decimals: number) => Number(value.toFixed(decimals))

/** "−1.5": with the real minus sign, which a small negative value keeps when it rounds to zero. */
export const fmt = (value: number, decimals = 1) => (value < 0 ? '−' : '') + Math.abs(value).toFixed(decimals)

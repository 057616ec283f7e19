/** With the bounds crossed, the upper one holds. */
export const clamp = (value: number, low: number, high: number) => Math.min(high, Math.max(low, value))

/** "−1.5": with the real minus sign, which a small negative value keeps when it rounds to zero. */
export const fmt = (value: number, decimals = 1) => (value < 0 ? '−' : '') + Math.abs(value).toFixed(decimals)

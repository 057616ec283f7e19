// How the workspace writes its numbers.
import type { Polarity } from './dsp/gcc-phat'

/** "—" for what is no finite number. */
export const figure = (value: number | undefined, decimals = 1) =>
  value !== undefined && Number.isFinite(value) ? value.toFixed(decimals) : '—'

/** "+2.50", "+0.00", "-1.00" */
export const signed = (value: number, decimals: number) => (value >= 0 ? '+' : '') + figure(value, decimals)

/** "63 Hz", "1.25k Hz" */
export const hertzText = (hertz: number) =>
  hertz >= 1000 ? `${(hertz / 1000).toFixed(2)}k Hz` : `${hertz.toFixed(0)} Hz`

export const polarityText = (polarity: Polarity) => (polarity === 'normal' ? 'normal' : 'TERBALIK')

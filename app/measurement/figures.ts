// How the workspace writes its numbers.
import type { Polarity } from './dsp/gcc-phat'

/** "63 Hz", "1.25k Hz" */
export const hertzText = (hertz: number) =>
  hertz >= 1000 ? `${(hertz / 1000).toFixed(2)}k Hz` : `${hertz.toFixed(0)} Hz`

export const polarityText = (polarity: Polarity) => (polarity === 'normal' ? 'normal' : 'TERBALIK')

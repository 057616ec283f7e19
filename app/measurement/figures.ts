// How the workspace writes its numbers.
import type { HeardPolarity } from './dsp/polarity'

/** "63 Hz", "1.25k Hz" */
export const hertzText = (hertz: number) =>
  hertz >= 1000 ? `${(hertz / 1000).toFixed(2)}k Hz` : `${hertz.toFixed(0)} Hz`

const POLARITIES: Record<HeardPolarity, string> = { normal: 'normal', inverted: 'TERBALIK', unknown: '—' }
export const polarityText = (polarity: HeardPolarity) => POLARITIES[polarity]

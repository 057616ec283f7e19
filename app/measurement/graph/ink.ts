// The graphs' colours. They are read from the style on every use, so a change of theme needs no listener.
import { hexToRgba } from '../../shell/page-helpers'

const styleValue = (name: string) => getComputedStyle(document.documentElement).getPropertyValue(name).trim()

function inkOf(name: string, alpha: number): string {
  const hex = styleValue(name)
  return hexToRgba(/^#[0-9a-f]{6}$/i.test(hex) ? hex : '#edf0f7', alpha)
}

/** Grids, labels and the curves without a colour of their own. */
export const chartInk = (alpha: number) => inkOf('--t1', alpha)

/** One of the curves' colours in `measurement.css`. */
export const curveInk = (curve: 'mic' | 'ref' | 'amber' | 'coherence' | 'green', alpha: number) =>
  inkOf(`--meas-${curve}`, alpha)

/** A trace's colour; saturation and lightness in per cent. The light theme shades it. */
export const hueInk = (hue: number, saturation: number, lightness: number, alpha: number) =>
  `hsl(${hue} ${saturation}% ${lightness - Number.parseFloat(styleValue('--meas-shade'))}% / ${alpha})`

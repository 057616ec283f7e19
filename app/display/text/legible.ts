type Channels = number[]

/** Below this contrast ratio small text is a guess. */
const LEAST_CONTRAST = 3.5

const channelsOf = (hex: string): Channels => {
  const digits = hex.length === 4 ? hex.replace(/\w/g, '$&$&') : hex
  return [1, 3, 5].map(at => Number.parseInt(digits.slice(at, at + 2), 16))
}

/** Relative luminance of an sRGB colour, plus the 0.05 of flare that a contrast ratio counts with. */
function brightnessOf(color: Channels): number {
  const [r, g, b] = color.map(c => (c <= 10 ? c / 255 / 12.92 : ((c / 255 + 0.055) / 1.055) ** 2.4))
  return 0.2126 * r + 0.7152 * g + 0.0722 * b + 0.05
}

function strengthened(ink: string, ground: string): string {
  if (!/^#([0-9a-f]{3}){1,2}$/i.test(ink)) return ink
  const behind = brightnessOf(channelsOf(ground))
  const extreme = behind > 0.23 ? 0 : 255
  for (let share = 0; ; share += 0.05) {
    const color = channelsOf(ink).map(c => Math.round(c + share * (extreme - c)))
    const ratio = brightnessOf(color) / behind
    if (Math.max(ratio, 1 / ratio) < LEAST_CONTRAST) continue
    return `#${color.map(c => c.toString(16).padStart(2, '0')).join('')}`
  }
}

/**
 * Gives inks for text on this ground: a part's own colour, made just so much darker or lighter that it can be read.
 * Colours are "#" and three or six digits; any other ink is left as it is.
 */
export function legibleOn(ground: string): (ink: string) => string {
  const known = new Map<string, string>()
  return ink => {
    const legible = known.get(ink) ?? strengthened(ink, ground)
    known.set(ink, legible)
    return legible
  }
}

/** The map's colours, loudest first: colour i belongs to the level 3·i dB under the top of the scale. */
export const COLORS = [
  '#E63946',
  '#FB8500',
  '#FFB703',
  '#FFEA00',
  '#06D6A0',
  '#00E676',
  '#00B4D8',
  '#0077B6',
] as const
/** Levels from 24 dB under the top down, and levels that aren't finite numbers. */
export const BELOW = '#1D3557'

const DB_PER_COLOUR = 3
/** From the top of the scale to its last colour, dB. */
export const SCALE_SPAN_DB = (COLORS.length - 1) * DB_PER_COLOUR

type Rgb = readonly [red: number, green: number, blue: number]

/** "#" and six hexadecimal digits to bytes. */
export function hexToRgb(hex: string): Rgb {
  const value = Number.parseInt(hex.slice(1), 16)
  return [value >> 16, (value >> 8) & 255, value & 255]
}

export const COLOR_RGB = COLORS.map(hexToRgb)
export const BELOW_RGB = hexToRgb(BELOW)
const STOPS = [...COLOR_RGB, BELOW_RGB]

/** The colour of a level in dB on a scale whose loudest colour stands at `top`, blended between its neighbours. */
export function colorForSmooth(level: number, top: number): Rgb {
  if (!Number.isFinite(level)) return BELOW_RGB
  const position = Math.max(0, (top - level) / DB_PER_COLOUR)
  const stop = Math.floor(position)
  if (stop >= COLORS.length) return BELOW_RGB
  const from = STOPS[stop]
  const to = STOPS[stop + 1]
  const share = position - stop
  return [
    from[0] + (to[0] - from[0]) * share,
    from[1] + (to[1] - from[1]) * share,
    from[2] + (to[2] - from[2]) * share,
  ]
}

/** The automatic top: the loudest level rounded up to a whole colour, 0 when nothing sounds. */
export function scaleTopFor(loudest: number): number {
  return Number.isFinite(loudest) ? Math.ceil(loudest / DB_PER_COLOUR) * DB_PER_COLOUR : 0
}

/** The levels that the legend names: every 6 dB from the top, and the last colour's. */
export const legendLevels = (top: number) => [0, 6, 12, 18, SCALE_SPAN_DB].map(below => top - below)

import { firstPast } from '../../../core/numbers'
import { fontScale } from '../../shell/theme'

const EMOJI = "'Apple Color Emoji', 'Segoe UI Emoji', 'Noto Color Emoji', 'Noto Emoji'"

/** The window's two faces as `tokens.css` has them, for what is drawn. */
export const TEXT_FACE = `'Inter Variable', system-ui, sans-serif, ${EMOJI}`
export const FIGURES_FACE = `'JetBrains Mono Variable', ui-monospace, monospace, ${EMOJI}`

/** Sets the face for the next texts; `size` in px follows the user's text size. */
export function setFont(pen: CanvasRenderingContext2D, size: number, weight = 400, face = TEXT_FACE): void {
  pen.font = `${weight} ${size * fontScale()}px ${face}`
}

const figuresFonts = { normal: new Map<number, string>(), bold: new Map<number, string>() }

/** The figures face at `size` px. A canvas knows a text that it has had before much sooner than an equal new one. */
export function figuresFont(size: number, weight: 'normal' | 'bold' = 'normal'): string {
  const known = figuresFonts[weight]
  const font = known.get(size) ?? `${weight} ${size}px ${FIGURES_FACE}`
  known.set(size, font)
  return font
}

/** A canvas doesn't wait for a face. Whoever draws only once has to. */
export const facesLoaded = () =>
  Promise.allSettled([TEXT_FACE, FIGURES_FACE].map(face => document.fonts.load(`10px ${face}`)))

/** The text with as much of a name as there is room for, in the pen's present face. */
export function fitting(
  name: string,
  pen: CanvasRenderingContext2D,
  room: number,
  text = (name: string) => name,
): string {
  const isTooLong = (shown: string) => pen.measureText(shown).width > room
  if (!isTooLong(text(name))) return text(name)
  const letters = [...name]
  const shortened = (count: number) => text(`${letters.slice(0, count).join('')}…`)
  return shortened(Math.max(0, firstPast(letters.length, count => isTooLong(shortened(count))) - 1))
}

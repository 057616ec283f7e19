import type { Surface } from './surface'
import { writeClear } from './text/lettering'

/** For canvases that are dark in either theme. */
const BACKGROUND = '#0e1117'
/** Scales and other quiet texts on it. */
export const QUIET_INK = '#8a94aa'

export function clear({ pen, width, height }: Surface): void {
  pen.fillStyle = BACKGROUND
  pen.fillRect(0, 0, width, height)
}

/** Writes a text that no line runs through. */
export function writeOver(
  pen: CanvasRenderingContext2D,
  text: string,
  x: number,
  y: number,
  colour: string,
): void {
  pen.fillStyle = colour
  writeClear(pen, text, x, y, BACKGROUND)
}

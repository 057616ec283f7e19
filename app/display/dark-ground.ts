import type { Surface } from './surface'

/** For canvases that are dark in either theme. */
const BACKGROUND = '#0e1117'

export function clear({ pen, width, height }: Surface): void {
  pen.fillStyle = BACKGROUND
  pen.fillRect(0, 0, width, height)
}

/** Writes a text that stays readable where it crosses lines. */
export function writeOver(
  pen: CanvasRenderingContext2D,
  text: string,
  x: number,
  y: number,
  colour: string,
): void {
  pen.lineWidth = 3
  pen.lineJoin = 'round'
  pen.strokeStyle = BACKGROUND
  pen.strokeText(text, x, y)
  pen.fillStyle = colour
  pen.fillText(text, x, y)
}

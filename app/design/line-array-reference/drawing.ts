/*
 * Gives the plots a common start: an emptied canvas with its pen, its size in canvas pixels and a
 * text writer, plus a helper for open polylines.
 */
import { setFont } from '../../display/text/faces'

export interface Drawing {
  pen: CanvasRenderingContext2D
  width: number
  height: number
  write(text: string, x: number, y: number, align?: CanvasTextAlign, colour?: string): void
}

/** The canvas with this id, emptied to a dark ground; null when the page has none. */
export function startDrawing(id: string): Drawing | null {
  const canvas = document.getElementById(id)
  const pen = canvas instanceof HTMLCanvasElement ? canvas.getContext('2d') : null
  if (!pen) return null
  const { width, height } = pen.canvas
  pen.clearRect(0, 0, width, height)
  pen.fillStyle = '#0b0f1a'
  pen.fillRect(0, 0, width, height)
  // Font, alignment and fill are set on every call and stay set, so a caller must choose its own
  // fill again before painting shapes.
  const write: Drawing['write'] = (text, x, y, align = 'left', colour = '#8892b0') => {
    setFont(pen, 10)
    pen.textAlign = align
    pen.fillStyle = colour
    pen.fillText(text, x, y)
  }
  return { pen, width, height, write }
}

export function line(
  pen: CanvasRenderingContext2D,
  points: readonly (readonly [x: number, y: number])[],
): void {
  pen.beginPath()
  // After beginPath the first lineTo only moves the pen there.
  for (const [x, y] of points) pen.lineTo(x, y)
  pen.stroke()
}

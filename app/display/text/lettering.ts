// Texts on a canvas that keep clear of its lines. They are written in the pen's present face, alignment and colour.
import { toRadians } from '../../../core/geometry/angles'
import type { Point } from '../../../core/geometry/outline'
import type { Pen } from '../ink'

/** By its alignment, how much of a text's width lies to the left of its anchor. */
export const SHARE_BEFORE = { left: 0, center: 0.5, right: 1 }

/** Free room around the letters, px. */
const MARGIN = 2

/** Takes away what lies under a text and writes it. Without a `ground` colour the canvas's background shows there. */
export function writeClear(pen: Pen, text: string, x: number, y: number, ground?: string): void {
  if (!text) return
  const letters = pen.measureText(text)
  const [left, up] = [letters.actualBoundingBoxLeft + MARGIN, letters.actualBoundingBoxAscent + MARGIN]
  const [right, down] = [letters.actualBoundingBoxRight + MARGIN, letters.actualBoundingBoxDescent + MARGIN]
  const box = [x - left, y - up, left + right, up + down] as const
  if (ground) {
    const colour = pen.fillStyle
    pen.fillStyle = ground
    pen.fillRect(...box)
    pen.fillStyle = colour
  } else pen.clearRect(...box)
  pen.fillText(text, x, y)
}

/** Names a spoke of a polar plot by its angle (0° up, 90° to the right), just beyond its `end`. */
export function writeSpokeAngle(pen: Pen, degrees: number, end: Point): void {
  const text = `${degrees}°`
  const { width, actualBoundingBoxAscent: height } = pen.measureText(text)
  const x = end.x + Math.sin(toRadians(degrees)) * (width / 2 + 2 * MARGIN)
  const y = end.y - Math.cos(toRadians(degrees)) * (height / 2 + 2 * MARGIN)
  pen.fillText(text, Math.max(1, x - width / 2), y + height / 2)
}

/** The lines of a text that is broken between its words, so that each fits into `room`. */
export function wrapped(pen: Pen, text: string, room: number): string[] {
  const lines: string[] = []
  for (const word of text.split(' ')) {
    const longer = `${lines.at(-1)} ${word}`
    if (lines.length > 0 && pen.measureText(longer).width <= room) lines[lines.length - 1] = longer
    else lines.push(word)
  }
  return lines
}

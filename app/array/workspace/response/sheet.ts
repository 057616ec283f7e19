import { fontScale } from '../../../shell/theme'

const FACE = "'Inter Variable', system-ui, sans-serif"

/** A canvas to draw on in CSS pixels. */
export interface Sheet {
  pen: CanvasRenderingContext2D
  w: number
  h: number
  /** Display pixels per CSS pixel. */
  ratio: number
}

/** Clears a canvas and gives it the display's own pixels; null while it isn't laid out. */
export function cleanSheet(canvas: HTMLCanvasElement): Sheet | null {
  const { clientWidth: w, clientHeight: h } = canvas
  if (!w || !h) return null
  const ratio = window.devicePixelRatio || 1
  canvas.width = Math.round(w * ratio)
  canvas.height = Math.round(h * ratio)
  const pen = canvas.getContext('2d')!
  pen.scale(ratio, ratio)
  pen.lineJoin = 'round'
  return { pen, w, h, ratio }
}

/** `size` in px at the user's text size. */
export function setFont({ pen }: Sheet, size: number, weight = 400): void {
  pen.font = `${weight} ${size * fontScale()}px ${FACE}`
}

/** A rule that fills whole pixels of the display: `length` from (x, y) to the right, or down. */
export function rule({ pen, ratio }: Sheet, x: number, y: number, length: number, down = false): void {
  const snapped = (value: number) => Math.round(value * ratio) / ratio
  const width = Math.max(1, Math.floor(ratio)) / ratio
  pen.fillRect(snapped(x), snapped(y), down ? width : length, down ? length : width)
}

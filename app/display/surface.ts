/** A canvas to draw on in CSS pixels. */
export interface Surface {
  pen: CanvasRenderingContext2D
  width: number
  height: number
  /** Display pixels per CSS pixel. */
  ratio: number
}

/**
 * For the context of a picture that is kept outside the page and shown from there. Off the graphics card, it outlives a
 * display driver that starts anew, of which nobody would hear.
 */
export const KEPT_PICTURE: CanvasRenderingContext2DSettings = { willReadFrequently: true }

const lastSizes = new WeakMap<HTMLCanvasElement, { width: number; height: number }>()

/** False while the canvas's view is hidden. */
export const isLaidOut = (canvas: HTMLCanvasElement) => canvas.clientWidth > 0 && canvas.clientHeight > 0

/** Clears a canvas and gives it the display's own pixels. One that isn't laid out keeps its last size. */
export function fitCanvasToDisplay(canvas: HTMLCanvasElement): Surface {
  const size = isLaidOut(canvas)
    ? { width: canvas.clientWidth, height: canvas.clientHeight }
    : (lastSizes.get(canvas) ?? { width: canvas.width, height: canvas.height })
  lastSizes.set(canvas, size)

  const ratio = window.devicePixelRatio || 1
  canvas.width = Math.round(size.width * ratio)
  canvas.height = Math.round(size.height * ratio)
  const pen = canvas.getContext('2d')!
  pen.setTransform(ratio, 0, 0, ratio, 0, 0)
  return { pen, ...size, ratio }
}

/** The same for a drawing of `width` by `height` units that is stretched to the canvas's width. */
export function fitUnitsToDisplay(canvas: HTMLCanvasElement, width: number, height: number): Surface {
  const ratio = ((canvas.clientWidth || width) / width) * (window.devicePixelRatio || 1)
  canvas.width = Math.round(width * ratio)
  canvas.height = Math.round(height * ratio)
  const pen = canvas.getContext('2d')!
  pen.setTransform(ratio, 0, 0, ratio, 0, 0)
  return { pen, width, height, ratio }
}

/** A rule that fills whole pixels of the display: `length` from (x, y) to the right, or down. */
export function rule({ pen, ratio }: Surface, x: number, y: number, length: number, down = false): void {
  const snapped = (value: number) => Math.round(value * ratio) / ratio
  const width = Math.max(1, Math.floor(ratio)) / ratio
  pen.fillRect(snapped(x), snapped(y), down ? width : length, down ? length : width)
}

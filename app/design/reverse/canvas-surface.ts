import { fontScale } from '../../shell/theme'

/** A canvas to draw on in CSS pixels. */
export interface Surface {
  context: CanvasRenderingContext2D
  width: number
  height: number
}

const BACKGROUND = '#0e1117'
const TEXT = '"Inter Variable", Inter, sans-serif'
const FIGURES = '"JetBrains Mono Variable", monospace'

const sizes = new WeakMap<HTMLCanvasElement, { width: number; height: number }>()

/** Gives a canvas the display's own pixels. One that isn't laid out, its view being hidden, keeps its last size. */
export function fitCanvasToDisplay(canvas: HTMLCanvasElement): Surface {
  const { clientWidth, clientHeight } = canvas
  const isLaidOut = clientWidth > 0 && clientHeight > 0
  const size = isLaidOut
    ? { width: clientWidth, height: clientHeight }
    : (sizes.get(canvas) ?? { width: canvas.width, height: canvas.height })
  sizes.set(canvas, size)

  const ratio = window.devicePixelRatio || 1
  canvas.width = Math.round(size.width * ratio)
  canvas.height = Math.round(size.height * ratio)
  const context = canvas.getContext('2d')!
  context.setTransform(ratio, 0, 0, ratio, 0, 0)
  return { context, ...size }
}

export function clear({ context, width, height }: Surface): void {
  context.fillStyle = BACKGROUND
  context.fillRect(0, 0, width, height)
}

/** Sets the face for the next texts: `size` in px at the user's text size, figures in the face for numbers. */
export function setFont(context: CanvasRenderingContext2D, size: number, style?: 'bold' | 'figures'): void {
  const face = style === 'figures' ? FIGURES : TEXT
  context.font = `${style === 'bold' ? '600 ' : ''}${size * fontScale()}px ${face}`
}

/** Writes a text that stays readable where it crosses lines. */
export function writeOver(
  context: CanvasRenderingContext2D,
  text: string,
  x: number,
  y: number,
  colour: string,
): void {
  context.lineWidth = 3
  context.lineJoin = 'round'
  context.strokeStyle = BACKGROUND
  context.strokeText(text, x, y)
  context.fillStyle = colour
  context.fillText(text, x, y)
}

/** A mouse event or a touch. */
export interface Pointer {
  clientX: number
  clientY: number
  /** 0 is the main one; a touch has none. */
  button?: number
}

/** Where the pointer is on a canvas, in its CSS pixels. */
export function pointOn(canvas: Element, { width, height }: Surface, pointer: Pointer) {
  const shown = canvas.getBoundingClientRect()
  return {
    x: ((pointer.clientX - shown.left) * width) / shown.width,
    y: ((pointer.clientY - shown.top) * height) / shown.height,
  }
}

/** The nearest of `items` closer than `reach` pixels to a point; of two as near the earlier one. */
export function nearest<T>(
  items: readonly T[],
  place: (item: T) => { x: number; y: number },
  point: { x: number; y: number },
  reach: number,
): T | null {
  let found: T | null = null
  let least = reach
  for (const item of items) {
    const at = place(item)
    const distance = Math.hypot(at.x - point.x, at.y - point.y)
    if (distance < least) [found, least] = [item, distance]
  }
  return found
}

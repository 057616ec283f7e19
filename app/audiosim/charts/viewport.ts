import { clamp } from '../../../core/numbers'

/** The part of a chart's x range that is shown, as shares of it in the axis's own scale. */
export interface Viewport {
  x0: number
  x1: number
}

export const wholeRange = (): Viewport => ({ x0: 0, x1: 1 })

const NARROWEST = 0.01

/** A window that would cross an end is shifted back inside. */
function windowFrom(start: number, span: number): Viewport {
  const x0 = clamp(start, 0, 1 - span)
  return { x0, x1: Math.min(1, x0 + span) }
}

/** What lies at share `at` of the window stays there. Scrolling down, `wheelPx` above 0, widens the view. */
export function zoomed({ x0, x1 }: Viewport, at: number, wheelPx: number): Viewport {
  const span = clamp((x1 - x0) * Math.exp(0.001 * wheelPx), NARROWEST, 1)
  return windowFrom(x0 + at * (x1 - x0) - at * span, span)
}

/** The curve follows a drag by this share of the window. */
export const panned = ({ x0, x1 }: Viewport, share: number) => windowFrom(x0 - share * (x1 - x0), x1 - x0)

/*
 * Lends one chart canvas at a time to the floating window and puts it back on closing. Popping out
 * records the canvas's place in `floatChartOrigin` before moving it; closing reads that record,
 * restores canvas and card, and clears it. Null therefore means that no chart is out, and closing
 * then does nothing.
 */
import { page, publish } from '../page'
import { t } from '../page-helpers'
import { type FloatingWindow, moveByHead, openFloating } from './floating-window'

/** Where the chart in the floating window came from. */
interface FloatChartOrigin {
  canvasId: string
  parent: Element
  /** The element it stood before; null when it was the last. */
  next: Element | null
  /** The card hidden meanwhile. */
  cardId?: string
}

export let floatChartOrigin: FloatChartOrigin | null = null

const byId = (id: string) => document.getElementById(id)

function floatingChart(): FloatingWindow | undefined {
  const element = byId('floatChartWin')
  return element ? { element, widest: 820, highest: 430 } : undefined
}

function setCardHidden(cardId: string | undefined, hidden: boolean): void {
  const card = cardId && byId(cardId)
  if (card) card.hidden = hidden
}

const refit = (canvasId: string) => setTimeout(() => page.resizeMultiwayChart?.(canvasId), 60)

/** Moves a chart's own canvas into the floating window, so the same chart goes on drawing there. */
function popOutChart(canvasId: string, title: string, cardId?: string): void {
  const floating = floatingChart()
  const body = byId('floatChartBody')
  const canvas = byId(canvasId)
  if (!floating || !body || !canvas) return
  // Brings home the chart that is out before its origin is overwritten. If it is this same canvas,
  // its parent below is again its real one, not the floating window's body.
  closeFloatChart()
  if (!canvas.parentElement) return

  // Read before the move, which would change both parent and next sibling.
  floatChartOrigin = { canvasId, parent: canvas.parentElement, next: canvas.nextElementSibling, cardId }
  body.append(canvas)
  t('floatChartTitle', title)
  setCardHidden(cardId, true)
  openFloating(floating)
  refit(canvasId)
}

export function closeFloatChart(): void {
  if (!floatChartOrigin) return
  const { canvasId, parent, next, cardId } = floatChartOrigin
  const canvas = byId(canvasId)
  // The neighbour may have been removed or moved meanwhile, and insertBefore would throw; with
  // null the canvas goes to the end of its parent.
  if (canvas) parent.insertBefore(canvas, next?.parentElement === parent ? next : null)
  setCardHidden(cardId, false)
  const floating = byId('floatChartWin')
  if (floating) floating.hidden = true
  floatChartOrigin = null
  refit(canvasId)
}

export function initFloatChartDrag(): void {
  const floating = floatingChart()
  const head = byId('floatChartHead')
  if (floating && head) moveByHead(floating, head)
}

const published = publish({
  popOutChart,
  closeFloatChart,
  initFloatChartDrag,
  // A getter, because the variable is reassigned; a plain property would hold the null of load
  // time.
  get floatChartOrigin() {
    return floatChartOrigin
  },
})
declare module '../page' {
  interface Page extends MembersOf<typeof published> {}
}

import { neighbours } from '../neighbours'
import { publish } from '../page'
import { t } from '../page-helpers'
import { onContentReady } from '../start-up'

/** Where the chart in the floating window came from. */
export interface FloatChartOrigin {
  canvasId: string
  parent: Element
  /** The element it stood before; null when it was the last. */
  next: Element | null
  /** The card hidden meanwhile. */
  cardId?: string
}

let floatChartOrigin: FloatChartOrigin | null = null

const byId = (id: string) => document.getElementById(id)

function setCardHidden(cardId: string | undefined, hidden: boolean): void {
  const card = cardId && byId(cardId)
  if (card) card.hidden = hidden
}

const refit = (canvasId: string) => setTimeout(() => neighbours.resizeMultiwayChart?.(canvasId), 60)

/** Moves a chart's own canvas into the floating window, so the same chart goes on drawing there. */
export function popOutChart(canvasId: string, title: string, cardId?: string): void {
  const floating = byId('floatChartWin')
  const body = byId('floatChartBody')
  const canvas = byId(canvasId)
  if (!floating || !body || !canvas) return
  closeFloatChart()
  if (!canvas.parentElement) return

  floatChartOrigin = { canvasId, parent: canvas.parentElement, next: canvas.nextElementSibling, cardId }
  body.append(canvas)
  t('floatChartTitle', title)
  setCardHidden(cardId, true)

  const width = Math.min(820, window.innerWidth - 32)
  const height = Math.min(430, window.innerHeight - 32)
  Object.assign(floating.style, {
    width: `${width}px`,
    height: `${height}px`,
    left: `${Math.max(8, (window.innerWidth - width) / 2)}px`,
    top: `${Math.max(8, (window.innerHeight - height) / 2)}px`,
  })
  floating.hidden = false
  refit(canvasId)
}

export function closeFloatChart(): void {
  if (!floatChartOrigin) return
  const { canvasId, parent, next, cardId } = floatChartOrigin
  const canvas = byId(canvasId)
  if (canvas) parent.insertBefore(canvas, next?.parentElement === parent ? next : null)
  setCardHidden(cardId, false)
  const floating = byId('floatChartWin')
  if (floating) floating.hidden = true
  floatChartOrigin = null
  refit(canvasId)
}

/** The window moves by its head and never leaves the screen on the left or at the top, where its head is. */
export function initFloatChartDrag(): void {
  const floating = byId('floatChartWin')
  const head = byId('floatChartHead')
  if (!floating || !head) return
  let grip: { x: number; y: number } | undefined

  head.addEventListener('mousedown', event => {
    if (event.target instanceof Element && event.target.closest('button')) return
    const { left, top } = floating.getBoundingClientRect()
    grip = { x: event.clientX - left, y: event.clientY - top }
    event.preventDefault()
  })
  document.addEventListener('mousemove', event => {
    if (!grip) return
    floating.style.left = `${Math.max(0, event.clientX - grip.x)}px`
    floating.style.top = `${Math.max(0, event.clientY - grip.y)}px`
  })
  document.addEventListener('mouseup', () => {
    grip = undefined
  })
}

onContentReady(initFloatChartDrag)

declare module '../page' {
  interface Page {
    popOutChart: typeof popOutChart
    closeFloatChart: typeof closeFloatChart
    initFloatChartDrag: typeof initFloatChartDrag
    readonly floatChartOrigin: FloatChartOrigin | null
  }
}
publish({
  popOutChart,
  closeFloatChart,
  initFloatChartDrag,
  get floatChartOrigin() {
    return floatChartOrigin
  },
})

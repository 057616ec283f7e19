import { closeFloatChart, floatChartOrigin } from '../../shell/dialogs/floating-chart'
import { tr } from '../../shell/i18n/tr'
import { page, publish } from '../../shell/page'
import { isMultiWayActive } from '../form-values'

const CANVAS = 'cMultiwaySPL'

/** The chart's place and state in the Simulation view; none while it isn't borrowed. */
let revMwChartOrigin: { parent: Element; next: Element | null; wasDraggable: boolean } | null = null

const byId = (id: string) => document.getElementById(id)
const refit = () => setTimeout(() => page.resizeMultiwayChart?.(CANVAS), 60)

/**
 * Shows the Simulation view's live multi-way chart here while that mode is on, and the single-box editor otherwise. The
 * chart's own canvas moves between three homes: its card, this view and the floating window, which sends it back to
 * where it took it from.
 */
export function syncReverseMultiWayView(): void {
  const card = byId('revMwChartCard')
  const singleBand = byId('revSingleBandSection')
  const host = byId('revMwChartHost')
  const canvas = byId(CANVAS)
  if (!card || !singleBand || !host || !canvas) return
  card.hidden = !isMultiWayActive()
  singleBand.hidden = isMultiWayActive()
  if (isMultiWayActive()) borrow(canvas, host)
  else giveBack(canvas, host)
}

function borrow(canvas: HTMLElement, host: HTMLElement): void {
  if (canvas.parentElement === host) return
  if (floatChartOrigin?.canvasId === CANVAS) {
    host.innerHTML = `<p class="note" data-i18n="rev_chart_popped_out">${tr('rev_chart_popped_out')}</p>`
    return
  }
  if (!canvas.parentElement) return
  const wasDraggable = page.__mwDragXoEnabled ?? false
  revMwChartOrigin = { parent: canvas.parentElement, next: canvas.nextElementSibling, wasDraggable }
  host.replaceChildren(canvas)
  refit()
  page.__mwDragXoEnabled = true
}

function giveBack(canvas: HTMLElement, host: HTMLElement): void {
  if (!revMwChartOrigin) return
  // Popped out of this view, it would come back to a card that is hidden now.
  if (floatChartOrigin?.parent === host) closeFloatChart()
  if (canvas.parentElement !== host) return
  const { parent, next, wasDraggable } = revMwChartOrigin
  parent.insertBefore(canvas, next?.parentElement === parent ? next : null)
  revMwChartOrigin = null
  page.__mwDragXoEnabled = wasDraggable
  refit()
}

/** The Simulation view has opened, and wants its chart. */
function returnMultiwayChart(): void {
  const host = byId('revMwChartHost')
  const canvas = byId(CANVAS)
  if (host && canvas) giveBack(canvas, host)
}

const published = publish({ syncReverseMultiWayView, returnMultiwayChart })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

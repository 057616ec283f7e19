// The graphs take the height that the window leaves them, so that the workspace needs no scroll bar.
import { g } from '../../shell/page-helpers'
import type { Panel } from '../state'

/** What stays free below the last graph, px. */
const MARGIN = 20
/** The upper panel's share when both show a graph. */
const MAIN_RATIO = 0.68

/** In a narrow window the page scrolls as a whole, and the graphs keep the heights of the style sheet. */
const narrowWindow = matchMedia('(max-width: 700px)')

const boxOf = (id: string) => document.getElementById(id)?.getBoundingClientRect() ?? new DOMRect()
const isDisplayed = (id: string) => boxOf(id).width > 0

function setHeight(id: string, height: number): void {
  const style = document.getElementById(id)?.style
  if (narrowWindow.matches) style?.removeProperty('height')
  else style?.setProperty('height', `${height}px`, 'important')
}

/** From an element's top to the bottom of the main column, however far that is scrolled. */
const roomFrom = (id: string) =>
  boxOf('meas-main').bottom - boxOf(id).top - (document.getElementById('meas-main')?.scrollTop ?? 0)

function fillDownwards(id: string, least: number): void {
  if (isDisplayed(id)) setHeight(id, Math.max(least, Math.floor(roomFrom(id) - MARGIN)))
}

const graphsOf = (p: Panel) => [`meas-rta-canvas-${p}`, `meas-rta-spectro-${p}`]

function setPanelHeight(p: Panel, height: number): void {
  for (const id of graphsOf(p)) setHeight(id, Math.max(120, height))
}

/** None while the panel shows its cards, which size themselves. */
const shownGraph = (p: Panel) =>
  g(`meas-rta-view-${p}`) === 'splcards' ? undefined : graphsOf(p).find(isDisplayed)

function syncRtaCanvasHeight(): void {
  const [upper, lower] = [shownGraph('A'), shownGraph('B')]
  if (!upper) {
    if (lower) setPanelHeight('B', Math.floor(roomFrom(lower) - MARGIN))
    return
  }
  const graphs = boxOf(upper).height + (lower ? boxOf(lower).height : 0)
  const allElse = boxOf('meas-rta-slotpanel-B').bottom - boxOf(upper).top - graphs
  const room = roomFrom(upper) - allElse - MARGIN
  if (!lower) {
    setPanelHeight('A', Math.floor(room))
    return
  }
  const available = Math.max(240, room)
  const lowerHeight = Math.max(120, Math.floor(available * (1 - MAIN_RATIO)))
  setPanelHeight('B', lowerHeight)
  setPanelHeight('A', Math.floor(available - lowerHeight))
}

function syncEqCanvasHeight(): void {
  if (!isDisplayed('meas-eq-canvasBefore')) return
  const captions = boxOf('meas-eq-captionPhase').height + boxOf('meas-eq-captionAfter').height
  const available = Math.max(360, roomFrom('meas-eq-canvasBefore') - captions - 30)
  setHeight('meas-eq-canvasBefore', Math.max(140, Math.round(0.36 * available)))
  setHeight('meas-eq-canvasPhase', Math.max(100, Math.round(0.24 * available)))
  setHeight('meas-eq-canvasAfter', Math.max(140, Math.round(0.4 * available)))
}

/** Only what is displayed is fitted. */
function fitGraphs(): void {
  syncRtaCanvasHeight()
  fillDownwards('meas-tf-canvas', 250)
  fillDownwards('meas-xover-canvas', 440)
  syncEqCanvasHeight()
}

/** Window, header, sidebar, tab, view or a toolbar that wraps: whatever changes the room changes one of these. */
export function keepGraphsFitted(): void {
  const sizes = new ResizeObserver(() => requestAnimationFrame(fitGraphs))
  for (const element of document.querySelectorAll(
    '#meas-main, #meas-main :is(.bar, .meas-splCards), #meas-xover-bands',
  ))
    sizes.observe(element)
}

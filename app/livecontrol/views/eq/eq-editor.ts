/*
 * Joins the EQ's table, fields, graph, toolbar and spectrum trace into one card over a single
 * provider. The values shown come from `bands`, so an edit goes out through `bands.write` and the
 * card is repainted once that has ended, well or not. While a handle is dragged, `dragPreview`
 * lies over the selected band in the graph and each movement is queued as a write. Painting and
 * dragging share `selectedBand`, `dragPreview` and `graphWidth`. The returned function ends the
 * card, the link doubts, the size watcher and the feed.
 */
import { html } from 'lit-html'
import type { SpectrumSnapshot } from '../../../../contract/spectrum-snapshot'
import { type Drag, dragHandles } from '../../components/handle-drag'
import { latestWrites } from '../../components/latest-write'
import { IN_DOUBT, linkDoubts, TO_READ_ANEW } from '../../components/link-doubt'
import { draggedFrequency, draggedGain } from '../../components/plot'
import { notSent } from '../../components/status'
import { mountCard } from '../../components/view-card'
import type { ParameterProvider, WriteResult } from '../../providers/parameter-provider'
import { defaultEqFixture } from '../../providers/simulation-provider'
import type { SpectrumBus } from '../../spectrum/spectrum-bus'
import { spectrumFeed } from '../../spectrum/spectrum-feed'
import { tracePoints } from '../../spectrum/spectrum-points'
import { type EqBandValue, isPassFilter } from '../../transport/transport'
import { bandDetail, bandTable } from './band-panels'
import { eqBands, faultOfNumber, type NumberField } from './eq-bands'
import { eqGraph } from './eq-graph'
import { eqPlot, GRAPH_H, GRAPH_W } from './eq-response'
import { eqToolbar } from './eq-toolbar'

/**
 * A state not listed here, such as SENDING or PREVIEWED, gets no tone.
 */
const TONE_OF_STATE: Record<string, string> = {
  APPLIED: 'ok',
  OUT_OF_RANGE: 'warn',
  FAILED: 'bad',
  PROTECTED: 'bad',
}

/**
 * The parametric EQ editor, on a device or on a preview alike. It shows what the provider holds and repaints after its
 * own actions and changes of the link only. Returns its unmount.
 *
 * @param header leads every repaint; as a function it is asked each time
 */
export function mountEqEditor(
  container: Element,
  provider: ParameterProvider,
  header?: unknown,
  bandIds: readonly string[] = Object.keys(defaultEqFixture().parameters),
  { spectrumBus }: { spectrumBus?: SpectrumBus | null } = {},
): () => void {
  const card = mountCard(container, 'eq-editor')
  const isPreview = provider.mode === 'SIMULATION'
  // `bands` and `doubts` need each other. The arrow function looks `doubts` up only when a band
  // settles; passing `doubts.settle` itself would fail here, as `doubts` isn't initialised yet.
  const bands = eqBands(provider, bandIds, showWriteState, id => doubts.settle(id))
  const doubts = linkDoubts<string>({
    // A preview has no device to lose touch with, so none of its bands falls into doubt. On a
    // device only the loaded ones can.
    shown: () => (isPreview ? [] : bandIds.filter(bands.get)),
    doubt: () => {
      clipboardMessage = ''
      showState(IN_DOUBT.text, IN_DOUBT.tone)
    },
    paint: () => paint(),
  })
  const editor = { bands, say, select, updateBand, updateNumber }
  // This callback doesn't repaint as long as a drag preview exists; `end` clears the preview and
  // paints.
  const queueDragWrite = latestWrites<string>(() => dragPreview || paint())
  let selectedBand = bandIds[2] ?? bandIds[0]
  /** Where the selected band is held while it is dragged. */
  let dragPreview: Partial<EqBandValue> | undefined
  let clipboardMessage = ''
  let graphWidth = GRAPH_W

  const feed = spectrumFeed(spectrumBus, showTrace, 'eqView')
  const drawing = () => card.find<SVGSVGElement>('.lc-graph > svg')

  function paint(): void {
    card.show(html`${header instanceof Function ? header() : header}
      ${doubts.note(TO_READ_ANEW)}
      ${eqToolbar(editor)}
      <p class="note eq-message" aria-live="polite">${clipboardMessage}</p>
      ${feed.controls}
      <div class="lc-graph"><svg viewBox="0 0 ${graphWidth} ${GRAPH_H}" role="img" aria-label="EQ response"></svg></div>
      <div class="eq-panels">
        ${bandTable(editor, selectedBand)}
        <div class="inset eq-detail">${bandDetail(editor, selectedBand)}<p id="eq-preview-state" role="status"></p></div>
      </div>`)
    // The template above leaves the svg empty, so its content has to be drawn after the card is in
    // place.
    drawGraph()
  }

  function drawGraph(): void {
    // The preview is laid over a copy of the selected band, so what the provider holds isn't
    // touched by drawing.
    const values = bands
      .values()
      .map((band, i) => band && (bandIds[i] === selectedBand ? { ...band, ...dragPreview } : band))
    card.show(eqGraph(eqPlot(graphWidth), bandIds, values, selectedBand), drawing())
  }

  function showTrace(reading: SpectrumSnapshot | null): void {
    card.find('.lc-trace')?.setAttribute('points', reading ? tracePoints(eqPlot(graphWidth), reading) : '')
  }

  /** Apart from the rest: a repaint while a write is out would put the old value back into its field. */
  function showState(text: string, tone = ''): void {
    card.show(html`<span class="lc-status ${tone}">${text}</span>`, card.find('#eq-preview-state'))
  }

  function showWriteState(state: WriteResult['status']): void {
    showState(isPreview ? `${state} (not applied to any VIZ)` : state, TONE_OF_STATE[state])
  }

  function say(message: string): void {
    clipboardMessage = message
    paint()
  }

  function select(id: string): void {
    selectedBand = id
    if (isPreview) showState('')
    paint()
  }

  function updateBand(id: string, patch: Partial<EqBandValue>): void {
    bands
      .write(id, patch)
      .catch(error => console.error('[Live Control] write failed:', error))
      .then(paint)
  }

  function updateNumber(id: string, field: NumberField, value: number): void {
    const fault = faultOfNumber(field, value)
    if (fault) {
      // First make earlier writes outdated, then show the message: a write still under way would
      // otherwise put its own state over it when it ends.
      bands.supersedeState()
      showState(`${notSent()}: ${fault}`, 'bad')
      paint()
    } else updateBand(id, { [field]: value })
  }

  function startDrag(id: string): Drag {
    selectedBand = id
    // Empty but truthy, so repaints from queued writes are held back from the press on, before the
    // first movement.
    dragPreview = {}
    return {
      move({ x, y }) {
        const plot = eqPlot(graphWidth)
        const freq_hz = draggedFrequency(plot, x)
        // A pass filter follows the pointer sideways only; its gain is left out of the patch and
        // stays as it was.
        const patch = isPassFilter(bands.get(id)?.type)
          ? { freq_hz }
          : { freq_hz, gain_db: draggedGain(plot, y) }
        dragPreview = patch
        queueDragWrite(id, () => bands.write(id, patch))
      },
      end() {
        dragPreview = undefined
        paint()
      },
    }
  }

  /** One unit keeps the same size on both axes, so that the graph is never stretched. */
  function fitPlotToFrame(): void {
    const { width, height } = drawing().getBoundingClientRect()
    // The height stays at 320 units and the width follows the frame: 1200 by 400 pixels give 1200
    // * 320 / 400 = 960. At least 61, because the plot runs from 40 to the width less 20, and its
    // right edge must stay beyond its left one.
    const fitting = Math.max(61, Math.round((width * GRAPH_H) / height))
    // A hidden frame measures 0 and has no usable ratio. A difference of one unit is ignored, so
    // that rounding doesn't cause repaints.
    if (width === 0 || height === 0 || Math.abs(fitting - graphWidth) <= 1) return
    graphWidth = fitting
    paint()
  }

  // The order matters: measuring, the drag handles and the size watcher all look up elements that
  // exist only after the first paint.
  paint()
  fitPlotToFrame()
  dragHandles(drawing(), handle => startDrag(handle.band!), drawGraph)
  const sizeWatcher = new ResizeObserver(fitPlotToFrame)
  sizeWatcher.observe(card.find('.lc-graph'))

  return () => {
    card.unmount()
    doubts.end()
    sizeWatcher.disconnect()
    feed.end()
  }
}

/*
 * Joins the four EQ bands, the limiter and the test signal's spectrum in one card. Settings and
 * signal take separate paths: `paint` draws the whole card after a change of settings or status,
 * while `showReading` advances the envelopes and refreshes just the trace, the live response and
 * the meters. Drags and knobs change the selected band's values in place, and `writeBand` sends
 * them. The card must be painted once before the drag handles are attached and the device is read.
 */
import { html } from 'lit-html'
import type { SpectrumSnapshot } from '../../../../contract/spectrum-snapshot'
import { clamp } from '../../../../core/numbers'
import { type Drag, dragHandles } from '../../components/handle-drag'
import { linkBadge, linkDoubts, TO_READ_ANEW } from '../../components/link-doubt'
import { draggedFrequency, draggedGain } from '../../components/plot'
import { mountCard, viewHead } from '../../components/view-card'
import type { SpectrumBus } from '../../spectrum/spectrum-bus'
import { spectrumFeed } from '../../spectrum/spectrum-feed'
import { tracePoints } from '../../spectrum/spectrum-points'
import { AT_REST, DYNAMICS_PLOT, followed } from './dynamic-eq'
import { type DynamicsBand, type DynamicsTransport, dynamicsBands } from './dynamics-bands'
import { dynamicsGraph, liveResponse, reductionMeters } from './dynamics-graph'
import { knobRow } from './knobs'
import { type LimiterTransport, limiterTable } from './limiter-table'

const NOTE =
  'A four-band multiband dynamic EQ and a single limiter. Their values are read from and written to the device over the wire protocol. The spectrum trace is the analysis of a test signal played on this computer, not audio captured by the device. A field-user link cannot write these parameters.'

/** The cabinet's dynamic EQ, with a picture of what it does to the test signal, and its limiter. */
export function renderDynamicsLimiterView(
  container: Element,
  deviceId: string,
  transport: DynamicsTransport & LimiterTransport,
  sharedSpectrumBus?: SpectrumBus | null,
) {
  const card = mountCard(container, 'dyn-view')
  // `doubts` is declared below and read only when a band has been applied; calling this callback
  // during construction would throw.
  const bands = dynamicsBands(transport, paint, band => doubts.settle(band))
  const limiter = limiterTable(transport, paint, () => doubts.settle(limiter))
  const doubts = linkDoubts<DynamicsBand | typeof limiter>({
    // What has not been read yet is left out, so it keeps its loading or failure status.
    shown: () => [...bands.all.filter(band => !band.isLocked), ...(limiter.isRead() ? [limiter] : [])],
    // The bands share one status, so doubt about any of them goes to `bands` as a whole.
    doubt: parameter => (parameter === limiter ? limiter : bands).doubt(),
    paint,
  })
  let selected = bands.all[0]
  let isDragging = false
  // Kept in the order of `bands.all`. The shared `AT_REST` object is never changed, because
  // `followed` returns an envelope instead of altering the one it gets.
  let envelopes = bands.all.map(() => AT_REST)
  let lastReadingAt: number | undefined
  const feed = spectrumFeed(sharedSpectrumBus, showReading, 'dynamicsLimiterView')

  function paint(): void {
    const { text, tone } = bands.status()
    card.show(html`${viewHead(`Cabinet Dynamics & Limiter — ${deviceId}`, linkBadge(), NOTE)}
      ${doubts.note(TO_READ_ANEW)}
      ${feed.controls}
      ${dynamicsGraph(bands.all, selected)}
      <div class="bar dyn-bar">${bands.all.map(chip)}<span class="grow lc-status ${tone}">${text}</span></div>
      <div class="dyn-meters" role="group" aria-label="Real-time gain reduction per band, measured from the RTA signal"></div>
      ${knobRow(selected, paint, () => bands.writeBand(selected))}
      ${limiter.template()}`)
    // Shows changed settings in the live response at once, with the last envelopes, instead of
    // waiting for the next reading.
    paintLive()
  }

  /** What follows the signal, some thirty times a second. */
  function paintLive(): void {
    // Rendered into elements that the main template leaves empty, so a reading doesn't touch the
    // knobs or the limiter's fields.
    card.show(liveResponse(bands.all, envelopes), card.find('.dyn-live'))
    card.show(
      reductionMeters(bands.all, lastReadingAt === undefined ? undefined : envelopes),
      card.find('.dyn-meters'),
    )
  }

  const chip = (band: DynamicsBand) =>
    html`<button class="dyn-chip" style="--hue: ${band.colour}" aria-label="Band ${band.index + 1}"
      aria-pressed=${band === selected} @click=${() => select(band)}>${band.index + 1}</button>`

  function select(band: DynamicsBand): void {
    selected = band
    paint()
  }

  function showReading(reading: SpectrumSnapshot | null): void {
    // Set directly on the element, also during a drag. Without a reading the trace is emptied, but
    // the envelopes stay where they were.
    card.find('.lc-trace')?.setAttribute('points', reading ? tracePoints(DYNAMICS_PLOT, reading) : '')
    if (!reading || isDragging) return
    const now = performance.now()
    // The first reading has no predecessor and counts as 33 ms; a pause of two seconds counts as
    // 500 ms. With an attack of 15 ms, a step of 33 ms covers 1 - exp(-33 / 15), about 89% of a
    // rise.
    const stepMs = lastReadingAt === undefined ? 33 : clamp(now - lastReadingAt, 1, 500)
    lastReadingAt = now
    envelopes = bands.all.map((band, i) => followed(envelopes[i], band.values, reading, stepMs))
    paintLive()
  }

  // A locked band can be selected but not moved. `isDragging` is set after that check because only
  // `end` clears it; set earlier, it would stop the envelopes for good.
  function startDrag(band: DynamicsBand): Drag | undefined {
    select(band)
    if (band.isLocked) return undefined
    isDragging = true
    return {
      move({ x, y }) {
        band.values.freqHz = draggedFrequency(DYNAMICS_PLOT, x)
        band.values.gainDb = draggedGain(DYNAMICS_PLOT, y)
        band.isTurned = true
      },
      // Nothing is sent while the handle moves; the band is written once on release. A mere press
      // writes nothing unless a turn was still unsent.
      end() {
        isDragging = false
        if (band.isTurned) bands.writeBand(band)
      },
    }
  }

  paint()
  dragHandles(card.find('svg'), handle => startDrag(bands.all[Number(handle.band)]), paint)
  // The reads aren't awaited, and each band catches its own failure, so one that can't be read
  // doesn't keep the others or the limiter from loading.
  for (const band of bands.all) bands.loadBand(band)
  limiter.loadLimiter()

  return {
    unmount(): void {
      card.unmount()
      doubts.end()
      feed.end()
    },
  }
}

/*
 * Turns bands and their envelopes into lit templates: the graph with its grid and draggable nodes,
 * the response that follows the signal, and the meters. `dynamicsGraph` depends on the band
 * settings and leaves its trace and live group empty, so the caller can refill those at the
 * signal's pace without drawing the rest again. Nothing here keeps state; bands and envelopes are
 * matched by position and must be in the same order.
 */
import { html, svg } from 'lit-html'
import { signedDb } from '../../components/figures'
import { xOfHandle, yOfLevel, yWithin } from '../../components/plot'
import { frequencyLines, levelLine } from '../../components/plot-grid'
import { bandReductionFillPath, DYNAMICS_PLOT, type Envelope, responsePoints } from './dynamic-eq'
import type { DynamicsBand } from './dynamics-bands'

const FREQUENCY_LINES = [16, 32, 63, 125, 250, 500, 1000, 2000, 4000, 8000, 16_000]
/**
 * Runs from 18 down to 18 - 3 × 12 = -18 dB, the limits of `DYNAMICS_PLOT`; a change of that range
 * needs a change here too.
 */
const GAIN_LINES = Array.from({ length: 13 }, (_, i) => 18 - 3 * i)

/**
 * Built once when the module loads, since it depends on constants alone.
 */
const GRID = [
  frequencyLines(DYNAMICS_PLOT, FREQUENCY_LINES, DYNAMICS_PLOT.bottom + 16),
  GAIN_LINES.map(
    db => svg`${levelLine(DYNAMICS_PLOT, db)}<text x=${DYNAMICS_PLOT.left - 8} y=${yOfLevel(DYNAMICS_PLOT, db)}
      text-anchor="end" dominant-baseline="central">${db > 0 ? `+${db}` : db}</text>`,
  ),
]

function node({ index, colour, values, isLocked }: DynamicsBand, isSelected: boolean) {
  // The node stands at the static gain, not at the momentary one, so it keeps still while the
  // signal plays. A gain that is NaN is drawn at 0 dB.
  const [x, y] = [xOfHandle(DYNAMICS_PLOT, values.freqHz), yWithin(DYNAMICS_PLOT, values.gainDb || 0)]
  const states = [isSelected && 'selected', values.bypassed && 'bypassed', isLocked && 'locked'].filter(
    Boolean,
  )
  // The hit circle carries the band's index for the drag handler, and its radius of 22 gives a
  // larger target than the visible ring of 11 or 14.
  return svg`<g class="lc-handle dyn-node ${states.join(' ')}" style="--hue: ${colour}">
    <circle class="lc-hit" data-band=${index} cx=${x} cy=${y} r="22"></circle>
    <circle class="dyn-ring" cx=${x} cy=${y} r=${isSelected ? 14 : 11}></circle>
    <text x=${x} y=${y + 4} text-anchor="middle">${index + 1}</text>
  </g>`
}

/** What moves with the signal is left open: the trace, and the group for `liveResponse`. */
export const dynamicsGraph = (bands: DynamicsBand[], selected: DynamicsBand) => html`
  <div class="lc-graph"><svg viewBox="0 0 1000 420" role="img"
    aria-label="Multiband dynamic EQ response -- drag a numbered node to change its band's frequency and static gain">
    ${GRID}
    <polyline class="lc-trace"></polyline>
    <g class="dyn-live"></g>
    <polyline class="dyn-static" points=${responsePoints(bands.map(band => band.values))}></polyline>
    ${bands.map(band => node(band, band === selected))}
  </svg></div>`

/**
 * SVG paints in document order, so the response line comes last to lie over the bands' fills.
 */
export const liveResponse = (bands: DynamicsBand[], envelopes: Envelope[]) => [
  bands.map(
    ({ colour, values }, i) =>
      svg`<path fill=${colour} fill-opacity="0.3" d=${bandReductionFillPath(values, envelopes[i].gainDb)}></path>`,
  ),
  svg`<polyline class="lc-response" points=${responsePoints(
    bands.map(band => band.values),
    envelopes,
  )}></polyline>`,
]

/** Without envelopes, nothing has been measured yet. */
export const reductionMeters = (bands: DynamicsBand[], envelopes?: Envelope[]) =>
  bands.map(({ colour }, i) => {
    const { gainDb = 0, engagement = 0 } = envelopes?.[i] ?? {}
    // The full width stands for 18 dB, so 9 dB fills half the track and anything beyond 18 stays
    // at 100%. Cut and boost fill it alike; the figure beside it tells the sign.
    const share = Math.min(1, Math.abs(gainDb) / DYNAMICS_PLOT.topDb)
    return html`<div class="dyn-meter ${engagement > 0.02 ? 'active' : ''}" style="--hue: ${colour}">
      <span class="dyn-track"><i style="width: ${100 * share}%"></i></span>
      <span class="num">${envelopes ? signedDb(gainDb) : '0.0 dB'}</span>
    </div>`
  })

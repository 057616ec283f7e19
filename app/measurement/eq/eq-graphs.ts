// Three graphs on one frequency axis: the trace with the filters' markers, its phase after them, its level after them.
import type { EqFilter } from '../../../core/signal/filter-response'
import { wrapBelow180 } from '../../../core/signal/phase'
import { frequencyAtX } from '../../display/frequency-axis'
import { engineRate } from '../audio/engine'
import { nearestInPitch } from '../dsp/frequency-search'
import { smoothedMagDb } from '../dsp/octave-bands'
import { hertzText } from '../figures'
import { drawCrosshairGroup } from '../graph/crosshair'
import {
  degreeLabel,
  drawLevelGrid,
  drawOctaveLines,
  frequencyAxis,
  type Graph,
  labelBaseline,
  levelLabel,
  type Scale,
  type Stroke,
  setupCanvas,
  steps,
  strokeCurve,
  write,
  writeHint,
  writeOctaveLabels,
  yOf,
  yWithin,
} from '../graph/graph'
import { chartInk, curveInk } from '../graph/ink'
import { PHASE_LINES } from '../graph/phase-and-magnitude'
import type { MeasTrace } from '../traces/trace'
import { chainResponse } from './chain-response'
import { eqScale, markerPlace } from './markers'
import { baselineOf } from './settings'
import { currentEqTrace, eqFiltersFor, eqGlobalFor } from './target'

/** One value per point of the trace; levels are relative to its baseline. */
interface Curves {
  /**
   * The trace's own array, not a copy.
   */
  freqs: number[]
  /**
   * Empty while the whole chain is bypassed, so the markers vanish too.
   */
  filters: readonly EqFilter[]
  before: number[]
  /**
   * In degrees, with the chain's phase added. Averaging smooths only the levels.
   */
  phase: number[]
  after: number[]
}

/**
 * Holds one result only: another key replaces it, so going back to an earlier trace computes its
 * curves again.
 */
let drawn: { key: string; curves: Curves } | undefined

/** Worked out once per change, not once per frame. A trace's own curves never change. */
function curvesOf({ id, freqs, magDb, phaseDeg }: MeasTrace): Curves {
  const { bypass, avg, gainDb } = eqGlobalFor(id)
  const filters = bypass ? [] : eqFiltersFor(id)
  // Must name everything that can change the curves; an input left out would leave an old curve on
  // screen. As text it compares filters by value, so it also notices a filter altered in place.
  const key = JSON.stringify([id, avg, gainDb, filters, engineRate()])
  if (drawn?.key === key) return drawn.curves
  const source = avg ? [...smoothedMagDb(freqs, magDb, 3)] : magDb
  // Taken from the smoothed levels when averaging is on, so that the reference belongs to the
  // curve that is drawn.
  const baseline = baselineOf(freqs, source)
  const chain = chainResponse(filters, freqs, engineRate())
  const before = source.map(db => db - baseline)
  // The sum can leave the axis of ±180°: 170° with 20° from the chain is 190°, drawn at −170°.
  const phase = phaseDeg.map((deg, i) => wrapBelow180(deg + chain.deg[i]))
  // A level of −20 dB over a baseline of −26 dB is 6 before; with −4 from the chain and 1 of
  // overall gain it is 3 after.
  const after = before.map((db, i) => db + chain.db[i] + gainDb)
  drawn = { key, curves: { freqs, filters, before, phase, after } }
  return drawn.curves
}

/** The lines end early, to leave room for the markers' scale. */
const gridSpan = ({ width }: Graph) => ({ left: frequencyAxis(width).left, right: width - 32 })

function prepared(id: string): Graph | null {
  const graph = setupCanvas(id)
  if (graph) drawOctaveLines(graph, frequencyAxis(graph.width), 0, graph.height - 14)
  return graph
}

/** Every 6 dB; the bottom edge gets no line. */
const dbLines = ({ min, max }: Scale) => steps(6 * Math.floor(min / 6) + 6, max, 6)

/** Where the lines stand too close for a label each, every other one has it. */
const dbLabel = (scale: Scale, db: number) =>
  db % 12 === 0 || yOf(scale, 0) - yOf(scale, 6) >= 18 ? levelLabel(db) : ''

/**
 * `values` must run parallel to `freqs`, since one index serves both.
 */
function drawCurve(graph: Graph, scale: Scale, freqs: number[], values: number[], stroke: Stroke): void {
  strokeCurve(graph, frequencyAxis(graph.width), freqs, i => yWithin(scale, values[i]), stroke)
}

function drawReadout(
  graph: Graph,
  curves: Curves | undefined,
  text: (curves: Curves, point: number) => string,
): void {
  // The group shares the pointer's x, so all three graphs read out the same frequency.
  drawCrosshairGroup(graph, 'eq', x => {
    const hertz = frequencyAtX(frequencyAxis(graph.width), x)
    // The frequency is the pointer's, but the value is that of the nearest point, not
    // interpolated. Without points only the dashed line appears.
    return curves?.freqs.length ? [hertzText(hertz), text(curves, nearestInPitch(curves.freqs, hertz))] : []
  })
}

function drawLevels(
  graph: Graph,
  scale: Scale,
  curves: Curves | undefined,
  which: 'before' | 'after',
  stroke: Stroke,
): void {
  // At ±18 dB the lines start at −12. On a graph 200 px high, ±48 dB leaves 12.5 px per 6 dB,
  // under the 18 needed, so only multiples of 12 get a label.
  drawLevelGrid(graph, gridSpan(graph), scale, dbLines(scale), db => dbLabel(scale, db))
  if (curves) drawCurve(graph, scale, curves.freqs, curves[which], stroke)
  else writeHint(graph, 'Capture trace dulu di tab TF', graph.height / 2 - 6)
  writeOctaveLabels(graph, frequencyAxis(graph.width))
}

function drawMarkers(graph: Graph, scale: Scale, filters: readonly EqFilter[]): void {
  const { pen } = graph
  // The same levels again, written at the right in the strip that gridSpan leaves free.
  for (const db of dbLines(scale)) {
    write(graph, dbLabel(scale, db), graph.width - 19, labelBaseline(graph, yOf(scale, db)), {
      colour: curveInk('amber', 0.8),
    })
  }
  pen.strokeStyle = chartInk(0.9)
  pen.lineWidth = 1
  for (const filter of filters) {
    const { x, y } = markerPlace(graph, scale, filter)
    // A bypassed filter keeps a fainter marker, which can still be grabbed and dragged.
    pen.fillStyle = curveInk('amber', filter.bypass ? 0.35 : 0.95)
    pen.beginPath()
    pen.arc(x, y, 5, 0, 2 * Math.PI)
    pen.fill()
    pen.stroke()
  }
}

/**
 * The only graph with markers, and the canvas on which initEqCanvasInteraction listens. The
 * readout comes last so that its box lies over them.
 */
function drawBefore(graph: Graph, curves?: Curves): void {
  const scale = eqScale(graph)
  drawLevels(graph, scale, curves, 'before', { colour: chartInk(0.55), width: 1 })
  drawMarkers(graph, scale, curves?.filters ?? [])
  drawReadout(graph, curves, ({ before }, point) => `${before[point].toFixed(1)} dB`)
}

function drawPhase(graph: Graph, curves?: Curves): void {
  // Fixed: neither the chosen scale nor the zoom applies to the phase.
  const scale = { min: -180, max: 180, top: 0, bottom: graph.height - 16 }
  drawLevelGrid(graph, gridSpan(graph), scale, PHASE_LINES, degreeLabel)
  if (curves)
    drawCurve(graph, scale, curves.freqs, curves.phase, { colour: curveInk('green', 0.85), width: 1 })
  writeOctaveLabels(graph, frequencyAxis(graph.width))
  drawReadout(graph, curves, ({ phase }, point) => `${Math.round(phase[point])}°`)
}

function drawAfter(graph: Graph, curves?: Curves): void {
  // Uses the same eqScale as the graph before the filters, so both level axes span the same range.
  drawLevels(graph, eqScale(graph), curves, 'after', { colour: chartInk(0.95), width: 2 })
  drawReadout(graph, curves, ({ after }, point) => `${after[point].toFixed(1)} dB`)
}

export function drawEq(): void {
  const trace = currentEqTrace()
  // Undefined without a trace; the graphs then draw their grids without curves.
  const curves = trace && curvesOf(trace)
  // The keys are also the endings of the canvas ids, as in meas-eq-canvasBefore, so renaming one
  // loses its canvas.
  for (const [name, draw] of Object.entries({ Before: drawBefore, Phase: drawPhase, After: drawAfter })) {
    const graph = prepared(`meas-eq-canvas${name}`)
    if (graph) draw(graph, curves)
  }
}

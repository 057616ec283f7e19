/*
 * Saves the predicted response as a trace in the project and draws the table in which traces are
 * shifted, hidden or deleted. The project's list is the only state: each action changes it first,
 * then redraws the response and saves. Saving a trace also refreshes the lists. Stored curves
 * leave the offset out, so it can be changed at any time without touching the levels.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import { repeat } from 'lit-html/directives/repeat.js'
import { storedText } from '../../../shell/input/stored-text'
import type { ArrayTrace } from '../../model/array-project'
import { coherentResponse, RF } from '../../model/prediction/response-curve'
import { ELS } from '../active-speakers'
import { nextId, P, save } from '../project-store'
import { redraw } from '../redraw'
import { ZONE_COLORS } from '../zones'
import { plottedMic } from './plotted-mic'

/**
 * Assigned by the number of traces present at saving, starting over after the last colour: with
 * seven colours, the eighth trace gets the first one again.
 */
const TRACE_COLORS = ZONE_COLORS.slice(0, 7)

/** Freezes the present coherent response at the plotted microphone. */
export function saveTrace(): void {
  const mic = plottedMic()
  // In a project without a shown microphone the button does nothing.
  if (!mic) return
  const { name, x, y, z } = mic
  const now = new Date()
  const time = now.toLocaleTimeString('id-ID', { hour: '2-digit', minute: '2-digit', second: '2-digit' })
  // The trace carries its own copies of name, position and frequencies, so it stays as saved when
  // the microphone is moved or renamed later.
  P.traces.push({
    id: nextId(),
    label: `${name} — ${time}`,
    micName: name,
    pt: [x, y, z],
    curve: coherentResponse([x, y, z], ELS, { walls: P.walls }),
    freqs: [...RF],
    kind: 'predicted',
    savedAt: now.getTime(),
    color: TRACE_COLORS[P.traces.length % TRACE_COLORS.length],
    visible: true,
    offset: 0,
  })
  redraw.renderLists()
  redraw.drawResp()
  save()
}

/** The project may have been replaced since the table was drawn, so a row knows its trace by id alone. */
function edit(id: number, change: (trace: ArrayTrace) => void): void {
  const trace = P.traces.find(trace => trace.id === id)
  // An id that is gone changes nothing; the redraw and the save still run.
  if (trace) change(trace)
  redraw.drawResp()
  save()
}

function remove(id: number): void {
  // Puts a new array in place of the old one, so a reference to the earlier list goes stale here.
  P.traces = P.traces.filter(trace => trace.id !== id)
  redraw.drawResp()
  save()
}

/** All traces of the project, whatever microphone they were saved at. */
export const traceTable = (): TemplateResult | typeof nothing =>
  P.traces.length === 0
    ? nothing
    : html`
        <h4>Trace tersimpan (${P.traces.length})</h4>
        <table class="a3d-traces">
          <thead><tr><th>Trace</th><th>Offset</th><th></th></tr></thead>
          <tbody>${repeat(P.traces, ({ id }) => id, traceRow)}</tbody>
        </table>`

/**
 * The handlers capture only the id, and the visibility is flipped from the trace's value at the
 * click, not from the one rendered. An emptied offset becomes 0.
 */
const traceRow = ({ id, label, color, visible, offset }: ArrayTrace) => html`
  <tr class=${visible ? '' : 'a3d-traceHidden'}>
    <td title=${label}>
      <svg class="a3d-traceKey" viewBox="0 0 14 4" aria-hidden="true"><path d="M0 2h14" stroke=${color} /></svg>
      ${label}
    </td>
    <td>
      <input type="number" step="0.5" aria-label="Offset" ${storedText(offset)}
        @change=${({ target }: Event) =>
          edit(id, trace => {
            trace.offset = Number((target as HTMLInputElement).value) || 0
          })} /> dB
    </td>
    <td>
      <button class="btn-quiet" type="button" title="Tampil/sembunyi"
        @click=${() =>
          edit(id, trace => {
            trace.visible = !trace.visible
          })}>${visible ? '👁' : '—'}</button>
      <button class="btn-quiet" type="button" title="Hapus" @click=${() => remove(id)}>✕</button>
    </td>
  </tr>`

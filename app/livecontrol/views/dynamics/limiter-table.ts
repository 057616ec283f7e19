/*
 * Shows a limiter as a small table and keeps its two numbers as text until they are sent.
 * `loadLimiter` has to succeed first, since it alone lifts the lock under which `writeLimiter`
 * returns at once. From then on a changed field goes into `fields` and calls `writeLimiter`, which
 * sends all three values together, or none if a number is missing. Reads, writes and `doubt` share
 * one `status`, set through `report` so that it is repainted.
 */
import { html } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { fieldOf } from '../../../shell/input/fields'
import { storedText } from '../../../shell/input/stored-text'
import { heldFigure } from '../../components/figures'
import { IN_DOUBT } from '../../components/link-doubt'
import {
  failed,
  LOADING,
  needsNumber,
  readFailed,
  type Status,
  succeeded,
  valueRead,
  writeFailed,
  writing,
} from '../../components/status'
import type { RealTransportAdapter } from '../../transport/real-transport'
import { wireNumber } from '../../transport/sendable'

export type LimiterTransport = Pick<RealTransportAdapter, 'readLimiter' | 'writeLimiter'>

const LABELS = { thresholdDb: 'Threshold / Ceiling (dB)', releaseMs: 'Release (ms)' } as const

/**
 * The cabinet's one limiter. It is locked until it has been read: its start values would bypass it.
 *
 * @param settle is called when the device has applied it
 */
export function limiterTable(transport: LimiterTransport, paint: () => void, settle: () => void) {
  let fields = { thresholdDb: '0', releaseMs: '50', bypassed: true }
  let status = LOADING
  let isLocked = true
  /** Counts the edits: the newest decides the status. */
  let generation = 0

  function report(next: Status): void {
    status = next
    paint()
  }

  async function heldFields(): Promise<typeof fields> {
    const { thresholdDb, releaseMs, bypassed } = await valueRead(transport.readLimiter())
    return { thresholdDb: heldFigure(thresholdDb), releaseMs: heldFigure(releaseMs), bypassed }
  }

  async function loadLimiter(): Promise<void> {
    try {
      // The read values replace the start values before the lock is lifted. If the read fails,
      // neither line takes effect and the fields stay locked.
      fields = await heldFields()
      isLocked = false
      report(succeeded('synced'))
    } catch (error) {
      report(readFailed(error))
    }
  }

  async function writeLimiter(): Promise<void> {
    if (isLocked) return
    // Counted before the numbers are checked, so that an entry without a number also outdates a
    // write still under way, whose outcome then can't replace the message about the missing
    // number.
    const mine = ++generation
    const [thresholdDb, releaseMs] = [wireNumber(fields.thresholdDb), wireNumber(fields.releaseMs)]
    if (thresholdDb === null) return report(needsNumber(LABELS.thresholdDb))
    if (releaseMs === null) return report(needsNumber(LABELS.releaseMs))
    report(writing(status))
    const outcome = await transport
      .writeLimiter({ thresholdDb, releaseMs, bypassed: fields.bypassed })
      .then(
        ({ dispatch_result: result }) =>
          result === 'OK' ? succeeded('APPLIED') : failed(`FAILED (${result})`),
        writeFailed,
      )
    // What was refused must not stay in a field as if the device held it.
    const held = outcome.tone === 'ok' ? fields : await heldFields().catch(() => fields)
    // A newer edit has taken over during the wait. Going on would lay the values read back here
    // over what was typed since, and report an outcome that is no longer the latest.
    if (mine !== generation) return
    fields = held
    if (outcome.tone === 'ok') settle()
    report(outcome)
  }

  function numberRow(field: keyof typeof LABELS) {
    const take = (event: Event) => {
      fields[field] = fieldOf(event).value
      writeLimiter()
    }
    return html`<tr><th scope="row">${LABELS[field]}</th>
      <td><input type="number" name=${field} step="any" aria-label=${LABELS[field]} ?disabled=${isLocked}
        ${storedText(fields[field])} @change=${take}></td></tr>`
  }

  function tick(event: Event): void {
    // Ticked means bypassed here, so the box is stored as it stands.
    fields.bypassed = fieldOf(event).checked
    writeLimiter()
  }

  const template = () => html`<h4>Cabinet Limiter (Protection)</h4>
    <table class="lc-table dyn-limiter"><tbody>
      ${numberRow('thresholdDb')}${numberRow('releaseMs')}
      <tr><th scope="row">Bypassed</th>
        <td><input type="checkbox" aria-label="Bypassed" ?disabled=${isLocked} .checked=${live(fields.bypassed)}
          @change=${tick}></td></tr>
      <tr><th scope="row">Status</th><td class="lc-status ${status.tone}">${status.text}</td></tr>
    </tbody></table>`

  return { loadLimiter, template, isRead: () => !isLocked, doubt: () => report(IN_DOUBT) }
}

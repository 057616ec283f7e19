// Which traces the X-OVER tab sums, and their delays and flips. Those belong to the trace and outlive its tick.
import { numberOr0, rounded } from '../../../core/numbers'
import { inLanguage, isEnglish, tr } from '../../shell/i18n/tr'
import { t } from '../../shell/page-helpers'
import { announce } from '../changes'
import { M, traceById } from '../state'
import { type Adjustment, isPredicted, type MeasTrace } from '../traces/trace'
import { addTraces } from '../traces/trace-store'
import { alignedCopy, type Band, bestAdjustment, doMeet, NOT_ADJUSTED, searchFrequencies } from './band-sum'

const MOST_BANDS = 4

const bandOf = (trace: MeasTrace): Band => ({
  trace,
  delayMs: M.xoverDelayMs[trace.id] ?? 0,
  flipped: M.xoverPolarityFlip[trace.id] ?? false,
})

export const tickedTraces = () => M.traces.filter(({ id }) => M.xoverSelected.has(id))

/** The reference first, then the others in the order of the trace list. */
export function selectedBands(): Band[] {
  const isBand = ({ id }: MeasTrace) => Number(id !== M.xoverReferenceId)
  return tickedTraces()
    .sort((a, b) => isBand(a) - isBand(b))
    .map(bandOf)
}

/** A reference that isn't ticked any more hands its role to the first that is. */
export function repairReference(): void {
  if (!M.xoverSelected.has(M.xoverReferenceId ?? 0)) M.xoverReferenceId = tickedTraces().at(0)?.id ?? null
}

export function toggleXoverSelect(id: number, ticked: boolean): void {
  if (!ticked) M.xoverSelected.delete(id)
  else if (traceById(id) && M.xoverSelected.size < MOST_BANDS) M.xoverSelected.add(id)
  announce('xover')
}

export function xoverSetReference(id: number | string): void {
  M.xoverReferenceId = Number(id)
  announce('xover')
}

function adjust(id: number, { delayMs, flipped }: Partial<Adjustment>): void {
  if (delayMs !== undefined) M.xoverDelayMs[id] = delayMs
  if (flipped !== undefined) M.xoverPolarityFlip[id] = flipped
  announce('xover')
}

export const xoverSetDelay = (id: number, delayMs: number | string) =>
  adjust(id, { delayMs: numberOr0(Number(delayMs)) })

export const xoverStep = (id: number, deltaMs: number) =>
  xoverSetDelay(id, rounded((M.xoverDelayMs[id] ?? 0) + deltaMs, 2))

export const xoverSetPolarity = (id: number, flipped: boolean) => adjust(id, { flipped: Boolean(flipped) })

export const xoverReset = (id: number) => adjust(id, NOT_ADJUSTED)

/** The traces that the status speaks of, the reference first. */
let reported: number[] = []

function report(text: string, traces: MeasTrace[] = []): void {
  reported = traces.map(({ id }) => id)
  t('meas-xover-status', text)
}

/** What a search found goes with its traces. */
export function dropStaleReport(): void {
  const [reference, ...bands] = reported
  if (reference === undefined) return
  if (reference !== M.xoverReferenceId || !bands.every(id => M.xoverSelected.has(id))) report('')
}

/** The reference too: it may have kept a delay from its time as a band. */
export function xoverResetAll(): void {
  for (const { id } of tickedTraces()) xoverReset(id)
  report(tr('xover_reset_done'))
}

/**
 * Each band against the reference alone, as that was measured: an answer takes from the reference what it may have kept
 * from its time as a band. A band without an answer keeps what it has.
 */
function search(isWanted: (trace: MeasTrace) => boolean, describe: (band: Band) => string): void {
  const [reference, ...others] = selectedBands().map(({ trace }) => trace)
  const traces = others.filter(isWanted)
  if (traces.length === 0) return
  if (searchFrequencies(reference).length === 0) {
    report('Tidak ada data trace pada rentang 50–500 Hz.', [reference, ...traces])
    return
  }
  const answers = traces.map(trace => ({
    trace,
    found: [reference, trace].some(isPredicted) ? null : bestAdjustment(reference, trace),
  }))
  const apart = answers.find(({ trace, found }) => found && !doMeet(reference, trace))?.trace
  if (apart) {
    const text = inLanguage({
      id: `${reference.label} dan ${apart.label} tidak bertemu pada rentang 50–500 Hz. Tidak ada yang diubah.`,
      en: `${reference.label} and ${apart.label} don't meet from 50 to 500 Hz. Nothing was changed.`,
    })
    report(text, [reference, apart])
    return
  }
  const entries = answers.map(({ trace, found }) => {
    if (!found) {
      return isEnglish()
        ? `${trace.label}: no phase data from 50 to 500 Hz`
        : `${trace.label}: tidak ada data fase pada rentang 50–500 Hz`
    }
    xoverReset(reference.id)
    adjust(trace.id, found)
    return describe(bandOf(trace))
  })
  report(entries.join(' · '), [reference, ...traces])
}

export const xoverAutoBand = (id: number) =>
  search(
    trace => trace.id === id,
    ({ trace, delayMs, flipped }) =>
      `${trace.label}: ${delayMs.toFixed(2)} ms${flipped ? ' · polaritas dibalik' : ''} (50–500 Hz)`,
  )

export const measXoverAuto = () =>
  search(
    () => true,
    ({ trace, delayMs, flipped }) =>
      `${trace.label}: ${delayMs.toFixed(2)}ms${flipped ? ' (balik polaritas)' : ''}`,
  )

export function xoverSaveAsTrace(id: number): void {
  const trace = traceById(id)
  if (trace) addTraces(alignedCopy(bandOf(trace)))
}

// The traces in the browser's database, where they outlive the page.
//
// Each lies there as it came, under a key of its own. What the user has changed since lies beside it, under that key and
// the field's name: a long trace isn't written anew for its name, and one that another window has deleted stays deleted.
import { isRecord } from '../../../core/is-record'
import { show } from '../../shell/page-helpers'
import { type KeyedRecord, recordStore } from '../../shell/storage/record-store'
import { announce } from '../changes'
import { M, traceById } from '../state'
import { showTfStatus } from '../tf/live-tf'
import { append, drop, nameOf } from './held-traces'
import type { MeasTrace } from './trace'
import { positionOf, traceOf } from './trace-file'

/** A tick from before then, ms, doesn't come back: today's delays aren't counted from yesterday's balcony. */
const TICK_HOLDS = 12 * 60 * 60 * 1000

/** In place of `alignInclude` lies when it was ticked, in ms since 1970, or 0 without a tick. */
const CHANGEABLE = ['label', 'micPosM', 'includedAt'] as const
type Changeable = (typeof CHANGEABLE)[number]
const REFERENCE = 'alignReference'

const database = recordStore('quorsel-live-traces')

/** Of the traces that are kept or on their way there. */
const keys = new WeakMap<MeasTrace, number>()
const traceOfKey = (key: unknown) => M.traces.find(trace => keys.get(trace) === key)

let isLastChangeKept = true

const showWhetherKept = () =>
  show('meas-notKept', !isLastChangeKept || M.traces.some(trace => !keys.has(trace)))

// Out of the window

const tickedAt = ({ alignInclude }: MeasTrace) => (alignInclude === false ? 0 : Date.now())

function recordOf(trace: MeasTrace): KeyedRecord {
  // In the order of capture. The fraction tells it from what another window captures at the same time.
  const key = trace.id + Math.random()
  keys.set(trace, key)
  return [key, { ...trace, includedAt: tickedAt(trace) }]
}

/** All in one go: a page that ends now would take back a second one that waits for the first. */
async function keep(traces: MeasTrace[]): Promise<void> {
  if (await database.write(...traces.map(recordOf))) return
  for (const trace of traces) keys.delete(trace)
  if (traces.length > 1) {
    // One that finds no room doesn't keep out the others.
    for (const trace of traces) if (M.traces.includes(trace)) keep([trace])
    return
  }
  // It calls the trace stored.
  showTfStatus('')
  showWhetherKept()
}

/** Keeps what has joined the list, and what found no room before. */
export function keepTraces(): void {
  const traces = M.traces.filter(trace => !keys.has(trace))
  if (traces.length > 0) keep(traces)
  showWhetherKept()
}

async function change(...records: KeyedRecord[]): Promise<void> {
  isLastChangeKept = await database.write(...records)
  showWhetherKept()
}

function keepField(trace: MeasTrace, field: Changeable, value: unknown): void {
  const key = keys.get(trace)
  if (key !== undefined) change([[key, field], value])
}
export const keepLabel = (trace: MeasTrace) => keepField(trace, 'label', trace.label)
export const keepPosition = (trace: MeasTrace) => keepField(trace, 'micPosM', trace.micPosM)
export const keepTick = (trace: MeasTrace) => keepField(trace, 'includedAt', tickedAt(trace))

export function keepReference(): void {
  const trace = traceById(M.alignReference)
  const key = trace && keys.get(trace)
  if (key !== undefined) change([REFERENCE, key])
}

export function forgetTraces(...traces: MeasTrace[]): void {
  const gone = traces.flatMap(trace => {
    const key = keys.get(trace)
    return key === undefined ? [] : [key, ...CHANGEABLE.map(field => [key, field])]
  })
  if (gone.length > 0) change(...gone.map((key): KeyedRecord => [key, undefined]))
}

// Into the window

/** A clock that has gone back by more makes a tick as doubtful. */
const isTicked = (includedAt: unknown) => Math.abs(Date.now() - Number(includedAt)) <= TICK_HOLDS

function takeTrace(key: number, record: unknown): void {
  const held = traceOfKey(key)
  if (held && record === undefined) drop(held)
  if (held || !isRecord(record)) return
  const { includedAt, ...entry } = record
  for (const fields of traceOf(entry)) {
    // Its number as well, unless it was given here before.
    M._traceIdSeq = Math.max(M._traceIdSeq, Math.floor(key))
    keys.set(append({ ...fields, alignInclude: isTicked(includedAt) }), key)
  }
}

const takeField: Record<Changeable, (trace: MeasTrace, value: unknown) => void> = {
  label: (trace, value) => Object.assign(trace, { label: nameOf(value) }),
  micPosM: (trace, value) => Object.assign(trace, { micPosM: positionOf(value) }),
  includedAt: (trace, value) => Object.assign(trace, { alignInclude: isTicked(value) }),
}

function take([key, record]: KeyedRecord): void {
  if (typeof key === 'number') takeTrace(key, record)
  else if (key === REFERENCE) M.alignReference = traceOfKey(record)?.id ?? null
  else if (Array.isArray(key) && record !== undefined) {
    const trace = traceOfKey(key[0])
    if (trace) takeField[key[1] as Changeable]?.(trace, record)
  }
}

/** Brings back what was kept, and then what other windows keep, change and delete. */
export function followKeptTraces(): void {
  database.follow(records => {
    records.forEach(take)
    announce('traces')
  })
}

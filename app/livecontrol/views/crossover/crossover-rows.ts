// The table's rows between the design's driver groups and the device. Row i is group i and the device's pair i.
import type { DriverGroup } from '../../../../contract/driver-group'
import { page } from '../../../shell/page'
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
import type { WireCrossover, WireDelay } from '../../viz/value-layouts'
import { FORMER_ORDER, outputOrder } from './output-order'
import { pushReport } from './push-report'

export type CrossoverTransport = Pick<
  RealTransportAdapter,
  'readCrossover' | 'readDelay' | 'writeCrossover' | 'writeDelay'
>

type Alignment = WireCrossover & WireDelay
/** As they stand in the row's fields. */
export type Texts = Record<keyof Alignment, string>

export const NUMBER_LABELS = {
  crossoverLow: 'XO Low (Hz)',
  crossoverHigh: 'XO High (Hz)',
  delayMs: 'Delay/Alignment (ms)',
} as const
export type NumberField = keyof typeof NUMBER_LABELS

export interface Row {
  index: number
  label: string
  /** What was read, pushed, dragged or committed: all that a write may send. */
  texts: Texts
  /** What is being typed over that. It is only shown. */
  typed: Partial<Texts>
  status: Status
  /** While its fields hold start values, which nobody chose. */
  isLocked: boolean
  /** Whose label it bears; a placeholder has none. */
  group?: DriverGroup
  /** Counts its reads and writes: only the newest may touch it when its reply comes. */
  generation: number
}

const MOST_ROWS = 8
const PLACEHOLDERS = 4

const textsOf = (values: Partial<Record<keyof Alignment, number | null>>): Texts => ({
  crossoverLow: String(values.crossoverLow ?? 0),
  crossoverHigh: String(values.crossoverHigh ?? 0),
  crossoverOrder: String(values.crossoverOrder ?? 4),
  delayMs: String(values.delayMs ?? 0),
})

export const shownTexts = (row: Row): Texts => ({ ...row.texts, ...row.typed })

/** A field without a number counts as 0 here: good for a drawing, never for a write. */
export const alignmentOf = (texts: Texts): Alignment => ({
  crossoverLow: wireNumber(texts.crossoverLow) ?? 0,
  crossoverHigh: wireNumber(texts.crossoverHigh) ?? 0,
  crossoverOrder: texts.crossoverOrder === '2' ? 2 : 4,
  delayMs: wireNumber(texts.delayMs) ?? 0,
})

const hasHighPass = (texts: Texts) => alignmentOf(texts).crossoverLow > 0

/** The assistant may just have left it out, and a horn doesn't outlive that for long. */
const HIGH_PASS_GONE: Status = { text: 'no high-pass on the controller any more', tone: 'warn' }

const labelOf = (group: DriverGroup, index: number) => group.label || `Group ${index + 1}`

function rowsOfDesign(): Row[] {
  const groups = page.driverGroups ?? []
  return Array.from({ length: Math.min(groups.length, MOST_ROWS) || PLACEHOLDERS }, (_, index) => {
    const group = groups.at(index)
    const label = group ? labelOf(group, index) : `Group ${index + 1} (no Simulation project loaded)`
    return {
      index,
      label,
      group,
      texts: textsOf({}),
      typed: {},
      status: LOADING,
      isLocked: true,
      generation: 0,
    }
  })
}

/** Writes both values, and tells how that went. Only "OK" for both is a success. */
async function writePair(transport: CrossoverTransport, index: number, texts: Texts): Promise<Status> {
  const fields = Object.keys(NUMBER_LABELS) as NumberField[]
  const empty = fields.find(field => wireNumber(texts[field]) === null)
  if (empty) return needsNumber(NUMBER_LABELS[empty])
  const { delayMs, ...crossover } = alignmentOf(texts)
  try {
    const replies = await Promise.all([
      transport.writeCrossover(index, crossover),
      transport.writeDelay(index, { delayMs }),
    ])
    const [xo, delay] = replies.map(reply => reply.dispatch_result)
    return xo === 'OK' && delay === 'OK' ? succeeded('APPLIED') : failed(`FAILED (xo=${xo}, delay=${delay})`)
  } catch (error) {
    return writeFailed(error)
  }
}

/**
 * A plain change of the record: the design's own field edit would call the hook, and so write again. A corner that the
 * design leaves empty stays so: a 0 would count as one, which the next group takes over.
 */
function copyBack(group: DriverGroup, applied: Alignment): void {
  try {
    const before = alignmentOf(textsOf(group))
    for (const field of Object.keys(applied) as (keyof Alignment)[]) {
      if (applied[field] !== before[field]) group[field] = applied[field]
    }
    page.markMultiwayResultsStale?.()
    page.renderDriverGroups?.()
  } catch (error) {
    console.error('[Cabinet Crossover] device write succeeded, but syncing back to Simulation failed:', error)
  }
}

interface RowView {
  isMounted(): boolean
  paint(): void
  /** Seen in every view of the window. */
  notify(message: string): void
  /** The device is known to hold what the row shows. */
  settle(row: Row): void
}

/** The rows are those of the design at this moment, and stay. */
export function crossoverRows(transport: CrossoverTransport, view: RowView) {
  const rows = rowsOfDesign()
  const outputs = outputOrder()
  const reported = pushReport(message => view.isMounted() && view.notify(message))

  /** Begins an attempt; the result tells whether it is still the row's newest. */
  function attempt(row: Row): () => boolean {
    const mine = ++row.generation
    return () => view.isMounted() && row.generation === mine
  }

  async function loadRow(row: Row): Promise<void> {
    const isNewest = attempt(row)
    const reads = [
      valueRead(transport.readCrossover(row.index)),
      valueRead(transport.readDelay(row.index)),
    ] as const
    const outcome: Partial<Row> = await Promise.all(reads).then(
      ([crossover, delay]) => ({
        texts: textsOf({ ...crossover, ...delay }),
        status: succeeded('synced'),
        isLocked: false,
      }),
      error => ({ status: readFailed(error) }),
    )
    if (!isNewest()) return
    Object.assign(row, outcome)
    view.paint()
  }

  /** Returns what became of it, unless a newer attempt or the unmount has overtaken it. */
  async function writeRow(row: Row): Promise<Status | undefined> {
    if (row.isLocked) return undefined
    const isNewest = attempt(row)
    const texts = { ...row.texts }
    const group = outputs.groupAt(row.index)
    row.status = writing(row.status)
    view.paint()
    const status = await writePair(transport, row.index, texts)
    if (!isNewest()) return undefined
    row.status = status
    if (status.tone === 'ok') {
      view.settle(row)
      // A project that was opened meanwhile may have another group of the same id.
      if (group && group === outputs.groupAt(row.index)) copyBack(group, alignmentOf(texts))
    }
    view.paint()
    return status
  }

  async function push(group: DriverGroup, index: number): Promise<Status | undefined> {
    if (!outputs.claim(index)) return failed(`not sent. ${FORMER_ORDER}`)
    const texts = textsOf({ ...group, crossoverOrder: group.crossoverOrder || 4 })
    const row = rows.at(index)
    if (!row) return writePair(transport, index, texts)
    if (row.group && row.group !== group) Object.assign(row, { group, label: labelOf(group, index) })
    const hadHighPass = hasHighPass(row.texts)
    const status = await writeRow(Object.assign(row, { texts, typed: {}, isLocked: false }))
    return status?.tone === 'ok' && hadHighPass && !hasHighPass(texts) ? HIGH_PASS_GONE : status
  }

  /** Writes a group's values from the design to the device. It never fails: a notice says what went wrong. */
  async function syncFromDriverGroup(index: number): Promise<boolean> {
    const group = page.driverGroups?.[index]
    return group ? reported(labelOf(group, index), push(group, index)) : false
  }

  /** Nothing is written: only the user knows whether the outputs have been wired anew. */
  function groupRemoved(): void {
    view.notify(`⚠ ${FORMER_ORDER}`)
    view.paint()
  }

  return { rows, driftOf: outputs.driftOf, loadRow, writeRow, syncFromDriverGroup, groupRemoved }
}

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
  /** The group that it stands for; a placeholder has none until it meets one. */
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

/** A plain change of the record: the design's own field edit would call the hook, and so write again. */
function copyBack(row: Row, applied: Alignment): void {
  const group = page.driverGroups?.[row.index]
  row.group ??= group
  // After a removal, the next group stands at this index.
  if (!group || row.group !== group) return
  try {
    Object.assign(group, applied)
    page.markMultiwayResultsStale?.()
    page.renderDriverGroups?.()
  } catch (error) {
    console.error('[Cabinet Crossover] device write succeeded, but syncing back to Simulation failed:', error)
  }
}

/** How the design has gone away from what the row and the device hold; empty while they agree. */
export function driftOf({ group, index }: Row): string {
  const place = group ? (page.driverGroups ?? []).indexOf(group) : index
  if (place === index) return ''
  return place < 0 ? 'no longer in the design' : `now group ${place + 1} of the design`
}

export const FORMER_ORDER =
  'The controller keeps its former order of groups. Disconnect and Connect to send it the present design.'

interface RowView {
  isMounted(): boolean
  paint(): void
  /** For what no row can show. */
  notify(message: string): void
}

/** The rows are those of the design at this moment, and stay. */
export function crossoverRows(transport: CrossoverTransport, view: RowView) {
  const rows = rowsOfDesign()
  /** Groups that a removal has moved up to the place of another driver's output. */
  const moved = new WeakSet<DriverGroup>()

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

  async function writeRow(row: Row): Promise<void> {
    if (row.isLocked) return
    const isNewest = attempt(row)
    const texts = { ...row.texts }
    row.status = writing(row.status)
    view.paint()
    const status = await writePair(transport, row.index, texts)
    if (!isNewest()) return
    row.status = status
    if (status.tone === 'ok') copyBack(row, alignmentOf(texts))
    view.paint()
  }

  /** Writes a group's values from the design to the device. It never fails: the row or a notice says how it went. */
  async function syncFromDriverGroup(index: number): Promise<void> {
    const group = page.driverGroups?.[index]
    if (!group) return
    // A woofer's corners would destroy the tweeter that is still wired to this output.
    if (page.driverGroups?.slice(0, index + 1).some(each => moved.has(each)))
      return view.notify(`✗ ${labelOf(group, index)}: not sent. ${FORMER_ORDER}`)
    const texts = textsOf({ ...group, crossoverOrder: group.crossoverOrder || 4 })
    const row = rows[index]
    if (row?.group && row.group !== group) row.label = labelOf(group, index)
    if (row) return writeRow(Object.assign(row, { group, texts, typed: {}, isLocked: false }))
    const { text, tone } = await writePair(transport, index, texts)
    if (tone !== 'ok' && view.isMounted()) view.notify(`✗ ${labelOf(group, index)}: ${text}`)
  }

  /** Nothing is written: only the user knows whether the outputs have been wired anew. */
  function groupRemoved(index: number): void {
    for (const group of page.driverGroups?.slice(index) ?? []) moved.add(group)
    view.notify(`⚠ ${FORMER_ORDER}`)
    view.paint()
  }

  return { rows, loadRow, writeRow, syncFromDriverGroup, groupRemoved }
}

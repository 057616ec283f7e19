// By how much each loudspeaker must be delayed to arrive with the reference.

import { signed } from '../../../core/numbers'
import { metresOfDelay, speedOfSound } from '../dsp/speed-of-sound'
import { polarityText } from '../figures'
import { isPredicted, type MeasTrace } from './trace'

type Arrival = Pick<
  MeasTrace,
  'id' | 'label' | 'delayMs' | 'polarity' | 'arrivalUnknown' | 'alignInclude' | 'kind'
>

export interface AlignmentRow {
  trace: Arrival
  isIncluded: boolean
  isReference: boolean
  /** At the present temperature, whatever it was at the capture. */
  distanceM: number
  /** Null for the reference and for an excluded trace. */
  suggestedMs: number | null
}

/** A prediction has none, and no loudspeaker that could be delayed. */
export const hasArrival = (trace: Arrival) => !trace.arrivalUnknown && !isPredicted(trace)

const isIncluded = (trace: Arrival) => trace.alignInclude !== false && hasArrival(trace)

/** The pinned trace while it is included, else the latest arrival; the first of equals. */
function alignResolveReference(traces: readonly Arrival[], pinnedId: number | null): Arrival | undefined {
  const included = traces.filter(isIncluded)
  const latest = Math.max(...included.map(({ delayMs }) => delayMs))
  return included.find(({ id }) => id === pinnedId) ?? included.find(({ delayMs }) => delayMs === latest)
}

export function alignmentRows(
  traces: readonly Arrival[],
  pinnedId: number | null,
  tempC: number,
): AlignmentRow[] {
  const reference = alignResolveReference(traces, pinnedId)
  return traces.map(trace => ({
    trace,
    isIncluded: isIncluded(trace),
    isReference: trace === reference,
    distanceM: metresOfDelay(trace.delayMs, speedOfSound(tempC)),
    suggestedMs:
      reference && trace !== reference && isIncluded(trace) ? reference.delayMs - trace.delayMs : null,
  }))
}

export const polarityWord = ({ polarity }: Arrival) =>
  polarity === 'normal' ? 'Normal' : polarityText(polarity)

/** The table as text with tabs, for a spreadsheet or a message. */
export function alignmentSummary(rows: readonly AlignmentRow[], micPosition: string, tempC: number): string {
  const cells = ({ trace, isIncluded, isReference, distanceM, suggestedMs }: AlignmentRow) => [
    isIncluded ? 'ya' : 'tidak',
    isReference ? 'ACUAN' : '',
    trace.label,
    ...(hasArrival(trace)
      ? [`${trace.delayMs.toFixed(2)}ms`, `${distanceM.toFixed(2)}m`, polarityWord(trace)]
      : ['—', '—', '—']),
    suggestedMs === null ? '' : `${signed(suggestedMs, 2)}ms`,
  ]
  const table = [
    ['Hitung', 'Acuan', 'Trace', 'Delay', 'Jarak', 'Polaritas', 'Saran delay'],
    ...rows.map(cells),
  ]
  const title = `Alignment — posisi mic: ${micPosition}, suhu ${tempC}°C, ${speedOfSound(tempC).toFixed(1)} m/s`
  return [title, ...table.map(row => row.join('\t'))].join('\n')
}

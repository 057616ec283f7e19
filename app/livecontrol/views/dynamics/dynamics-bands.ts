import { messageOf } from '../../../shell/message-of'
import {
  failed,
  LOADING,
  type Status,
  succeeded,
  valueRead,
  writeFailed,
  writing,
} from '../../components/status'
import type { RealTransportAdapter } from '../../transport/real-transport'
import type { WireDynamicsBand } from '../../viz/value-layouts'

export type DynamicsTransport = Pick<RealTransportAdapter, 'readDynamics' | 'writeDynamics'>

const COLOURS = ['#e8594a', '#b8d957', '#3ecfe0', '#4a9bf0']

/** Shown until the device has answered, and never written. */
const START: WireDynamicsBand = {
  freqHz: 1000,
  q: 1,
  gainDb: 0,
  rangeDb: 0,
  thresholdDb: -36,
  attackMs: 15,
  releaseMs: 150,
  bypassed: true,
}

export interface DynamicsBand {
  index: number
  colour: string
  values: WireDynamicsBand
  /** Until it has been read. */
  isLocked: boolean
  /** While a knob has moved it away from what was last read or written. */
  isTurned?: boolean
  /** Counts its writes: the newest decides the status. */
  generation: number
}

/** The four bands between the view and the device, with their one status. `paint` is called when either changes. */
export function dynamicsBands(transport: DynamicsTransport, paint: () => void) {
  const all = COLOURS.map(
    (colour, index): DynamicsBand => ({ index, colour, values: { ...START }, isLocked: true, generation: 0 }),
  )
  let status = LOADING

  function report(next: Status): void {
    status = next
    paint()
  }

  async function loadBand(band: DynamicsBand): Promise<void> {
    try {
      band.values = await valueRead(transport.readDynamics(band.index))
      band.isLocked = false
      // Not over the news of a write that was made meanwhile.
      report(status === LOADING && all.every(each => !each.isLocked) ? succeeded('synced') : status)
    } catch (error) {
      report(failed(`band ${band.index + 1} read failed: ${messageOf(error)}`))
    }
  }

  async function writeBand(band: DynamicsBand): Promise<void> {
    if (band.isLocked) return
    band.isTurned = false
    const mine = ++band.generation
    const name = `band ${band.index + 1}`
    report(writing(status))
    const outcome = await transport
      .writeDynamics(band.index, { ...band.values })
      .then(
        ({ dispatch_result: result }) =>
          result === 'OK' ? succeeded(`${name} APPLIED`) : failed(`${name} FAILED (${result})`),
        writeFailed,
      )
    if (mine === band.generation) report(outcome)
  }

  return { all, loadBand, writeBand, status: () => status }
}

import { messageOf } from '../../../shell/message-of'
import { IN_DOUBT } from '../../components/link-doubt'
import { failed, LOADING, type Status, succeeded, valueRead, writing } from '../../components/status'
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
  /** What went wrong with it last. It stays until the device has applied the band. */
  failure?: string
  /** Counts its writes: the newest decides the status. */
  generation: number
}

/**
 * The four bands between the view and the device, with their one status. `paint` is called when either changes.
 *
 * @param settle hears of each band that the device has applied
 */
export function dynamicsBands(
  transport: DynamicsTransport,
  paint: () => void,
  settle: (band: DynamicsBand) => void,
) {
  const all = COLOURS.map(
    (colour, index): DynamicsBand => ({ index, colour, values: { ...START }, isLocked: true, generation: 0 }),
  )
  /** What happened last, beside the failures. */
  let news = LOADING

  function status(): Status {
    const failures = all.flatMap(({ index, failure }) => (failure ? `band ${index + 1} ${failure}` : []))
    if (!failures.length) return news
    const texts = news === LOADING ? failures : [...failures, news.text]
    return failed(texts.join(' · '))
  }

  function report(next: Status): void {
    news = next
    paint()
  }

  async function loadBand(band: DynamicsBand): Promise<void> {
    try {
      band.values = await valueRead(transport.readDynamics(band.index))
      band.isLocked = false
      // Not over the news of a write that was made meanwhile.
      report(news === LOADING && all.every(each => !each.isLocked) ? succeeded('synced') : news)
    } catch (error) {
      band.failure = `read failed: ${messageOf(error)}`
      paint()
    }
  }

  async function writeBand(band: DynamicsBand): Promise<void> {
    if (band.isLocked) return
    band.isTurned = false
    const mine = ++band.generation
    report(writing(news))
    const failure = await transport.writeDynamics(band.index, { ...band.values }).then(
      ({ dispatch_result: result }) => (result === 'OK' ? undefined : `FAILED (${result})`),
      error => `write failed: ${messageOf(error)}`,
    )
    if (mine !== band.generation) return
    band.failure = failure
    if (!failure) settle(band)
    report(failure ? LOADING : succeeded(`band ${band.index + 1} APPLIED`))
  }

  return { all, loadBand, writeBand, status, doubt: () => report(IN_DOUBT) }
}

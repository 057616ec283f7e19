import type { TfReading } from '../dsp/transfer-function'

/**
 * A cache for what is drawn from a reading under some setting. Frames come faster than readings, and a frozen one
 * is drawn for as long as the user likes. A curve goes with its reading, or with the next setting.
 */
export function perReading() {
  const kept = new WeakMap<TfReading, { setting: number; curve: Float64Array }>()
  return (reading: TfReading, setting: number, compute: () => Float64Array): Float64Array => {
    if (kept.get(reading)?.setting !== setting) kept.set(reading, { setting, curve: compute() })
    return kept.get(reading)!.curve
  }
}

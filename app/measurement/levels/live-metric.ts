import { html } from 'lit-html'
import { audioClockMs } from '../audio/engine'
import { spectrumOf, waveformOf } from '../audio/tap'
import { type Choice, options } from '../form'
import type { MicSlot } from '../mic-slot'
import { oncePerFrame } from '../once-per-frame'
import { computeSplMetric, type MetricCode, type MetricReading, SPL_METRICS } from './metrics'

const readingsOf = oncePerFrame<MicSlot, Map<MetricCode, MetricReading>>(() => new Map())

/** A metric in this frame. However many cards and rules ask, it advances once. */
export function liveMetric(mic: MicSlot, code: MetricCode): MetricReading {
  const readings = readingsOf(mic)
  if (!readings.has(code)) {
    const heard = {
      nowMs: audioClockMs(),
      spectrum: spectrumOf(mic.analyser),
      waveform: waveformOf(mic.analyser),
    }
    readings.set(code, computeSplMetric(mic, code, heard))
  }
  return readings.get(code)!
}

/** An Leq must hear every frame, also while nobody looks at it. */
export function sampleIfLeq(mic: MicSlot | undefined, code: MetricCode): void {
  if (mic && SPL_METRICS[code].kind === 'leq') liveMetric(mic, code)
}

/** The entries of a metric picker, under their headings. */
export function splMetricOptionsHtml(selected: MetricCode) {
  const groups: { heading: string; choices: Choice[] }[] = []
  for (const [code, { group, label }] of Object.entries(SPL_METRICS)) {
    if (group) groups.push({ heading: group, choices: [] })
    groups.at(-1)?.choices.push([code, label])
  }
  return groups.map(
    ({ heading, choices }) => html`<optgroup label=${heading}>${options(choices, selected)}</optgroup>`,
  )
}

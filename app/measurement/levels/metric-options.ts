/*
 * Turns the metric table, in its own order, into grouped options: an entry with a `group` opens a
 * new heading.
 */
import { html } from 'lit-html'
import { type Choice, options } from '../form'
import { type MetricCode, SPL_METRICS } from './metrics'

/** The entries of a metric picker, under their headings. */
export function splMetricOptionsHtml(selected: MetricCode) {
  const groups: { heading: string; choices: Choice[] }[] = []
  for (const [code, { group, label }] of Object.entries(SPL_METRICS)) {
    if (group) groups.push({ heading: group, choices: [] })
    // Entries before the first heading would be dropped, so the table must begin with a `group`.
    groups.at(-1)?.choices.push([code, label])
  }
  return groups.map(
    ({ heading, choices }) => html`<optgroup label=${heading}>${options(choices, selected)}</optgroup>`,
  )
}

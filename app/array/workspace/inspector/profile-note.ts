/*
 * Builds a one-line note, in both languages, on what the shared DSP profile adds to a speaker's
 * own settings. The profile's processing is turned into entries that each carry a test of their
 * own, and those that fail it are dropped. Without an output for the speaker, or with no entry
 * left, nothing is drawn.
 */
import { html, nothing } from 'lit-html'
import { numberOr0, signed } from '../../../../core/numbers'
import { bothLanguages } from '../../../shell/i18n/both-languages'
import { page } from '../../../shell/page'
import type { ArraySpeaker } from '../../model/array-project'
import type { DspProfile } from '../../model/dsp-profile'

/** What the shared DSP profile of a speaker adds to the fields beside it; nothing where it changes nothing. */
export function profileNote({ id }: ArraySpeaker) {
  // Where QuorselSystemSync is absent there is no output either, and the note stays away.
  const output = page.QuorselSystemSync?.getOutputForSpeaker(id)
  const changes = output ? changesOf(output.processing) : []
  if (!output || changes.length === 0) return nothing
  return html`<p class="note">${bothLanguages({
    id: `Profil DSP bersama "${output.label}" (Live Control) menambahkan: ${changes.map(({ id }) => id).join(', ')}.`,
    en: `The shared DSP profile "${output.label}" (Live Control) adds: ${changes.map(({ en }) => en).join(', ')}.`,
  })}</p>`
}

function changesOf({ mute, gainDb, delayMs, polarityInverted, eq = [] }: Partial<DspProfile>) {
  const gain = numberOr0(gainDb)
  const delay = numberOr0(delayMs)
  // A peak or a shelf of 0 dB is as good as none.
  const filters = eq.filter(({ bypass, type, gainDb }) => !bypass && (gainDb !== 0 || type.endsWith('pass')))
  // Zero, false and undefined all drop an entry: a gain of 0 goes unmentioned, while two filters
  // left in the list read "2 filter EQ".
  return [
    { applies: mute, id: 'mute', en: 'mute' },
    { applies: gain, id: `gain ${signed(gain, 1)} dB`, en: `gain ${signed(gain, 1)} dB` },
    { applies: delay, id: `delay ${signed(delay, 2)} ms`, en: `delay ${signed(delay, 2)} ms` },
    { applies: polarityInverted, id: 'balik polaritas', en: 'inverted polarity' },
    { applies: filters.length, id: `${filters.length} filter EQ`, en: `EQ filters: ${filters.length}` },
  ].filter(({ applies }) => applies)
}

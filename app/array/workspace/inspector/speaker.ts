/*
 * Builds the whole panel of a speaker: the common header, then either the sections of a sub group
 * or those of a single loudspeaker or flown array. The model's kind decides how position and tilt
 * are labelled and whether the array section appears. The fields write into the speaker itself,
 * while the mirrored duplicate is a separate record that goes through the cabinet allowance.
 */
import { html, nothing } from 'lit-html'
import { type ArraySpeaker, isSubGroup } from '../../model/array-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import type { LoudspeakerModel } from '../../model/loudspeakers/loudspeaker-model'
import { noteDelayByHand } from '../../model/subwoofers/sub-alignment'
import { acousticScene } from '../active-speakers'
import { addSpeakers } from '../add-speakers'
import { unlessRefused } from '../cabinet-allowance'
import { waitAlike } from '../follow-audience'
import { changed, nextId, P } from '../project-store'
import { chk } from './check-box'
import { deleteSpeaker } from './delete-speaker'
import { flownArray, hangingPoint } from './flown-array'
import { mirrored } from './mirrored'
import { modelNote } from './model-note'
import { num, place } from './number-field'
import { profileNote } from './profile-note'
import { rearLeak } from './rear-leak'
import { sec } from './section'
import { speakerHeader } from './speaker-header'
import { groupSections } from './sub-group/group-inspector'

export const speakerInspector = (speaker: ArraySpeaker) => html`
  ${speakerHeader(speaker)}
  ${isSubGroup(speaker) ? groupSections(speaker) : sections(speaker, MODELS.get(speaker.model)!)}
`

/**
 * The model comes from the catalogue by the speaker's key, so a speaker that isn't a sub group
 * must have a key that is found there.
 */
function sections(speaker: ArraySpeaker, model: LoudspeakerModel) {
  const isArray = model.kind === 'array'
  return html`
    ${isArray ? sec('Posisi titik gantung', hangingPoint(speaker)) : sec('Posisi', place(speaker))}
    ${sec('Arah', aim(speaker, isArray))}
    ${isArray ? sec('Susunan array', flownArray(speaker, model)) : nothing}
    ${sec('Pemrosesan', processing(speaker, model))}
    ${note(speaker.model, model)}
    <div class="fields-2">
      <button type="button" @click=${() => duplicate(speaker)}>Duplikat cermin</button>
      <button type="button" class="btn-danger" @click=${() => deleteSpeaker(speaker)}>Hapus speaker</button>
    </div>
  `
}

/**
 * Both kinds store the angle in `tilt`; for an array it is that of the top cabinet, so only the
 * label differs.
 */
const aim = (speaker: ArraySpeaker, isArray: boolean) => html`
  ${num(speaker, 'az', 'Azimut (°), positif ke kanan penonton', 1, { min: -180, max: 180 })}
  ${num(speaker, 'tilt', isArray ? TOP_TILT : TILT, 0.5, { min: -90, max: 90 })}
`
const TOP_TILT = 'Sudut kabinet teratas (°)'
const TILT = 'Kemiringan (°), negatif ke bawah'

const processing = (speaker: ArraySpeaker, model: LoudspeakerModel) => html`
  ${num(speaker, 'gain', 'Gain (dB)', 0.5, { min: -40, max: 10 })}
  ${num(speaker, 'delay', 'Delay (ms)', 0.1, { min: 0, max: 500, on: () => delayedByHand(speaker) })}
  ${model.rearLeak ? rearLeak(speaker, model, REAR_LEAK) : nothing}
  ${chk(speaker, 'pol', 'Balik polaritas')} ${chk(speaker, 'mute', 'Matikan speaker ini')}
  ${profileNote(speaker)}
`

/**
 * num leaves out its own commit step when it is given `on`, so changed() has to be called here.
 * The delay is already in the speaker by then.
 */
function delayedByHand(speaker: ArraySpeaker): void {
  noteDelayByHand(speaker, acousticScene())
  changed()
}

const REAR_LEAK =
  'Seberapa pelan bunyi ke BELAKANG box ini dibanding ke depan, di sekitar 100Hz (menuju 0dB di ~40Hz otomatis). Default 6dB — kalau tidak yakin, biarkan.'

/**
 * An empty source is drawn as it is, without a line break.
 */
function note(key: string, model: LoudspeakerModel) {
  const { text, source, isWarning } = modelNote(key, model)
  return html`<p class="note a3d-modelNote ${isWarning ? 'warn' : ''}">
    ${text}${source && html`<br />${source}`}
  </p>`
}

function duplicate(speaker: ArraySpeaker): void {
  // A speaker at x = 3 with az = −10 gets a copy at x = −3 with az = 10. The new id comes after
  // the spread, or the copy would share the id of its original. The copy is deep, so later edits
  // to its nested settings leave the original alone.
  const copy = { ...mirrored(speaker, 'x', 'az'), id: nextId() }
  // Settled before the copy is added, so that it doesn't enter the project with an unadjusted
  // delay.
  waitAlike(copy, speaker, P)
  unlessRefused(() => addSpeakers(copy))
}

/*
 * Builds the panel for one microphone and writes its edits straight into the record, then redraws
 * and saves. Deleting goes by object identity; afterwards the first microphone left, if there is
 * one, becomes the selected one.
 */
import { html } from 'lit-html'
import type { ArrayMic } from '../../model/array-project'
import { followEars } from '../../model/microphone-height'
import { beforeEdit, P, save } from '../project-store'
import { redraw } from '../redraw'
import { select } from '../select'
import { selection } from '../selection'
import { nameField } from './name-field'
import { place } from './number-field'

export function micInspector(mic: ArrayMic) {
  let { z } = mic
  const move = () => {
    // Moving x or y alone doesn't call followEars. The z kept by this closure is then brought up
    // to date for the next key press.
    if (mic.z !== z) followEars(mic, P.aud, { ...beforeEdit().mic.find(({ id }) => id === mic.id) })
    z = mic.z
    showMics()
  }
  return html`
    <h3>Mikrofon</h3>
    ${nameField(mic, 'Nama mikrofon', () => redraw.drawResp())}
    ${place(mic, move, () => redraw.renderInsp())}
    <button type="button" class="btn-danger" @click=${() => deleteMic(mic)}>Hapus mikrofon</button>
  `
}

/** Microphones change no map. */
function showMics(): void {
  redraw.buildMics()
  redraw.drawResp()
  save()
}

function deleteMic(mic: ArrayMic): void {
  P.mic = P.mic.filter(other => other !== mic)
  selection.selMic = P.mic[0]?.id ?? null
  select('aud', null)
  save()
}

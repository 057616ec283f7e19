/*
 * Builds the list of splay angles of a flown array, with a slider and a number field for each
 * joint and a text field for all of them at once. Whichever is used, the angles end up in one list
 * that is stored, reported as changed and drawn again, which keeps the three in step. The redraw
 * covers this region alone, not the rest of the inspector.
 */
import { html } from 'lit-html'
import { fieldOf } from '../../../shell/input/fields'
import { storedText } from '../../../shell/input/stored-text'
import type { ArraySpeaker } from '../../model/array-project'
import { MAX_SPLAY } from '../../model/splay'
import { changed } from '../project-store'
import { selectCabinet } from '../select'
import { asSplay, joints, typedJoints } from './joints'
import { region } from './region'

/** The angles between the cabinets of a flown array: one by one, or all in one text. */
export function splayList(speaker: ArraySpeaker) {
  // Kept outside the drawing function, so an opened text field stays open when an angle changes.
  let isText = false
  return region(renderSplayRows => {
    const splays = joints(speaker)
    const take = (angles: number[]) => {
      speaker.splays = angles
      changed()
      renderSplayRows()
    }
    // Reads the joints anew and copies them with one entry replaced, so the stored list isn't
    // altered in place.
    const takeOne = (i: number) => (event: Event) =>
      take(joints(speaker).with(i, asSplay(Number(fieldOf(event).value))))
    const toggleText = () => {
      isText = !isText
      renderSplayRows()
    }
    return html`
      <div class="a3d-caption">Splay antar kabinet (°)</div>
      <div class="a3d-splays">${splays.map((angle, i) => splayRow(speaker.id, i, angle, takeOne(i)))}</div>
      <button type="button" class="a3d-unfold" aria-expanded=${String(isText)} @click=${toggleText}>
        ${isText ? '▾' : '▸'} Edit sebagai teks (koma)
      </button>
      <label class="field" ?hidden=${!isText}>
        <input
          type="text"
          aria-label="Splay antar kabinet (°)"
          ${storedText(splays.join(', '))}
          @change=${(event: Event) => take(typedJoints(speaker, fieldOf(event).value))}
        />
        <span class="note">Nilai 0 sampai 10 derajat per sambungan.</span>
      </label>
    `
  })
}

/** A joint sets the angle of the cabinet below it. The slider acts while it moves. */
function splayRow(speakerId: number, i: number, angle: number, take: (event: Event) => void) {
  // Labels count cabinets from 1, indexes from 0. Joint 0 is shown as 1↔2, and its button selects
  // index i + 1 = 1, the second cabinet.
  const [upper, lower] = [i + 1, i + 2]
  const name = `Splay ${upper}↔${lower} (°)`
  // The number field acts on change instead of input, so a half-typed number isn't stored and
  // drawn over.
  return html`<div class="a3d-splay" data-speaker-id=${speakerId} data-splay-governs=${i + 1}>
    <button
      type="button"
      data-splay-label
      title="Sorot & pilih kabinet ${lower}"
      @click=${(event: MouseEvent) => selectCabinet(speakerId, i + 1, event)}
    >
      ${upper}↔${lower}
    </button>
    <input
      type="range"
      min="0"
      max=${MAX_SPLAY}
      step="0.1"
      aria-label=${name}
      ${storedText(angle)}
      @input=${take}
    />
    <input
      type="number"
      min="0"
      max=${MAX_SPLAY}
      step="0.1"
      aria-label=${name}
      ${storedText(angle)}
      @change=${take}
    />
  </div>`
}

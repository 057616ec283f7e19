/*
 * Draws a foldable list with a gain trim and a mute for each cabinet of one flown array. The rows
 * read and write two arrays indexed by cabinet, and each edit stores its array on the speaker,
 * reports the change and redraws this region alone.
 */
import { html } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { fieldOf } from '../../../shell/input/fields'
import { storedText } from '../../../shell/input/stored-text'
import type { ArraySpeaker } from '../../model/array-project'
import { changed } from '../project-store'
import { selectCabinet } from '../select'
import { region } from './region'

/** Gain and mute of each cabinet of a flown array. Open from the start where one of them is set. */
export function cabinetList(speaker: ArraySpeaker) {
  // A missing array starts as a local empty one. It reaches the speaker only with the first edit,
  // so merely showing the list adds nothing to the project.
  const { elementGainDb = [], elementMuted = [] } = speaker
  const cabinets = Array.from({ length: speaker.n || 1 }, (_, i) => i)
  // Worked out once, outside the region: a redraw after resetting the last trim to 0 doesn't fold
  // the list under the user's hands.
  let isOpen = cabinets.some(i => elementGainDb[i] || elementMuted[i])

  return region(redraw => {
    // Folding belongs to the panel and not to the design, so no change is reported.
    const toggle = () => {
      isOpen = !isOpen
      redraw()
    }
    const trim = (i: number) => (event: Event) => {
      // An emptied field gives NaN, which is stored as 0 dB. Trimming only the third cabinet
      // leaves gaps before it, and the rows show those as 0.
      elementGainDb[i] = fieldOf(event).valueAsNumber || 0
      speaker.elementGainDb = elementGainDb
      changed()
      redraw()
    }
    const mute = (i: number) => (event: Event) => {
      elementMuted[i] = fieldOf(event).checked
      speaker.elementMuted = elementMuted
      changed()
      redraw()
    }
    const row = (i: number) =>
      html`<div class="a3d-cabinet ${elementMuted[i] ? 'muted' : ''}">
        <button
          type="button"
          data-speaker-id=${speaker.id}
          data-cabinet-select=${i}
          title="Sorot kabinet ini di map"
          aria-label="Sorot kabinet ${i + 1} di map"
          @click=${() => selectCabinet(speaker.id, i)}
        >
          Kabinet ${i + 1}
        </button>
        <input
          type="number"
          step="0.5"
          title="Gain trim kabinet ini (dB), ditambahkan ke gain array"
          ${storedText(elementGainDb[i] ?? 0)}
          @change=${trim(i)}
        />
        <label><input type="checkbox" .checked=${live(Boolean(elementMuted[i]))} @change=${mute(i)} />Mute</label>
      </div>`
    return html`
      <button type="button" class="a3d-unfold" aria-expanded=${String(isOpen)} @click=${toggle}>
        ${isOpen ? '▾' : '▸'} Per-kabinet (${cabinets.length} kabinet)
      </button>
      <div class="a3d-cabinets a3d-trims" ?hidden=${!isOpen}>
        <header class="a3d-cabinet"><span>Kabinet</span><span>Gain trim (dB)</span></header>
        ${cabinets.map(row)}
      </div>
    `
  })
}

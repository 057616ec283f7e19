/*
 * Shows a zone's name, colour and speakers, and deletes it. Speakers refer to their zone by id, so
 * the list of names is looked up at each render and a deletion has to clear those references.
 */
import { html } from 'lit-html'
import type { ArrayZone } from '../../model/array-project'
import { changed, P, save } from '../project-store'
import { redraw } from '../redraw'
import { select } from '../select'
import { speakersIn, ZONE_COLORS } from '../zones'
import { nameField } from './name-field'

export function zoneInspector(zone: ArrayZone) {
  const speakers = speakersIn(zone)
  const names = speakers.map(({ name }) => name).join(', ') || '(kosong)'
  return html`
    <h3>Zona</h3>
    ${nameField(zone, 'Nama zona')}
    <div class="field" role="group" aria-label="Warna">
      <span>Warna</span>
      <div class="a3d-colours">
        ${ZONE_COLORS.map(
          color =>
            html`<button
              type="button"
              style="background: ${color}"
              aria-label=${color}
              aria-pressed=${String(color === zone.color)}
              @click=${() => paint(zone, color)}
            ></button>`,
        )}
      </div>
    </div>
    <p class="note">${speakers.length} speaker di zona ini: ${names}</p>
    <button type="button" class="btn-danger" @click=${() => deleteZone(zone)}>Hapus zona</button>
  `
}

function paint(zone: ArrayZone, color: string): void {
  zone.color = color
  // Moves the pressed mark to the new colour; the lists are redrawn after it.
  redraw.renderInsp()
  redraw.renderLists()
  save()
}

function deleteZone(zone: ArrayZone): void {
  // The speakers stay in the project without a zone. They are released first, as otherwise their
  // zoneId would point to a zone that no longer exists.
  for (const speaker of speakersIn(zone)) speaker.zoneId = null
  P.zones = P.zones.filter(other => other !== zone)
  select('aud', null)
  changed()
}

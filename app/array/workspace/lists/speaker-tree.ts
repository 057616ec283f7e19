/*
 * Builds the tree of zones with their speakers, followed by the speakers that belong to no zone.
 * The templates read the project and the selection afresh at each render, while folding is
 * remembered here, outside the project. Clicks change that state and then ask for the lists to be
 * rendered again. Rows start a drag and zone blocks receive it, and both carry their ids in data
 * attributes.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import { repeat } from 'lit-html/directives/repeat.js'
import { type ArraySpeaker, type ArrayZone, isSubGroup, isZoneMuted } from '../../model/array-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { P } from '../project-store'
import { redraw } from '../redraw'
import { selection } from '../selection'
import { speakersIn, toggleZoneMute, zoneOf } from '../zones'
import * as drag from './drag-to-zone'
import { listItem, paint } from './list-item'

/** Zones whose speakers are folded away. */
const zoneCollapsed = new Set<number>()

/**
 * The block for speakers without a zone is a drop target too, even when it is empty. Its heading
 * appears only once there are zones to tell it from.
 */
export const speakerTree = (): TemplateResult => html`
  ${repeat(P.zones, ({ id }) => id, zoneBlock)}
  <div data-zone="none" @dragover=${drag.over} @dragleave=${drag.leave} @drop=${drag.drop}>
    ${P.zones.length > 0 ? html`<div class="a3d-unassigned">Tanpa zona</div>` : nothing}
    ${speakerRows(P.spk.filter(speaker => !zoneOf(speaker)))}
  </div>`

function zoneBlock(zone: ArrayZone): TemplateResult {
  const { id, name, mute } = zone
  const speakers = speakersIn(zone)
  const isCollapsed = zoneCollapsed.has(id)
  return html`
    <div class="a3d-zone" data-zone=${id} @dragover=${drag.over} @dragleave=${drag.leave} @drop=${drag.drop}>
      <div class="a3d-zoneHead">
        <button type="button" title=${isCollapsed ? 'Buka zona' : 'Tutup zona'} aria-expanded=${!isCollapsed}
          @click=${() => toggleZone(id)}>${isCollapsed ? '▸' : '▾'}</button>
        ${listItem({
          kind: 'zone',
          id,
          name,
          sub: `${speakers.length} speaker`,
          swatch: muteSwitch(zone),
          opacity: mute ? 0.6 : 1,
        })}
      </div>
      <div class="a3d-zoneBody" ?hidden=${isCollapsed}>${speakerRows(speakers)}</div>
    </div>`
}

const muteSwitch = ({ id, color, mute }: ArrayZone) => html`
  <button class="a3d-swatch" type="button" style=${paint(color)} aria-pressed=${mute}
    title=${mute ? 'Unmute zona (klik swatch warna)' : 'Mute zona (klik swatch warna, bisukan semua speaker di zona ini)'}
    @click=${() => toggleZoneMute(id)}></button>`

function toggleZone(id: number): void {
  // Set.delete tells whether the id was there, so one call both unfolds a folded zone and detects
  // an open one, which is then added.
  if (!zoneCollapsed.delete(id)) zoneCollapsed.add(id)
  redraw.renderLists()
}

const speakerRows = (speakers: ArraySpeaker[]) => repeat(speakers, ({ id }) => id, speakerRow)

function speakerRow(speaker: ArraySpeaker): TemplateResult {
  const { id, name, model, mute, zoneId } = speaker
  // The zone's colour wins over the model's. A model missing from the catalogue borrows the colour
  // of pt12.
  const swatch = zoneOf(speaker)?.color ?? (MODELS.get(model) ?? MODELS.get('pt12'))?.color ?? ''
  return html`
    <div class="a3d-spkRow" data-speaker=${id}
      @dragstart=${drag.start} @dragend=${drag.end}
      @touchstart=${drag.touch} @touchmove=${drag.touchMove}
      @touchend=${drag.touchEnd} @touchcancel=${drag.touchEnd}>
      <input type="checkbox" title="Pilih untuk edit massal (Gang)" .checked=${selection.ganged.has(id)}
        @change=${() => toggleGanged(id)} />
      ${listItem({
        kind: 'spk',
        id,
        name,
        sub: summary(speaker),
        swatch,
        isDraggable: true,
        opacity: mute || isZoneMuted(P, zoneId) ? 0.5 : 1,
      })}
    </div>`
}

function toggleGanged(id: number): void {
  if (!selection.ganged.delete(id)) selection.ganged.add(id)
  redraw.renderLists()
  // Ganging matters to the map only in solo mode; otherwise a tick would cost a needless
  // computation.
  if (selection.soloMode) redraw.scheduleMap()
}

function summary(speaker: ArraySpeaker): string {
  // Sub groups are told apart first, before the model is looked at. Six entries in elementX with
  // rows 2 and layout "stack" read "6 elemen (2 tingkat)".
  if (isSubGroup(speaker)) {
    const { rows, layout } = speaker.subgrid
    return `${speaker.elementX?.length ?? 0} elemen (${rows} ${layout === 'stack' ? 'tingkat' : 'baris'})`
  }
  // An array without a count, or with 0, is shown as one element.
  if (MODELS.get(speaker.model)?.kind === 'array') return `${speaker.n || 1} elemen`
  if (speaker.model === 'sub18') return 'Sub'
  return speaker.model === 'ff5' ? 'Fill' : 'Titik'
}

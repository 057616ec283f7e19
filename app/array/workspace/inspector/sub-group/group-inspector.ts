/*
 * Puts together the inspector sections of a sub group, from its anchor position to the button that
 * deletes it. Most sections come from neighbouring modules and work on the same group object. The
 * cabinet table is made here once, because one section displays it and another has to refresh it.
 */
import { html } from 'lit-html'
import type { SubGroup } from '../../../model/array-project'
import { MODELS } from '../../../model/loudspeakers/loudspeaker-catalogue'
import { moveSpeaker } from '../../../model/move-speaker'
import { changed } from '../../project-store'
import { redraw } from '../../redraw'
import { chk } from '../check-box'
import { deleteSpeaker } from '../delete-speaker'
import { num, place } from '../number-field'
import { profileNote } from '../profile-note'
import { rearLeak } from '../rear-leak'
import { sec } from '../section'
import { cabinetTable } from './cabinet-table'
import { autoDelaySection, groupDelaySection } from './delay-tools'
import { duplicateSection } from './duplicate-section'
import { gridSection } from './grid-section'

/** What the inspector shows of a sub group below its name, zone and model. */
export function groupSections(group: SubGroup) {
  // The delay section gets the refresh of this very table, so that its buttons can show new delays
  // without rendering the inspector.
  const table = cabinetTable(group)
  return html`
    ${sec('Posisi anchor (tengah depan grid)', anchorFields(group))}
    ${sec('Susunan grid', html`${gridSection(group)}${table.template}`)}
    ${sec('Baris cardioid (grup terpisah)', duplicateSection(group))}
    ${sec('Pemrosesan (seluruh grup)', processing(group))}
    ${sec('Auto delay (grup ini saja)', autoDelaySection(group))}
    ${sec('Delay grup (vs TOP)', groupDelaySection(group, table.refresh))}
    <button type="button" class="btn-danger" @click=${() => deleteSpeaker(group)}>Hapus grup</button>
  `
}

/** The cabinets go along, also those that were dragged. Below stands how far the next group is. */
function anchorFields(group: SubGroup) {
  const { x, y, z } = group
  // The fields edit a copy. The group still has its old position when moveSpeaker gets the new
  // one, and the cabinets can be moved by the difference.
  const anchor = { x, y, z }
  const move = () => {
    moveSpeaker(group, anchor)
    changed()
  }
  return place(anchor, move, () => redraw.renderInsp())
}

function processing(group: SubGroup) {
  // Relies on the model being in the catalogue, as its rearLeak is read without a check. That
  // property decides whether the rear level field appears.
  const model = MODELS.get(group.model)!
  return html`
    ${num(group, 'gain', 'Gain (dB)', 0.5, { min: -40, max: 10 })}
    ${model.rearLeak && rearLeak(group, model, REAR_LEAK)}
    ${chk(group, 'mute', 'Matikan seluruh grup')}
    ${profileNote(group)}
  `
}
const REAR_LEAK =
  'Seberapa pelan bunyi ke BELAKANG box di grup ini dibanding ke depan, di sekitar 100Hz (menuju 0dB di ~40Hz otomatis). Berlaku untuk SEMUA kabinet di grup ini sekaligus. Default 6dB.'

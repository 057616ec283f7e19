import { html } from 'lit-html'
import type { SubGroup } from '../../../model/array-project'
import { MODELS } from '../../../model/loudspeakers/loudspeaker-catalogue'
import { moveSpeaker } from '../../../model/move-speaker'
import { changed } from '../../project-store'
import { chk } from '../check-box'
import { deleteSpeaker } from '../delete-speaker'
import { num, place } from '../number-field'
import { sec } from '../section'
import { cabinetTable } from './cabinet-table'
import { autoDelaySection, groupDelaySection } from './delay-tools'
import { duplicateSection } from './duplicate-section'
import { gridSection } from './grid-section'

/** What the inspector shows of a sub group below its name, zone and model. */
export function groupSections(group: SubGroup) {
  complete(group)
  const table = cabinetTable(group)
  return html`
    ${sec('Posisi anchor (sudut depan-kiri grid)', anchorFields(group))}
    ${sec('Susunan grid', html`${gridSection(group)}${table.template}`)}
    ${sec('Baris cardioid (grup terpisah)', duplicateSection(group))}
    ${sec('Pemrosesan (seluruh grup)', processing(group))}
    ${sec('Auto delay (grup ini saja)', autoDelaySection(group))}
    ${sec('Delay grup (vs TOP)', groupDelaySection(group, table.refresh))}
    <button type="button" class="btn-danger" @click=${() => deleteSpeaker(group)}>Hapus grup</button>
  `
}

/** Gives an older group the values that its fields show. They are saved with the next edit. */
function complete(group: SubGroup): void {
  const { subgrid } = group
  const model = MODELS.get(group.model)
  if (subgrid.layout !== 'stack') subgrid.layout = 'gradient'
  if (subgrid.distanceUnit !== 'ms') subgrid.distanceUnit = 'm'
  if (!(Number(subgrid.spacingY) > 0)) subgrid.spacingY = model?.h || model?.elH || 0.55
  group.elementFacingBack ??= []
  if (model?.rearLeak) group.rearLeakAt100Hz ??= model.rearLeak.at100Hz
}

/** The cabinets go along, also those that were dragged. */
function anchorFields(group: SubGroup) {
  const { x, y, z } = group
  const anchor = { x, y, z }
  return place(anchor, () => {
    moveSpeaker(group, anchor)
    changed()
  })
}

const processing = (group: SubGroup) => html`
  ${num(group, 'gain', 'Gain (dB)', 0.5, { min: -40, max: 10 })}
  ${
    MODELS.get(group.model)?.rearLeak &&
    num(group, 'rearLeakAt100Hz', 'Rear-leak @100Hz (dB)', 0.5, {
      min: 0,
      max: 15,
      title:
        'Seberapa pelan bunyi ke BELAKANG box di grup ini dibanding ke depan, di sekitar 100Hz (menuju 0dB di ~40Hz otomatis). Berlaku untuk SEMUA kabinet di grup ini sekaligus. Default 6dB.',
    })
  }
  ${chk(group, 'mute', 'Matikan seluruh grup')}
`

/*
 * Offers to clone a whole sub group at a distance behind it, and tells how far the nearest other
 * group is. The distance and the flip choice stay in the form's own elements and are read on the
 * click, so neither is stored with the group. The group's own row spacing is the starting
 * distance.
 */
import { html } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { createRef, ref } from 'lit-html/directives/ref.js'
import { tr } from '../../../../shell/i18n/tr'
import { storedText } from '../../../../shell/input/stored-text'
import type { SubGroup } from '../../../model/array-project'
import { nearestGroupDistanceZ } from '../../../model/subwoofers/sub-placement'
import { unlessRefused } from '../../cabinet-allowance'
import { P } from '../../project-store'
import { duplicate } from '../../sub-designer/groups'

/** A copy of the whole group, for a cardioid row that can be named and delayed by itself. */
export function duplicateSection(group: SubGroup) {
  const distance = createRef<HTMLInputElement>()
  const flip = createRef<HTMLInputElement>()
  const { spacingZ } = group.subgrid
  const duplicateBehind = () => {
    // An empty field gives NaN and falls back to the group's spacingZ, as does 0. Other values are
    // held to at least 0.1 m, so 0.05 becomes 0.1.
    const metres = distance.value?.valueAsNumber
    duplicate(group, metres ? Math.max(0.1, metres) : spacingZ, Boolean(flip.value?.checked))
  }
  // The live directive compares with the box as it is now, so another render ticks it again even
  // after the user has unticked it. Copying adds cabinets, hence the guard around the click.
  return html`
    <label class="a3d-row">
      <span>Jarak ke grup baru (m)</span>
      <input type="number" step="0.1" min="0.1" ${storedText(spacingZ)} ${ref(distance)} />
    </label>
    <label class="check"><input type="checkbox" .checked=${live(true)} ${ref(flip)} />${tr('array_duplicate_flip')}</label>
    <button
      type="button"
      title="Klon seluruh grup ini jadi entri sidebar baru yang terpisah, digeser ke belakang sejauh jarak di atas — biasanya untuk baris cardioid (polaritas dibalik otomatis)."
      @click=${() => unlessRefused(duplicateBehind)}
    >⧉ Duplikat sebagai grup baru</button>
    <p class="note">${nearestGroup(group)}</p>
  `
}

function nearestGroup(group: SubGroup) {
  // The sign carries the direction: −2.5 reads as 2.50 m behind this group. Null means there is no
  // other group to measure to.
  const distance = nearestGroupDistanceZ(group, P)
  if (distance === null) return 'Belum ada grup sub lain di project ini.'
  const side = distance < 0 ? 'di belakang' : 'di depan'
  return html`Jarak Z ke grup sub terdekat: <b>${Math.abs(distance).toFixed(2)} m</b> (${side} grup ini).`
}

/*
 * Changes gain, delay and mute of all ticked speakers at once. The ticks are ids in the shared
 * selection, and the speakers behind them are looked up in the project for each action. Gain and
 * delay are shifted by a difference, so the speakers keep their relation to each other, while mute
 * is set to the same value for all.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import { fmt, rounded } from '../../../../core/numbers'
import { tr } from '../../../shell/i18n/tr'
import { g, toast } from '../../../shell/page-helpers'
import { delayTogether } from '../../model/speaker-delay'
import { noteDelayByHand } from '../../model/subwoofers/sub-alignment'
import { acousticScene } from '../active-speakers'
import { commit, P } from '../project-store'
import { redraw } from '../redraw'
import { selection } from '../selection'

/**
 * Starts from the project's speakers, so an id whose speaker has been deleted doesn't count.
 */
const members = () => P.spk.filter(({ id }) => selection.ganged.has(id))

/** Changes all ticked speakers by the same amount. It shows once there are two. */
export function gangPanel(): TemplateResult | typeof nothing {
  const count = members().length
  if (count < 2) return nothing
  return html`
    <div class="a3d-gang">
      <strong>🔗 Gang: ${count} speaker dipilih</strong>
      <div class="fields-2">
        <label class="field">Δ Gain (dB) <input id="a3d-gangGain" type="number" step="0.5" value="0" /></label>
        <label class="field">Δ Delay (ms) <input id="a3d-gangDelay" type="number" step="0.1" value="0" /></label>
      </div>
      <div class="bar">
        <button class="btn-small btn-accent" id="a3d-gangApply" type="button" @click=${applyShift}>Terapkan Δ</button>
        <button class="btn-small" id="a3d-gangMuteOn" type="button" @click=${() => muteAll(true)}>Mute semua</button>
        <button class="btn-small" id="a3d-gangMuteOff" type="button" @click=${() => muteAll(false)}>Unmute semua</button>
        <button class="btn-small btn-quiet" id="a3d-gangClear" type="button" @click=${clearGang}>Batal pilih</button>
      </div>
    </div>`
}

function applyShift(): void {
  const gain = Number(g('a3d-gangGain'))
  const delay = Number(g('a3d-gangDelay'))
  // Rounding keeps binary remainders out of the stored gain: 0.1 + 0.2 becomes 0.3.
  for (const speaker of members()) speaker.gain = rounded(speaker.gain + gain, 2)
  // Returns the shift that was really made. Asking for −5 and getting −3 means it was stopped
  // early, and the comparison below then shows a message.
  const shift = delayTogether(members(), delay)
  // Follows the shift, so the delay being noted is the new one.
  for (const speaker of members()) noteDelayByHand(speaker, acousticScene())
  if (shift > delay) toast(`⚠ ${tr('array_gang_delay_stopped').replace('{ms}', fmt(shift))}`)
  // The template's value is fixed text that a redraw doesn't write again, so the fields are
  // emptied by hand. Otherwise a second click would apply the same shift once more.
  for (const field of document.querySelectorAll<HTMLInputElement>('.a3d-gang input')) field.value = '0'
  commit()
}

function muteAll(mute: boolean): void {
  for (const speaker of members()) speaker.mute = mute
  commit()
}

/**
 * Changes the selection but not the project, so there is nothing to commit. The map is redrawn in
 * solo mode alone.
 */
function clearGang(): void {
  selection.ganged.clear()
  redraw.renderLists()
  if (selection.soloMode) redraw.scheduleMap()
}

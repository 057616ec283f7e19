// The input panel's block for each slot, and the selects that choose among the slots.
import { html, nothing } from 'lit-html'
import { repeat } from 'lit-html/directives/repeat.js'
import { tr } from '../../shell/i18n/tr'
import { fieldOf } from '../../shell/input/fields'
import { renderInto } from '../../shell/render-into'
import { belongsTo, desktopHost } from '../audio/hosts'
import { type Choice, channelChoices, checkBox, fillSelect, labelChoices, options } from '../form'
import { isHalted, type MicSlot } from '../mic-slot'
import { deviceById, M } from '../state'
import { haltedText } from './input-status'
import {
  measSelectMicDevice,
  measSetMicInputChannel,
  measSetNativeRefChannel,
  measToggleMicMute,
} from './mic-input'
import { measRemoveMic } from './mic-slots'

/**
 * renderMicSelects gives each of these selects the same list of slots, so a further picker of
 * slots needs its id here.
 */
const MIC_SELECTS = ['meas-rta-micSel-A', 'meas-rta-micSel-B', 'meas-tf-micSel', 'meas-spl-micSel']
const REF_CHANNEL_HINT =
  'Kanal mana dari interface ini yang jadi sinyal REF -- berguna untuk USB audio interface yang loopback/REF-nya ' +
  'tidak di channel 1'

/**
 * The first match wins, so the order ranks the states. A pending permission hides the rest, and a
 * halted slot is not called active although it still has its source. What remains is told by its
 * host if nativeActive is set, and otherwise by whether there is a source.
 */
function statusOf(slot: MicSlot): string {
  if (slot.nativePending) return tr('mic_requesting_permission')
  if (slot.source && isHalted(slot)) return haltedText()
  if (slot.nativeActive)
    return belongsTo(desktopHost, slot.deviceId) ? tr('mic_active_mac') : tr('mic_active_android')
  return slot.source ? tr('mic_active') : tr('mic_channel_inactive')
}

/**
 * A select's value is a string, so it becomes a number before `choose` gets it.
 */
const channelSelect = (count: number, chosen: number, choose: (channel: number) => void) =>
  html`<select @change=${(event: Event) => choose(Number(fieldOf(event).value))}>
    ${options(channelChoices(count), chosen)}
  </select>`

/**
 * A select appears from two channels up. Without a source, or with a single channel, there is
 * nothing to choose, and a note takes its place.
 */
function micChannel({ id, source, inputChannel, inputChannelCount }: MicSlot) {
  if (!source) return html`<span class="note">${tr('mic_channel_label') + tr('mic_channel_inactive')}</span>`
  if (inputChannelCount < 2) return html`<span class="note">${tr('mic_channel_mono')}</span>`
  return html`<label class="field-inline">
    Kanal mic ${channelSelect(inputChannelCount, inputChannel, channel => measSetMicInputChannel(id, channel))}
  </label>`
}

/**
 * The number of rings is the number of channels offered. A slot without rings gets no REF select
 * at all.
 */
const refChannel = ({ id, nativeChannelRings, nativeRefChannel }: MicSlot) =>
  nativeChannelRings
    ? html`<label class="field-inline" title=${REF_CHANNEL_HINT}>
        Kanal REF
        ${channelSelect(nativeChannelRings.length, nativeRefChannel, channel => measSetNativeRefChannel(id, channel))}
      </label>`
    : nothing

/** With the slot's own device, which a host's list or another browser's may lack. */
function deviceChoices({ deviceId, stream }: MicSlot): Choice[] {
  const listed = M.deviceList.map(({ deviceId, label }): Choice => [deviceId, label])
  // Without this extra entry the select would have no option for a device in use that the list
  // lacks. It takes an open stream: an unlisted device without one gets no entry.
  const isUnlisted = stream && !deviceById(deviceId)
  // An empty track label gives way to the id as well, hence `||` and not `??`.
  const own: Choice = [deviceId, stream?.getAudioTracks()[0]?.label || deviceId]
  return [['', tr('mic_pick_device')], ...(isUnlisted ? [own] : []), ...listed]
}

/**
 * The status gets its `ok` class from the source, not from nativeActive, so a slot can read as
 * active and still lack the class until its source is there.
 */
const micBlock = (slot: MicSlot) => html`
  <div class="inset meas-box">
    <div class="bar">
      <b class="grow meas-name">${slot.label}</b>
      <label class="field-inline" title="Mute">
        ${checkBox(slot.muted, muted => measToggleMicMute(slot.id, muted))}M
      </label>
      <button class="btn-quiet btn-small" type="button" @click=${() => measRemoveMic(slot.id)}>✕</button>
    </div>
    <select aria-label=${slot.label} @change=${(event: Event) => measSelectMicDevice(slot.id, fieldOf(event).value)}>
      ${options(deviceChoices(slot), slot.deviceId)}
    </select>
    <div class="bar">${micChannel(slot)} ${refChannel(slot)}</div>
    <span class="note ${slot.source && !slot.nativePending && !isHalted(slot) ? 'ok' : ''}">${statusOf(slot)}</span>
  </div>`

/** A row for each slot, or the hint how to get one. */
export const perMic = (row: (slot: MicSlot) => unknown) =>
  M.mics.length > 0 ? repeat(M.mics, ({ id }) => id, row) : html`<p class="note">${tr('mic_list_empty')}</p>`

/**
 * The rows are keyed by slot id, so when a slot in the middle goes, the others keep their own
 * elements.
 */
export function renderMicList(): void {
  renderInto('meas-micList', perMic(micBlock))
}

export function renderMicSelects(): void {
  for (const id of MIC_SELECTS) fillSelect(id, labelChoices(M.mics))
}

// The two lines that say what the inputs are doing. A failure is written after the lists were redrawn, which
// replaces both lines.
import { isEnglish, tr } from '../../shell/i18n/tr'
import { messageOf } from '../../shell/message-of'
import { hasChannelChoice, isHalted, type MicSlot } from '../mic-slot'
import { deviceById, isRefInternal, M } from '../state'

interface Line {
  text: string
  tone?: 'warn' | 'quiet'
  title?: string
}

function write(id: string, { text, tone, title = '' }: Line): void {
  const line = document.getElementById(id)
  if (!line) return
  line.textContent = text
  line.title = title
  line.dataset.tone = tone ?? ''
}

/** In the tab bar. */
export const showInputStatus = (text: string, tone?: Line['tone']) =>
  write('meas-inputStatus', { text, tone })

/** On the line that opens the input panel. */
export const showInputFailure = (text: string) => write('meas-inputSummary', { text, tone: 'warn' })

/** The chosen input has gone, or never opened. */
export function showInputLoss(reason?: string): void {
  showInputStatus(`Input gagal · ${reason || tr('mic_unavailable')}`, 'warn')
  showInputFailure(tr('mic_inactive'))
}

export const showEngineFailure = (error: unknown) =>
  showInputStatus(`Audio Android tidak siap: ${messageOf(error)}`, 'warn')

let engineFailure: unknown

/** Why no microphone is heard, whatever its input; undefined once one is. */
export function noteEngineFailure(error: unknown): void {
  if (error === engineFailure) return
  engineFailure = error
  renderInputStatus()
}

const filled = (key: string, values: Record<string, string | number>) =>
  tr(key).replace(/\{(\w+)\}/g, (_, name: string) => String(values[name]))

const deviceLabel = (slot: MicSlot) => deviceById(slot.deviceId)?.label ?? slot.label

/** How REF and microphone arrive, and whether a transfer function can come of it. */
function routeOf(slot: MicSlot): Line {
  const warning = (key: string, values: Record<string, string | number>): Line => ({
    text: filled(key, values),
    tone: 'warn',
  })
  const channels = (ref: number, mic: number): Line =>
    ref === mic
      ? warning('tf_not_ready_same_channel', { ch: ref + 1 })
      : { text: filled('tf_route', { refCh: ref + 1, micCh: mic + 1 }) }

  if (isRefInternal()) return { text: tr('ref_internal') }
  if (M.refMode !== slot.deviceId) {
    const ref = deviceById(M.refMode)?.label ?? 'REF'
    return warning('tf_warning_different_devices', { mic: deviceLabel(slot), ref })
  }
  if (hasChannelChoice(slot)) return channels(slot.nativeRefChannel, slot.inputChannel)
  if (slot.nativeRefRing) return channels(0, 1)
  if (slot.inputChannelCount < 2 || M.refChannelCount < 2) {
    return warning('tf_not_ready_channels', { micCh: slot.inputChannelCount, refCh: M.refChannelCount })
  }
  return channels(M.refChannel, slot.inputChannel)
}

export const haltedText = () =>
  isEnglish() ? 'Input halted · levels are not counted' : 'Input terhenti · level tidak dihitung'

/** Both lines speak of the first active slot, but the one in the tab bar of any that has halted first. */
export function renderInputStatus(): void {
  const active = M.mics.filter(({ source }) => source)
  const halted = active.filter(isHalted)
  const slot = active.at(0)
  if (!slot) {
    if (M.mics.some(({ hasLostChoice }) => hasLostChoice)) {
      showInputLoss()
      return
    }
    const text = M.mics.length > 0 ? M.mics.length + tr('input_n_mics_inactive') : tr('not_set')
    showInputStatus(tr('input_not_set'), 'quiet')
    write('meas-inputSummary', { text, tone: 'quiet' })
    return
  }
  const route = routeOf(slot)
  if (engineFailure) showEngineFailure(engineFailure)
  else if (halted.length > 0)
    showInputStatus(`${halted.map(({ label }) => label).join(', ')}: ${haltedText()}`, 'warn')
  else showInputStatus(`● Input · ${deviceLabel(slot)}`)
  write('meas-inputSummary', {
    text: `${slot.label} · ${deviceLabel(slot)} · ${route.text}`,
    tone: route.tone,
    title: route.text,
  })
}

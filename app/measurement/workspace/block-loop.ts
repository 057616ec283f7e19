// What each block of a microphone's sound does. Blocks come from the audio thread whatever the window shows, also while
// its browser tab is hidden or a frame takes long, so all that adds up over time advances here. Frames only draw it.
import { audioClockMs, engineRate } from '../audio/engine'
import { announce } from '../changes'
import { feedEstimate } from '../dsp/running-estimate'
import { numberIn } from '../form'
import { hearLevels } from '../levels/hearing'
import { hasChannelChoice, type MicSlot, type SoundBlock } from '../mic-slot'
import { hearBands } from '../rta/analyser'

/** Longer than the page itself may be busy. */
const HOST_PATIENCE_MS = 3000

function advanceEstimate(slot: MicSlot, { ref, mic }: SoundBlock): void {
  // A host's lone microphone has no REF on its own clock, nor while its capture begins.
  if (slot.hostCapture && slot.nativeChannels !== 2 && !hasChannelChoice(slot)) return
  const tauSeconds = Math.max(0, numberIn('meas-tf-avg', 1))
  // Blocks from before an input closed still arrive after it.
  const isHeard = slot.source && !slot.muted
  const pair = { ref, mic: isHeard ? mic : new Float32Array(mic.length) }
  if (feedEstimate(slot, pair, { sampleRate: engineRate(), tauSeconds, delayMs: slot.delayMs })) {
    slot.tfLastUpdateMs = audioClockMs()
  }
}

/** A host may stop delivering without a word. */
function watchHost({ hostCapture }: MicSlot): void {
  if (!hostCapture) return
  const isStill = hostCapture.isActive && audioClockMs() - hostCapture.arrivedMs > HOST_PATIENCE_MS
  if (isStill === hostCapture.isStill) return
  hostCapture.isStill = isStill
  announce('inputs')
}

export function onAudioProcess(slot: MicSlot, block: SoundBlock): void {
  watchHost(slot)
  advanceEstimate(slot, block)
  // A host's capture is heard as it arrives.
  if (!slot.hostCapture) hearLevels(slot, block.mic, block.endMs)
  hearBands(slot, block)
}

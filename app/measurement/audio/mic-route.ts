// A slot's graph: source → (splitter) → tap, and with REF → merger → block node → the estimate.
import { type BlockPair, feedEstimate } from '../dsp/running-estimate'
import { numberIn } from '../form'
import type { MicSlot } from '../mic-slot'
import { M } from '../state'
import { audioClockMs, createProcessor, endProcessor, engineRate, ensureCtx, unplug } from './engine'

/** The source may be shared, so only this slot's own branches are cut. */
export function disconnectMicInputRoute(slot: MicSlot): void {
  unplug(slot.source, slot.inputSplitter)
  slot.inputSplitter?.disconnect()
  slot.inputSplitter = null
  for (const from of [slot.source, slot.nativeSplitter]) {
    unplug(from, slot.analyser)
    unplug(from, slot.merger)
  }
}

/** The node and its output that carry the microphone's channel alone. */
function micOutlet(slot: MicSlot, source: AudioNode): [AudioNode, number] {
  if (slot.nativeSplitter) return [slot.nativeSplitter, 1]
  if (slot.inputChannelCount < 2) return [source, 0]
  slot.inputSplitter = ensureCtx().createChannelSplitter(slot.inputChannelCount)
  source.connect(slot.inputSplitter)
  return [slot.inputSplitter, slot.inputChannel]
}

/** Muting a platform input cuts only its way to the estimate. A host's is muted where its rings are played. */
export function routeMicInput(slot: MicSlot): void {
  if (!slot.source) return
  disconnectMicInputRoute(slot)
  const [node, output] = micOutlet(slot, slot.source)
  node.connect(slot.analyser, output)
  if (!slot.muted || slot.nativeNode) node.connect(slot.merger, output, 1)
}

function onAudioProcess(slot: MicSlot, block: BlockPair): void {
  // A host's lone microphone has no REF on its own clock.
  if (slot.nativeActive && slot.nativeChannels !== 2 && !slot.nativeChannelRings) return
  const tauSeconds = Math.max(0, numberIn('meas-tf-avg', 1))
  if (feedEstimate(slot, block, { sampleRate: engineRate(), tauSeconds, delayMs: slot.delayMs })) {
    slot.tfLastUpdateMs = audioClockMs()
  }
}

/** From now on every block of the slot reaches its estimate, whatever the window shows. */
export async function startEstimate(slot: MicSlot): Promise<void> {
  M.refBus?.connect(slot.merger, 0, 0)
  const proc = await createProcessor('block-gatherer', {
    channelCount: 2,
    channelCountMode: 'explicit',
    outputChannelCount: [1],
  })
  if (!M.mics.includes(slot)) return endProcessor(proc)
  slot.proc = proc
  proc.port.onmessage = ({ data }: MessageEvent<BlockPair>) => onAudioProcess(slot, data)
  // It puts out silence; the engine only runs what leads to its output.
  slot.merger.connect(proc).connect(ensureCtx().destination)
}

export function endEstimate(slot: MicSlot): void {
  unplug(M.refBus, slot.merger)
  slot.merger.disconnect()
  endProcessor(slot.proc)
}

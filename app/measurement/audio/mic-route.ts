// A slot's graph: source → (splitter) → tap, and with REF → merger → block node → the page.
import type { MicSlot, SoundBlock } from '../mic-slot'
import { M } from '../state'
import { createProcessor, endProcessor, ensureCtx, unplug } from './engine'
import { outletOf } from './host-capture'

/** The source may be shared, so only this slot's own branches are cut. */
export function disconnectMicInputRoute(slot: MicSlot): void {
  unplug(slot.source, slot.inputSplitter)
  slot.inputSplitter?.disconnect()
  slot.inputSplitter = null
  for (const from of [slot.source, slot.hostCapture?.splitter]) {
    unplug(from, slot.analyser)
    unplug(from, slot.merger)
  }
}

/** The node and its output that carry the microphone's channel alone. */
function micOutlet(slot: MicSlot, source: AudioNode): [AudioNode, number] {
  if (slot.hostCapture) return [slot.hostCapture.splitter, outletOf(slot.hostCapture, slot)]
  if (slot.inputChannelCount < 2) return [source, 0]
  slot.inputSplitter = ensureCtx().createChannelSplitter(slot.inputChannelCount)
  source.connect(slot.inputSplitter)
  return [slot.inputSplitter, slot.inputChannel]
}

export function routeMicInput(slot: MicSlot): void {
  if (!slot.source) return
  disconnectMicInputRoute(slot)
  const [node, output] = micOutlet(slot, slot.source)
  node.connect(slot.analyser, output)
  node.connect(slot.merger, output, 1)
}

/** From now on `take` gets every block of the slot, whatever the window shows. */
export async function startBlocks(slot: MicSlot, take: (block: SoundBlock) => void): Promise<void> {
  M.refBus?.connect(slot.merger, 0, 0)
  const proc = await createProcessor('block-gatherer', {
    channelCount: 2,
    channelCountMode: 'explicit',
    outputChannelCount: [1],
  })
  if (!M.mics.includes(slot)) return endProcessor(proc)
  slot.proc = proc
  proc.port.onmessage = ({ data }: MessageEvent<SoundBlock>) => take(data)
  // It puts out silence; the engine only runs what leads to its output.
  slot.merger.connect(proc).connect(ensureCtx().destination)
}

export function endBlocks(slot: MicSlot): void {
  unplug(M.refBus, slot.merger)
  slot.merger.disconnect()
  endProcessor(slot.proc)
}

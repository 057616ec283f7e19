// A host capture as a signal of the audio engine: rings → player → `nativeNode`.
import { BLOCK_FRAMES } from '../dsp/block-levels'
import { hearLevels } from '../levels/hearing'
import { type MicSlot, NO_HOST_CAPTURE } from '../mic-slot'
import { micById } from '../state'
import { audioClockMs, createProcessor, endProcessor, ensureCtx } from './engine'
import { decodePcm, makePcmRings, type PcmRings, readRings, writeRings } from './pcm-rings'

const PLAYED_FRAMES = 4096
/** The player may hold about 0.7 s. It bridges a page that stalls; with less, every stall would read as silence. */
const BLOCKS_AHEAD = 8

/** One channel is the microphone; of two the first is REF; with more, both roles are chosen. */
export function setupNativeMicGraph(slot: MicSlot, channels = 1): void {
  const ctx = ensureCtx()
  slot.nativeRings = makePcmRings(channels, ctx.sampleRate)
  slot.nativeChannels = channels
  slot.source = slot.nativeNode = ctx.createGain()
  const buffer = ctx.createBuffer(1, PLAYED_FRAMES, ctx.sampleRate)
  slot.nativeClock = new AudioBufferSourceNode(ctx, { buffer, loop: true })
  slot.nativeSink = new GainNode(ctx, { gain: 0 })
  slot.nativeClock.connect(slot.nativeNode).connect(slot.nativeSink).connect(ctx.destination)
  slot.nativeClock.start()
  if (channels >= 2) {
    slot.nativeSplitter = ctx.createChannelSplitter(2)
    slot.nativeNode.connect(slot.nativeSplitter)
  }
  if (channels >= 3) {
    slot.inputChannelCount = channels
    slot.inputChannel = 1
    if (slot.nativeRefChannel >= channels) slot.nativeRefChannel = 0
  }
}

export function dropNativeMicGraph(slot: MicSlot): void {
  endPlayer(slot)
  slot.nativeClock?.stop()
  for (const node of [slot.nativeClock, slot.nativeNode, slot.nativeSplitter, slot.nativeSink])
    node?.disconnect()
  Object.assign(slot, NO_HOST_CAPTURE)
}

/** The rings that play: REF's, where the capture has one, then the microphone's unless that is muted. */
function playedChannels(slot: MicSlot): (number | null)[] {
  const heard = (channel: number) => (slot.muted ? null : channel)
  if (slot.nativeChannelRings) return [slot.nativeRefChannel, heard(slot.inputChannel)]
  return slot.nativeSplitter ? [0, heard(1)] : [heard(0)]
}

/** Hands the player whole blocks, as far as they have arrived and it has room. */
function feedPlayer(slot: MicSlot): void {
  const { nativeRings: rings, nativePlayer: player } = slot
  while (rings && player && player.blocks < BLOCKS_AHEAD && rings.write - rings.read >= PLAYED_FRAMES) {
    player.node.port.postMessage(readRings(rings, playedChannels(slot), PLAYED_FRAMES))
    player.blocks += 1
  }
}

function endPlayer(slot: MicSlot): void {
  if (slot.nativePlayer) endProcessor(slot.nativePlayer.node)
  slot.nativePlayer = null
}

/** Starts to play the rings. Called again, it drops what the player still holds of the channels chosen before. */
export async function playRings(slot: MicSlot): Promise<void> {
  const { nativeRings, nativeNode } = slot
  if (!nativeRings || !nativeNode) return
  endPlayer(slot)
  const outputChannelCount = [playedChannels(slot).length]
  const node = await createProcessor('block-player', { numberOfInputs: 0, outputChannelCount })
  if (slot.nativeRings !== nativeRings) return endProcessor(node)
  endPlayer(slot)
  const player = { node, blocks: 0 }
  slot.nativePlayer = player
  node.port.onmessage = () => {
    player.blocks -= 1
    feedPlayer(slot)
  }
  node.connect(nativeNode)
  feedPlayer(slot)
}

/** How many samples make a frame of a block that says it has `channels`. */
function frameWidth(slot: MicSlot, channels: number): number {
  if (slot.nativeChannelRings) return Math.max(1, Math.floor(channels) || slot.nativeChannels)
  return channels === 2 && slot.nativeRefRing ? 2 : 1
}

/** The levels take the sound as it arrives: a page that stalls leaves gaps in what is played. */
function hearArrived(slot: MicSlot, rings: PcmRings): void {
  const channel = playedChannels(slot).slice(-1)
  for (; rings.write - rings.heard >= BLOCK_FRAMES; rings.heard += BLOCK_FRAMES) {
    const [mic] = readRings({ ...rings, read: rings.heard }, channel, BLOCK_FRAMES)
    hearLevels(slot, mic, audioClockMs())
  }
}

/** Takes a block from a host. One for a slot without rings is dropped, like one that can't be read. */
export function acceptNativePcm(id: number, base64?: string, sourceRate?: number, channels = 1): void {
  const slot = micById(id)
  if (!slot?.nativeRings || !base64) return
  const block = decodePcm(base64, frameWidth(slot, Number(channels)))
  if (!block) return
  const rate = Number(sourceRate)
  const ratio = rate >= 1 && Number.isFinite(rate) ? slot.nativeSampleRate / rate : 1
  const lacksRef = slot.nativeRefRing && block.length === 1
  writeRings(slot.nativeRings, lacksRef ? [undefined, ...block] : block, ratio)
  slot.nativeArrivedMs = audioClockMs()
  hearArrived(slot, slot.nativeRings)
  feedPlayer(slot)
}

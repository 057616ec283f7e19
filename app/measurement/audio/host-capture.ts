// A host's capture as a signal of the audio engine: rings → player → `node`, with REF and each listener's microphone on
// an output of its own. So all of them play at one time, like the channels of a platform input.
import { BLOCK_FRAMES } from '../dsp/block-levels'
import { hearLevels } from '../levels/hearing'
import { type HostCapture, hasChannelChoice, type MicSlot } from '../mic-slot'
import { M, MAX_MICS } from '../state'
import { audioClockMs, createProcessor, endProcessor, ensureCtx } from './engine'
import { decodePcm, makePcmRings, readRings, writeRings } from './pcm-rings'

const PLAYED_FRAMES = 4096
/** The player may hold about 0.7 s. It bridges a page that stalls; with less, every stall would read as silence. */
const BLOCKS_AHEAD = 8

export const listenersOf = ({ listeners }: HostCapture) => listeners.filter(slot => slot !== null)

const openCaptures = () => new Set(M.mics.flatMap(({ hostCapture }) => hostCapture ?? []))

/** By the number that the host has for it. */
export const captureById = (id: unknown) => [...openCaptures()].find(capture => capture.id === Number(id))

export const captureOf = (deviceId: string) =>
  [...openCaptures()].find(capture => capture.deviceId === deviceId)

export function makeHostCapture(deviceId: string, channels: number): HostCapture {
  const ctx = ensureCtx()
  const node = ctx.createGain()
  const splitter = ctx.createChannelSplitter(1 + MAX_MICS)
  const buffer = ctx.createBuffer(1, PLAYED_FRAMES, ctx.sampleRate)
  const clock = new AudioBufferSourceNode(ctx, { buffer, loop: true })
  const sink = new GainNode(ctx, { gain: 0 })
  clock.connect(node).connect(sink).connect(ctx.destination)
  node.connect(splitter)
  clock.start()
  return {
    deviceId,
    id: 0,
    listeners: Array(MAX_MICS).fill(null),
    isPending: true,
    isActive: false,
    channels,
    rings: makePcmRings(channels, ctx.sampleRate),
    arrivedMs: 0,
    isStill: false,
    player: null,
    node,
    splitter,
    clock,
    sink,
  }
}

/** With three channels or more, both roles are chosen: `channel` is the microphone's, from 0. */
export function joinHostCapture(capture: HostCapture, slot: MicSlot, channel: number): void {
  const [other] = listenersOf(capture)
  capture.listeners[capture.listeners.indexOf(null)] = slot
  slot.hostCapture = capture
  slot.source = capture.node
  if (!hasChannelChoice(slot)) return
  slot.inputChannelCount = capture.rings.channels.length
  slot.inputChannel = Math.min(channel, slot.inputChannelCount - 1)
  if (other) slot.nativeRefChannel = other.nativeRefChannel
  if (slot.nativeRefChannel >= slot.inputChannelCount) slot.nativeRefChannel = 0
}

export function quitHostCapture(capture: HostCapture, slot: MicSlot): void {
  capture.listeners[capture.listeners.indexOf(slot)] = null
  slot.hostCapture = null
  if (listenersOf(capture).length > 0) return
  endPlayer(capture)
  capture.clock.stop()
  for (const part of [capture.clock, capture.node, capture.splitter, capture.sink]) part.disconnect()
}

/** The output of the splitter that plays a listener's microphone. REF is on the first one. */
export const outletOf = ({ listeners }: HostCapture, slot: MicSlot) => 1 + listeners.indexOf(slot)

const micChannelOf = (slot: MicSlot) =>
  hasChannelChoice(slot) ? slot.inputChannel : slot.hostCapture!.rings.channels.length - 1

/** None with one channel, the first of two. */
function refChannelOf(capture: HostCapture): number | null {
  const { length } = capture.rings.channels
  if (length < 3) return length < 2 ? null : 0
  return listenersOf(capture)[0].nativeRefChannel
}

/** What the player's outputs play. */
const playedChannels = (capture: HostCapture) => [
  refChannelOf(capture),
  ...capture.listeners.map(slot => slot && micChannelOf(slot)),
]

/** Hands the player whole blocks, as far as they have arrived and it has room. */
function feedPlayer(capture: HostCapture): void {
  const { rings, player } = capture
  if (!player) return
  const waiting = () => Math.floor((rings.write - rings.read) / PLAYED_FRAMES)
  while (player.blocks < BLOCKS_AHEAD && waiting() > 0) {
    player.node.port.postMessage(readRings(rings, playedChannels(capture), PLAYED_FRAMES))
    player.blocks += 1
  }
  // What a stall of the page has held up would stay late for good.
  if (waiting() > 1) rings.read = rings.write - PLAYED_FRAMES
}

/** The rings still have what it hasn't finished, for the next one. */
function endPlayer(capture: HostCapture): void {
  const { rings, player } = capture
  if (!player) return
  endProcessor(player.node)
  rings.read -= player.blocks * PLAYED_FRAMES
  capture.player = null
}

/** Starts to play the rings. Called again, it goes on with the channels that are chosen now. */
export async function playRings(capture: HostCapture): Promise<void> {
  endPlayer(capture)
  const node = await createProcessor('block-player', {
    numberOfInputs: 0,
    outputChannelCount: [capture.listeners.length + 1],
  })
  if (listenersOf(capture).length === 0) return endProcessor(node)
  endPlayer(capture)
  const player = { node, blocks: 0 }
  capture.player = player
  node.port.onmessage = () => {
    player.blocks -= 1
    feedPlayer(capture)
  }
  node.connect(capture.node)
  feedPlayer(capture)
}

/** How many samples make a frame of a block that says it has `channels`. */
function frameWidth({ rings, channels: opened }: HostCapture, channels: number): number {
  if (rings.channels.length > 2) return Math.max(1, Math.floor(channels) || opened)
  return channels === 2 && rings.channels.length === 2 ? 2 : 1
}

/** The levels take the sound as it arrives: a page that stalls leaves gaps in what is played. */
function hearArrived(capture: HostCapture): void {
  const { rings } = capture
  for (; rings.write - rings.heard >= BLOCK_FRAMES; rings.heard += BLOCK_FRAMES) {
    for (const slot of listenersOf(capture)) {
      const [mic] = readRings({ ...rings, read: rings.heard }, [micChannelOf(slot)], BLOCK_FRAMES)
      hearLevels(slot, mic, audioClockMs())
    }
  }
}

/** Takes a block from a host. One for a number without a capture is dropped, like one that can't be read. */
export function acceptNativePcm(id: number, base64?: string, sourceRate?: number, channels = 1): void {
  const capture = captureById(id)
  if (!capture || !base64) return
  const { rings, node } = capture
  const block = decodePcm(base64, frameWidth(capture, Number(channels)))
  if (!block) return
  const rate = Number(sourceRate)
  const ratio = rate >= 1 && Number.isFinite(rate) ? node.context.sampleRate / rate : 1
  const lacksRef = rings.channels.length === 2 && block.length === 1
  writeRings(rings, lacksRef ? [undefined, ...block] : block, ratio)
  capture.arrivedMs = audioClockMs()
  hearArrived(capture)
  feedPlayer(capture)
}

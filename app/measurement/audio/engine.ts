import { fetchedCode } from '../../shell/server/fetched-code'
import { announce } from '../changes'
import { M } from '../state'
import processors from './processors.worklet?worker&url'
import { createTap } from './tap'

let processorsLoaded: Promise<void> | undefined
let failedLoads = 0

/** The audio engine, made on first use at the platform's own rate. */
export function ensureCtx(): AudioContext {
  if (M.ctx) return M.ctx
  const ctx = new AudioContext()
  M.ctx = ctx
  M.refBus = ctx.createGain()
  M.refAnalyser = createTap(ctx)
  M.refBus.connect(M.refAnalyser)
  ctx.onstatechange = announceHalt
  return ctx
}

/** Without an input open, the lines may be saying why there is none. */
function announceHalt(): void {
  if (M.mics.some(({ source }) => source)) announce('inputs')
}

/**
 * The engine, told to run. The platform keeps one suspended that was made before the user did anything, and interrupts
 * one for a telephone call.
 */
export function wakeEngine(): AudioContext {
  const ctx = ensureCtx()
  if (ctx.state !== 'running') ctx.resume()
  return ctx
}

async function loadProcessors({ audioWorklet }: AudioContext): Promise<void> {
  // An engine remembers for good that an address has failed, so a later attempt needs another.
  const address = new URL(processors, location.href)
  if (failedLoads) address.searchParams.set('attempt', String(failedLoads))
  try {
    await fetchedCode(audioWorklet.addModule(address))
  } catch (error) {
    failedLoads++
    processorsLoaded = undefined
    throw error
  }
}

/** One of the nodes of `processors.worklet.ts`, once the audio thread has loaded that file. */
export async function createProcessor(
  name: 'block-gatherer' | 'block-player',
  options: AudioWorkletNodeOptions,
): Promise<AudioWorkletNode> {
  const ctx = ensureCtx()
  processorsLoaded ??= loadProcessors(ctx)
  await processorsLoaded
  return new AudioWorkletNode(ctx, name, options)
}

/** A processor would go on for as long as the engine lives, connected or not. */
export function endProcessor(node: AudioWorkletNode | null): void {
  if (!node) return
  node.port.onmessage = null
  node.port.postMessage('end')
  node.disconnect()
}

/** Parts two nodes, whether they are connected or not. */
export function unplug(from: AudioNode | null | undefined, to: AudioNode | null): void {
  try {
    if (to) from?.disconnect(to)
  } catch {
    // They weren't.
  }
}

let clockMs = 0
/** Frames of the workspace since the clock of the running engine last moved. */
let framesAtRest = 0

/** The sound device has stopped without a word: the clock of a running engine has stood for 60 frames, 2 s. */
export const isClockStopped = () => framesAtRest >= 60

/** Called once a frame. Seconds would count a time in which the page was busy, hidden or asleep. */
export function watchClock(): void {
  const wasStopped = isClockStopped()
  const stands = M.ctx?.state === 'running' && audioClockMs() === clockMs
  framesAtRest = stands ? framesAtRest + 1 : 0
  clockMs = audioClockMs()
  if (isClockStopped() !== wasStopped) announceHalt()
}

/** The time of all levels and readings, ms. */
export const audioClockMs = () => (M.ctx?.currentTime ?? 0) * 1000

export const engineRate = () => M.ctx?.sampleRate ?? 48_000

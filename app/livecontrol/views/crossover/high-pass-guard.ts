// A tweeter doesn't outlive the loss of its high-pass by a second. So none is taken away unless someone means it.
import { rounded } from '../../../../core/numbers'
import { isEnglish } from '../../../shell/i18n/tr'
import { valueRead } from '../../components/status'
import type { RealTransportAdapter } from '../../transport/real-transport'
import type { WireCrossover } from '../../viz/value-layouts'

type CrossoverAccess = Pick<RealTransportAdapter, 'readCrossover' | 'writeCrossover'>

/** Hz. What is lower spares a woofer's travel, and may be changed freely. */
const LOWEST_GUARDED = 200

/**
 * Whether a guarded high-pass would go, or fall by more than an octave, or might, where nothing is known of the one held.
 * In the wire's precision, like what is held.
 */
export const losesHighPass = (heldHz: number | undefined, nextHz: number) =>
  heldHz === undefined || (heldHz >= LOWEST_GUARDED && 2 * Math.fround(nextHz) < heldHz)

/** Hz at each output, as this window read or wrote it last. It outlives a connection: the next one may fail to read. */
const lastKnown = new Map<number, number>()

export async function readCrossover(transport: CrossoverAccess, output: number): Promise<WireCrossover> {
  const crossover = await valueRead(transport.readCrossover(output))
  lastKnown.set(output, crossover.crossoverLow)
  return crossover
}

/** Undefined where nothing is known of the output. */
export const heldHighPass = (transport: CrossoverAccess, output: number): Promise<number | undefined> =>
  readCrossover(transport, output).then(
    ({ crossoverLow }) => crossoverLow,
    () => lastKnown.get(output),
  )

export async function writeCrossover(transport: CrossoverAccess, output: number, crossover: WireCrossover) {
  const before = lastKnown.get(output)
  // Without an answer it may have arrived or not, and the higher corner is the one to guard.
  if (before !== undefined) lastKnown.set(output, Math.max(before, crossover.crossoverLow))
  const reply = await transport.writeCrossover(output, crossover)
  if (reply.dispatch_result === 'OK') lastKnown.set(output, crossover.crossoverLow)
  if (reply.dispatch_result === 'DENIED' && before !== undefined) lastKnown.set(output, before)
  return reply
}

const hertz = (corner: number) => `${rounded(corner, 1)} Hz`

export function cornerText(corner: number): string {
  if (corner) return hertz(corner)
  return isEnglish() ? '0 Hz (no high-pass)' : '0 Hz (tanpa high-pass)'
}

export function heldBackText(heldHz: number | undefined, nextHz: number): string {
  const next = cornerText(nextHz)
  if (isEnglish()) {
    const reason =
      heldHz === undefined
        ? "the controller's high-pass can't be read"
        : `crossover kept with its high-pass of ${hertz(heldHz)}`
    return `${reason}; ${next} waits for "Send" in Live Control`
  }
  const reason =
    heldHz === undefined
      ? 'high-pass di kontroler tidak terbaca'
      : `crossover tetap dengan high-pass ${hertz(heldHz)}`
  return `${reason}; ${next} menunggu "Send" di Live Control`
}

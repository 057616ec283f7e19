// A tweeter doesn't outlive the loss of its high-pass by a second. So none is taken away unless someone means it.
import { rounded } from '../../../../core/numbers'
import { isEnglish } from '../../../shell/i18n/tr'
import { failed, type Status, succeeded, valueRead, writeFailed } from '../../components/status'
import type { RealTransportAdapter } from '../../transport/real-transport'
import type { WireCrossover } from '../../viz/value-layouts'
import { type Alignment, alignmentOf, type Texts } from './alignment-texts'

export type CrossoverTransport = Pick<
  RealTransportAdapter,
  'readCrossover' | 'readDelay' | 'writeCrossover' | 'writeDelay'
>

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

async function readCrossover(transport: CrossoverTransport, output: number): Promise<WireCrossover> {
  const crossover = await valueRead(transport.readCrossover(output))
  lastKnown.set(output, crossover.crossoverLow)
  return crossover
}

/** Undefined where nothing is known of the output. */
const heldHighPass = (transport: CrossoverTransport, output: number): Promise<number | undefined> =>
  readCrossover(transport, output).then(
    ({ crossoverLow }) => crossoverLow,
    () => lastKnown.get(output),
  )

async function writeCrossover(transport: CrossoverTransport, output: number, crossover: WireCrossover) {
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

function heldBackText(heldHz: number | undefined, nextHz: number): string {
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

/** Like `Promise.all`, but a failure doesn't leave the other request on its way. */
async function bothAnswered<One, Other>(requests: [Promise<One>, Promise<Other>]): Promise<[One, Other]> {
  await Promise.allSettled(requests)
  return Promise.all(requests)
}

/** Crossover and delay of an output. */
export async function readPair(transport: CrossoverTransport, output: number): Promise<Alignment> {
  const [crossover, delay] = await bothAnswered([
    readCrossover(transport, output),
    valueRead(transport.readDelay(output)),
  ])
  return { ...crossover, ...delay }
}

export interface Write {
  index: number
  texts: Texts
  /** The high-pass that someone sends on purpose, whatever it replaces. */
  meant?: string
  /** The reading takes its time, and may be outlived by what it was for. */
  isDue(): boolean
}

export interface Outcome {
  status: Status
  isHeldBack?: boolean
  /** The output had a high-pass, and has none any more. */
  takesHighPass?: boolean
  /** For the design; nothing of a write that has failed in part. */
  applied?: Partial<Alignment>
  /** What the controller holds of values beyond its limits. */
  limited?: Partial<Alignment>
}

/**
 * Every crossover for the controller passes here. One that would take the output's high-pass away is held back: the
 * output keeps its whole crossover, and the delay alone is sent. Undefined when the write was no longer due.
 */
export async function writePair(transport: CrossoverTransport, write: Write): Promise<Outcome | undefined> {
  const { index, texts, meant } = write
  const { delayMs, ...crossover } = alignmentOf(texts)
  try {
    const held = meant === texts.crossoverLow ? 0 : await heldHighPass(transport, index)
    if (!write.isDue()) return undefined
    const isHeldBack = losesHighPass(held, crossover.crossoverLow)
    const replies = await bothAnswered([
      isHeldBack ? Promise.resolve(undefined) : writeCrossover(transport, index, crossover),
      transport.writeDelay(index, { delayMs }),
    ])
    const [xo, delay] = replies.map(reply => reply?.dispatch_result)
    const limited = {
      ...(xo === 'CLAMPED' && (await readCrossover(transport, index))),
      ...(delay === 'CLAMPED' && (await valueRead(transport.readDelay(index)))),
    }
    if (isHeldBack) {
      const text = heldBackText(held, crossover.crossoverLow)
      if (delay !== 'OK') return { status: failed(`${text} (delay=${delay})`), isHeldBack, limited }
      return { status: { text, tone: 'warn' }, isHeldBack, applied: { delayMs } }
    }
    const takesHighPass = xo !== 'DENIED' && Boolean(held) && !crossover.crossoverLow
    if (xo === 'OK' && delay === 'OK') {
      return { status: succeeded('APPLIED'), takesHighPass, applied: { delayMs, ...crossover } }
    }
    return { status: failed(`FAILED (xo=${xo}, delay=${delay})`), takesHighPass, limited }
  } catch (error) {
    return { status: writeFailed(error) }
  }
}

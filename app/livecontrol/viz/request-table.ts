import { encodeFrame, type WireFrame } from './frame'

export const ACK_TIMEOUT_MS = 1000
/** Sends of one request in all. */
export const ACK_MAX_RETRY = 3
/** The device tracks no more transactions than this. */
const MOST_OUT = 16

export interface Request {
  msgType: number
  transactionId: number
  payload?: Uint8Array
  /** The parameter that it writes, if any. */
  writes?: number
}

interface Entry extends Request {
  bytes: Uint8Array<ArrayBuffer>
  sends: number
  timer?: ReturnType<typeof setTimeout>
  resolve(reply: WireFrame): void
  reject(error: unknown): void
}

/** The requests of one socket: those that are out and wait for their reply, and those that wait for their turn. */
export class RequestTable {
  readonly #send: (bytes: Uint8Array<ArrayBuffer>) => void
  readonly #out = new Map<number, Entry>()
  readonly #waiting: Entry[] = []

  /** @param send throws when the socket doesn't take the bytes */
  constructor(send: (bytes: Uint8Array<ArrayBuffer>) => void) {
    this.#send = send
  }

  add(request: Request): Promise<WireFrame> {
    return new Promise((resolve, reject) => {
      const bytes = encodeFrame(request.msgType, request.transactionId, request.payload)
      this.#waiting.push({ ...request, bytes, sends: 0, resolve, reject })
      this.#sendWhatMayGo()
    })
  }

  /** False when no request waits for this frame. */
  answer(reply: WireFrame): boolean {
    const entry = this.#out.get(reply.transactionId)
    if (!entry) return false
    entry.resolve(reply)
    this.#end(entry)
    return true
  }

  failAll(error: Error): void {
    for (const entry of [...this.#out.values(), ...this.#waiting.splice(0)]) {
      clearTimeout(entry.timer)
      entry.reject(error)
    }
    this.#out.clear()
  }

  #sendWhatMayGo(): void {
    while (this.#out.size < MOST_OUT) {
      const next = this.#waiting.findIndex(entry => !this.#isHeldBack(entry))
      if (next < 0) return
      const [entry] = this.#waiting.splice(next, 1)
      this.#out.set(entry.transactionId, entry)
      this.#transmit(entry)
    }
  }

  /** Two writes of one parameter are never out together: the older one's re-send could land after the newer one. */
  #isHeldBack({ writes }: Entry): boolean {
    return writes !== undefined && [...this.#out.values()].some(other => other.writes === writes)
  }

  #transmit(entry: Entry): void {
    try {
      if (entry.sends === ACK_MAX_RETRY) {
        throw new Error(`ACK timeout after ${ACK_MAX_RETRY} attempts (msgType=${entry.msgType})`)
      }
      entry.sends += 1
      entry.timer = setTimeout(() => this.#transmit(entry), ACK_TIMEOUT_MS)
      this.#send(entry.bytes)
    } catch (error) {
      entry.reject(error)
      this.#end(entry)
    }
  }

  #end(entry: Entry): void {
    clearTimeout(entry.timer)
    this.#out.delete(entry.transactionId)
    this.#sendWhatMayGo()
  }
}

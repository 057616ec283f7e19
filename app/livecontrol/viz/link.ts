import type { Emit } from './client-events'
import { MSG_TYPE } from './codes'
import type { WireFrame } from './frame'
import { FrameReader } from './frame-reader'
import { type Request, RequestTable } from './request-table'

export const connectionClosed = () => new Error('connection closed')

/** WebSocket's `readyState` */
const OPEN = 1

/**
 * One socket with all that must end with it: its requests and the half frame that it may leave behind. Once it is
 * closed, its late events touch nothing.
 */
export class Link {
  readonly opened: Promise<void>
  authenticated = false
  readonly #socket: WebSocket
  readonly #emit: Emit
  readonly #onClose: () => void
  readonly #reader = new FrameReader()
  readonly #requests = new RequestTable(bytes => {
    // A browser's closed socket would swallow the bytes without a word.
    if (!this.isOpen) throw connectionClosed()
    this.#socket.send(bytes)
  })
  #failOpening: (error: Error) => void = () => {}
  #isClosed = false

  constructor(url: string, emit: Emit, onClose: () => void) {
    this.#emit = emit
    this.#onClose = onClose
    this.#socket = new WebSocket(url)
    this.#socket.binaryType = 'arraybuffer'
    this.opened = new Promise((resolve, reject) => {
      this.#failOpening = reject
      this.#socket.onopen = () => resolve()
    })
    this.#socket.onerror = error => {
      if (this.#isClosed) return
      this.#failOpening(new Error('websocket connect failed'))
      emit('socket-error', error)
    }
    this.#socket.onmessage = ({ data }) => {
      if (!this.#isClosed && typeof data !== 'string') this.#receive(new Uint8Array(data))
    }
    this.#socket.onclose = () => this.close()
  }

  get isOpen(): boolean {
    return !this.#isClosed && this.#socket.readyState === OPEN
  }

  request(request: Request): Promise<WireFrame> {
    return this.isOpen ? this.#requests.add(request) : Promise.reject(connectionClosed())
  }

  /** At once: the socket's own close event may take long when the other side is gone. */
  close(): void {
    if (this.#isClosed) return
    this.#isClosed = true
    this.#socket.close()
    this.#failOpening(connectionClosed())
    this.#requests.failAll(connectionClosed())
    this.#onClose()
  }

  #receive(chunk: Uint8Array): void {
    const { frames, errors } = this.#reader.push(chunk)
    for (const error of errors) this.#emit('frame-error', error)
    for (const frame of frames) {
      if (frame.msgType === MSG_TYPE.METER_DATA) this.#emit('meter', frame.payload)
      else if (!this.#requests.answer(frame)) this.#emit('unsolicited', frame)
    }
  }
}

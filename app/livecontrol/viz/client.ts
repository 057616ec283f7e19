import { joined } from './bytes'
import { ClientEvents } from './client-events'
import { COMMAND_STATUS, MSG_TYPE } from './codes'
import { decodeDeviceInfo, type WireDeviceInfo } from './device-reports'
import type { WireFrame } from './frame'
import { connectionClosed, Link } from './link'
import { proveRole } from './session'
import {
  decodeEqBand,
  encodeDescriptor,
  encodeEqBand,
  type Given,
  type ParamDescriptor,
  type WireEqBand,
} from './value-layouts'

export const HEARTBEAT_INTERVAL_MS = 5000
/** The wait before each further attempt; the last one repeats. */
export const RECONNECT_BACKOFF_MS = [500, 1000, 2000, 4000, 8000, 10_000] as const

interface ClientSettings {
  wsUrl: string
  role: number
  secret: string
}

/** The three bytes of a write's reply; a short reply leaves some out. */
export interface WriteAck {
  status?: number
  dispatchResult?: number
  denialReason?: number
}

/** The connection to one controller. From `connect` until `disconnect` it opens a lost link again by itself. */
export class VizClient extends ClientEvents {
  /** Runs on across reconnects, and is never 0. */
  nextTransactionId = 1
  readonly #settings: ClientSettings
  #link: Link | undefined
  #isWanted = false
  #isReconnecting = false
  #attempts = 0
  #backOff: ReturnType<typeof setTimeout> | undefined
  #heartbeat: ReturnType<typeof setInterval> | undefined

  constructor(settings: ClientSettings) {
    super()
    this.#settings = settings
  }

  /** After a failure the link is still wanted: who gives up calls `disconnect`. */
  async connect(): Promise<void> {
    this.disconnect()
    this.#isWanted = true
    await this.#authenticate(this.#openLink())
    this.#heartbeat = setInterval(() => {
      this.#command(MSG_TYPE.HEARTBEAT).catch(error => this.emit('heartbeat-error', error))
    }, HEARTBEAT_INTERVAL_MS)
  }

  disconnect(): void {
    this.#isWanted = false
    this.#isReconnecting = false
    clearInterval(this.#heartbeat)
    clearTimeout(this.#backOff)
    this.#link?.close()
  }

  get authenticated(): boolean {
    return this.#link?.authenticated ?? false
  }

  isConnected(): boolean {
    return this.authenticated && this.#link?.isOpen === true
  }

  async identify(): Promise<WireDeviceInfo> {
    return decodeDeviceInfo(await this.#command(MSG_TYPE.IDENTIFY))
  }

  async readParam(descriptor: ParamDescriptor): Promise<WireEqBand> {
    return decodeEqBand(await this.readParamRaw(descriptor))
  }

  writeParam(descriptor: ParamDescriptor, band: Given<WireEqBand>): Promise<WriteAck> {
    return this.writeParamRaw(descriptor, encodeEqBand(band))
  }

  async readParamRaw(descriptor: ParamDescriptor): Promise<Uint8Array> {
    const { msgType, payload } = await this.#request(MSG_TYPE.PARAM_READ, encodeDescriptor(descriptor))
    if (msgType === MSG_TYPE.ERROR || payload[0] !== COMMAND_STATUS.APPLIED) {
      throw new Error(`PARAM_READ failed, status=${payload[0] ?? 'none'}`)
    }
    return payload.slice(3)
  }

  /** The status of an ERROR frame is REJECTED or FAILED, whatever its first byte claims. */
  async writeParamRaw(descriptor: ParamDescriptor, valueBytes: Uint8Array): Promise<WriteAck> {
    const payload = joined(encodeDescriptor(descriptor), valueBytes)
    const reply = await this.#request(MSG_TYPE.PARAM_WRITE, payload, descriptor.paramId)
    const [status, dispatchResult, denialReason] = reply.payload
    const hasFailed = reply.msgType === MSG_TYPE.ERROR && status !== COMMAND_STATUS.REJECTED
    return { status: hasFailed ? COMMAND_STATUS.FAILED : status, dispatchResult, denialReason }
  }

  async subscribe(intervalMs: number): Promise<void> {
    await this.#command(MSG_TYPE.SUBSCRIBE, Uint8Array.of(intervalMs, intervalMs >> 8))
  }

  async unsubscribe(): Promise<void> {
    await this.#command(MSG_TYPE.UNSUBSCRIBE)
  }

  /** A request whose reply has no status of its own. */
  async #command(msgType: number, payload?: Uint8Array): Promise<Uint8Array> {
    const reply = await this.#request(msgType, payload)
    if (reply.msgType === MSG_TYPE.ERROR) throw new Error(`request refused (msgType=${msgType})`)
    return reply.payload
  }

  async #request(msgType: number, payload?: Uint8Array, writes?: number): Promise<WireFrame> {
    // An outage lasts until the handshake is through: a re-send would carry the request past its end.
    if (!this.#link || this.#isReconnecting) throw connectionClosed()
    return this.#link.request({ msgType, payload, writes, transactionId: this.#takeTransactionId() })
  }

  #takeTransactionId(): number {
    const id = this.nextTransactionId
    this.nextTransactionId = id === 0xffffffff ? 1 : id + 1
    return id
  }

  #openLink(): Link {
    this.#link = new Link(this.#settings.wsUrl, this.emit, () => this.#linkClosed())
    return this.#link
  }

  async #authenticate(link: Link): Promise<void> {
    await link.opened
    this.#attempts = 0
    const request = (msgType: number, payload: Uint8Array) =>
      link.request({ msgType, payload, transactionId: this.#takeTransactionId() })
    await proveRole(request, this.#settings.role, this.#settings.secret)
    if (!link.isOpen) throw connectionClosed()
    link.authenticated = true
    this.#isReconnecting = false
  }

  /** The only place that plans an attempt, and every link closes once: so there is one sequence at a time. */
  #linkClosed(): void {
    this.#link = undefined
    if (this.#isWanted) {
      this.#isReconnecting = true
      const wait = RECONNECT_BACKOFF_MS[Math.min(this.#attempts++, RECONNECT_BACKOFF_MS.length - 1)]
      this.#backOff = setTimeout(() => this.#reconnect(), wait)
    }
    this.emit('disconnected', null)
  }

  async #reconnect(): Promise<void> {
    const link = this.#openLink()
    try {
      await this.#authenticate(link)
      this.emit('reconnected', null)
    } catch (error) {
      if (this.#isWanted) this.emit('socket-error', error)
      link.close()
    }
  }
}

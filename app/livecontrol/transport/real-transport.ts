/*
 * Turns the operations of Live Control into parameter reads and writes on a `VizClient`, and the
 * client's answers into dispatch results. A write first passes `sendable`, gets its address from
 * the parameter's family and index, and is encoded; a value that can't be sent ends there with
 * "UNKNOWN_MESSAGE". The EQ band operations of the common interface catch failures of the link and
 * log them, while the cabinet's other parameters let them through. Meter data take a separate
 * path: the client pushes them, the newest is kept, and snapshots are served from it. `connect`
 * has to succeed before anything is sent through the common interface.
 */
import { VizClient, type WriteAck } from '../viz/client'
import { COMMAND_STATUS, DISPATCH_RESULT } from '../viz/codes'
import { decodeMeterPayload, METER_DATA_SIZE, type TelemetrySnapshot } from '../viz/device-reports'
import { ROLE } from '../viz/session'
import * as wire from '../viz/value-layouts'
import { cabinetParameter, eqBandParameter, PARAM_RANGE } from './addresses'
import { sendable } from './sendable'
import {
  type Dispatched,
  type DispatchResult,
  type EqBandValue,
  type IdentifyReply,
  type IdentifyRequest,
  identified,
  isPassFilter,
  type OwnerDomain,
  type ParamRead,
  type ParamValue,
  type ParamWrite,
  type Role,
  type Transport,
  type TransportAck,
  unanswered,
} from './transport'

const METER_INTERVAL_MS = 50
/**
 * `bypassed` is missing on purpose: `sendable` takes a boolean for a field without a number and
 * would reject the whole band.
 */
const DYNAMICS_NUMBERS = ['freqHz', 'q', 'gainDb', 'rangeDb', 'thresholdDb', 'attackMs', 'releaseMs'] as const

/** A write that the device rejected or failed at is no success, whatever its dispatch result says. */
function resultOf({ status, dispatchResult }: WriteAck): DispatchResult {
  // A refusal is tested before the status, so it is reported as "DENIED" even when the status says
  // rejected. Codes that match nothing end as "UNKNOWN_MESSAGE".
  if (dispatchResult === DISPATCH_RESULT.DENIED) return 'DENIED'
  if (status === COMMAND_STATUS.REJECTED || status === COMMAND_STATUS.FAILED) return 'UNKNOWN_MESSAGE'
  if (dispatchResult === DISPATCH_RESULT.OK) return 'OK'
  return dispatchResult === DISPATCH_RESULT.CLAMPED ? 'CLAMPED' : 'UNKNOWN_MESSAGE'
}

/**
 * Makes a `catch` handler that logs the error and resolves to `reply`, which keeps the promise
 * that only `connect` can fail.
 */
function logged<Reply>(operation: string, reply: Reply) {
  return (error: unknown): Reply => {
    console.error(`[RealTransportAdapter] ${operation} failed:`, error)
    return reply
  }
}

/**
 * Drives a real controller. Beyond the common interface it reads and writes the cabinet's crossovers, delays,
 * dynamics and limiter; those operations pass the link's failures on, and read null while not connected.
 */
export class RealTransportAdapter implements Transport {
  /** From `connect` until `disconnect`, also while the client reconnects underneath. */
  connected = false
  readonly #client: VizClient
  #meterCount = 0
  #latestMeter: TelemetrySnapshot | undefined

  constructor({ wsUrl, role, secret }: { wsUrl: string; role?: Role; secret: string }) {
    // Any role but "FACTORY", a missing one included, connects as a field user.
    this.#client = new VizClient({ wsUrl, secret, role: role === 'FACTORY' ? ROLE.FACTORY : ROLE.FIELD_USER })
    this.#client.on('meter', payload => {
      // The count rises for a payload that is too short as well, so a dropped one leaves a gap in
      // the sequence numbers while the previous reading stays.
      this.#meterCount += 1
      if (payload.length >= METER_DATA_SIZE) this.#latestMeter = decodeMeterPayload(payload, this.#meterCount)
    })
  }

  async connect(): Promise<boolean> {
    await this.#client.connect()
    await this.#client.subscribe(METER_INTERVAL_MS)
    // Set only after the subscription too has succeeded. If either step fails, the error reaches
    // the caller and the adapter still counts as not connected.
    this.connected = true
    return true
  }

  disconnect(): void {
    // Cleared before the client closes, so a listener that runs during the close already finds
    // `isConnected` false.
    this.connected = false
    this.#client.disconnect()
  }

  isConnected(): boolean {
    // `connected` alone stays true through a reconnect; the client knows whether the link is up at
    // this moment.
    return this.connected && this.#client.isConnected()
  }

  /** Calls `listener` when the link is lost and when it is back. */
  onLinkChange(listener: () => void): void {
    this.#client.on('disconnected', listener)
    this.#client.on('reconnected', listener)
  }

  async sendParamWrite({ paramId, ownerDomain, value }: ParamWrite): Promise<TransportAck> {
    const dispatch_result = await this.#writeEqBand(paramId, ownerDomain, value)
    if (!dispatch_result) return unanswered()
    // An accepted value is returned as it was given, without a second request.
    if (dispatch_result === 'OK') return { dispatch_result, applied_value: value }
    // A refusal changes nothing. After any other answer, or none, only the device knows what it holds.
    const isOpen = dispatch_result !== 'DENIED' && this.isConnected()
    // For a gain of 24 dB that the device limits to 18, this read yields the 18. The read's own
    // result is dropped, so if it fails the write's result stands with a null value.
    const { applied_value } = isOpen ? await this.sendParamRead({ paramId, ownerDomain }) : unanswered()
    return { dispatch_result, applied_value }
  }

  async sendParamRead({ paramId, ownerDomain }: ParamRead): Promise<TransportAck> {
    if (!this.connected) return unanswered()
    // An id that names no band and a failed read both end as unanswered; only the failure is
    // logged.
    const band = await this.readEqBand(paramId, ownerDomain).catch(logged('sendParamRead', null))
    return band ? { dispatch_result: 'OK', applied_value: band } : unanswered()
  }

  /** Pattern and duration stay here: the protocol's IDENTIFY has no payload. */
  async sendIdentify(request: IdentifyRequest): Promise<IdentifyReply> {
    const answer = this.connected && (await this.#client.identify().catch(logged('sendIdentify', null)))
    return answer ? identified(request) : { dispatch_result: 'UNKNOWN_MESSAGE' }
  }

  nextTelemetrySnapshot(seq: number): TelemetrySnapshot {
    // `seq` matters only until the first meter data arrive; from then on the snapshot carries the
    // adapter's own count.
    if (this.#latestMeter) return this.#latestMeter
    // Decoding an all-zero payload gives a snapshot with every field in place. The time and the
    // link state are then filled in, since those are known without the device.
    const zeros = decodeMeterPayload(new Uint8Array(METER_DATA_SIZE), seq)
    const hardware = { ...zeros.hardware, ethernet_link_up: this.connected }
    return { ...zeros, timestamp_ms: Date.now(), hardware }
  }

  /**
   * Null means that the id names no band. A failure of the link rejects, which `sendParamRead`
   * catches for the common interface.
   */
  async readEqBand(paramId: string, ownerDomain: OwnerDomain): Promise<EqBandValue | null> {
    const parameter = eqBandParameter(paramId, ownerDomain)
    if (!parameter) return null
    const { filterType, frequencyHz, gainDb, q, enabled } = await this.#client.readParam(parameter)
    // A filter number without a name here is shown as "Peak".
    const type = wire.FILTER_TYPE_FROM_NUM[filterType] ?? 'Peak'
    return { type, freq_hz: frequencyHz, gain_db: gainDb, q, enabled }
  }

  readCrossover(groupIndex: number) {
    return this.#read(PARAM_RANGE.CROSSOVER + groupIndex, wire.decodeCrossover)
  }

  /**
   * Fields left out stay out, and the encoder puts its defaults there; the old values on the
   * device are not merged in. A field given without a usable number makes `crossover` null, and
   * `#write` then sends nothing.
   */
  writeCrossover(groupIndex: number, value: wire.Given<wire.WireCrossover>) {
    const crossover = sendable(value, ['crossoverLow', 'crossoverHigh', 'crossoverOrder'])
    return this.#write(PARAM_RANGE.CROSSOVER + groupIndex, crossover && wire.encodeCrossover(crossover))
  }

  readDelay(groupIndex: number) {
    return this.#read(PARAM_RANGE.DELAY + groupIndex, wire.decodeDelay)
  }

  writeDelay(groupIndex: number, value: wire.Given<wire.WireDelay>) {
    const delay = sendable(value, ['delayMs'])
    return this.#write(PARAM_RANGE.DELAY + groupIndex, delay && wire.encodeDelay(delay))
  }

  readDynamics(bandIndex: number) {
    return this.#read(PARAM_RANGE.DYNAMICS + bandIndex, wire.decodeDynamicsBand)
  }

  writeDynamics(bandIndex: number, value: wire.Given<wire.WireDynamicsBand>) {
    const band = sendable(value, DYNAMICS_NUMBERS)
    return this.#write(PARAM_RANGE.DYNAMICS + bandIndex, band && wire.encodeDynamicsBand(band))
  }

  readLimiter() {
    return this.#read(PARAM_RANGE.LIMITER, wire.decodeLimiter)
  }

  writeLimiter(value: wire.Given<wire.WireLimiter>) {
    // `bypassed` is passed on unchecked because it is a flag and not a number.
    const limiter = sendable(value, ['thresholdDb', 'releaseMs'])
    return this.#write(PARAM_RANGE.LIMITER, limiter && wire.encodeLimiter(limiter))
  }

  async #read<Value>(paramId: number, decode: (bytes: Uint8Array) => Value): Promise<Value | null> {
    // Null stands for "not connected" only; a read that fails rejects.
    return this.connected ? decode(await this.#client.readParamRaw(cabinetParameter(paramId))) : null
  }

  async #write(paramId: number, bytes: Uint8Array | null): Promise<Dispatched> {
    // Not connected and not encodable give the same reply, and in neither case does a request go
    // out.
    if (!this.connected || !bytes) return { dispatch_result: 'UNKNOWN_MESSAGE' }
    return { dispatch_result: resultOf(await this.#client.writeParamRaw(cabinetParameter(paramId), bytes)) }
  }

  /** Null when nothing was sent. */
  async #writeEqBand(
    paramId: string,
    ownerDomain: OwnerDomain,
    value: ParamValue,
  ): Promise<DispatchResult | null> {
    // Null for an id outside the 256 bands of a domain, which would otherwise address another
    // family.
    const parameter = eqBandParameter(paramId, ownerDomain)
    // False for a plain number or boolean: only the simulated device takes those.
    const band = typeof value === 'object' && sendable(value, ['freq_hz', 'gain_db', 'q'])
    // A high-pass would arrive as a bell, perhaps as a boost.
    if (!this.connected || !parameter || !band || isPassFilter(band.type)) return null
    const ack = this.#client.writeParam(parameter, {
      filterType: wire.FILTER_TYPE_TO_NUM[band.type] ?? wire.FILTER_TYPE_TO_NUM.Peak,
      frequencyHz: band.freq_hz,
      gainDb: band.gain_db,
      q: band.q,
      enabled: band.enabled !== false,
    })
    // A failure after sending becomes "UNKNOWN_MESSAGE" and not null, because the device may have
    // stored the value. The caller then reads it back.
    return ack.then(resultOf).catch(logged<DispatchResult>('sendParamWrite', 'UNKNOWN_MESSAGE'))
  }
}

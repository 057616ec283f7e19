/*
 * Sends commands through the command layer and writes their outcome to the store, where editors
 * and providers read it. A write or an identify is recorded as sending before the request leaves,
 * then replaced by the state its acknowledgement maps to. While connected, an interval also feeds
 * telemetry snapshots into the same store.
 */
import { SimulatedTransportAdapter } from '../transport/simulated-transport'
import type { Dispatched, OwnerDomain, ParamValue, Transport } from '../transport/transport'
import { createCommandApi } from './command-api'
import type { CommandState, DeviceStore } from './device-store'

const TELEMETRY_POLL_MS = 1000
/**
 * Any result not listed becomes "FAILED" through the fallback below. "CLAMPED" is kept apart here,
 * while the command layer's own status counts it as applied.
 */
const STATE_OF_RESULT: Record<string, CommandState> = {
  OK: 'APPLIED',
  CLAMPED: 'OUT_OF_RANGE',
  DENIED: 'PROTECTED',
}

export const mapAckToUiCommandState = (ack: Dispatched): CommandState =>
  STATE_OF_RESULT[ack.dispatch_result] ?? 'FAILED'

/** Leads the store through one connection, and records there what became of every command. */
export function createControlService(store: DeviceStore, transport?: Transport | null) {
  const api = createCommandApi(transport ?? new SimulatedTransportAdapter())
  // Not reset on reconnecting, so the numbers keep rising for as long as the service exists.
  let telemetrySequence = 0
  let poll: ReturnType<typeof setInterval> | undefined

  const _stopTelemetry = () => clearInterval(poll)

  function _startTelemetry(): void {
    // Without this a second connect would overwrite the handle and leave the first interval
    // running for good. Clearing an undefined handle does nothing.
    _stopTelemetry()
    poll = setInterval(
      () => store.setTelemetry(api.nextTelemetrySnapshot(++telemetrySequence)),
      TELEMETRY_POLL_MS,
    )
  }

  return {
    _startTelemetry,
    _stopTelemetry,

    async connectDevice(): Promise<void> {
      store.setConnectionState('CONNECTING')
      await api.connect()
      store.setConnectionState('ONLINE')
      _startTelemetry()
    },

    disconnectDevice(): void {
      api.disconnect()
      store.setConnectionState('OFFLINE')
      _stopTelemetry()
    },

    async sendParamWrite(
      paramId: string,
      ownerDomain: OwnerDomain,
      value: ParamValue,
      envelope?: number | null,
    ) {
      store.setCommandState(paramId, 'SENDING')
      // Only the simulated device reads this role. The real one goes by what the handshake has proven.
      const ack = await api.sendParamWrite({
        paramId,
        ownerDomain,
        requesterRole: 'FIELD_USER',
        value,
        envelope,
      })
      const state = mapAckToUiCommandState(ack)
      // For 9 asked and 0 applied this records "OUT_OF_RANGE" with requested 9 and allowed 0.
      store.setCommandState(paramId, state, { requested: value, allowed: ack.applied_value })
      return state
    },

    /** A read that yields nothing leaves the store as it is. */
    async refreshParameter(paramId: string, ownerDomain: OwnerDomain): Promise<ParamValue | null> {
      const ack = await api.sendParamRead({ paramId, ownerDomain })
      const value = ack.applied_value ?? null
      // Compared with null, because 0 is a valid value.
      if (ack.dispatch_result === 'OK' && value !== null) {
        store.setCommandState(paramId, 'APPLIED', { requested: value, allowed: value })
      }
      return value
    },

    async sendIdentify(pattern: string, durationMs: number): Promise<CommandState> {
      // Shares the map with the parameters, under a key of its own and without values.
      store.setCommandState('identify', 'SENDING')
      const state = mapAckToUiCommandState(await api.sendIdentify({ pattern, durationMs }))
      store.setCommandState('identify', state)
      return state
    },
  }
}

export type ControlService = ReturnType<typeof createControlService>

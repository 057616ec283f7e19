/*
 * Answers the common transport interface without a device, after fixed delays. Writes go through
 * the checks for mute, role and ceiling in that order, and are then reported as applied although
 * only the mute state is kept. That state shows up again in the telemetry, whose other readings
 * are computed or random. Until `connect` has finished, writes and identify requests come back as
 * "UNKNOWN_MESSAGE".
 */
import { wait } from '../../shell/timing/wait'
import type { TelemetrySnapshot } from '../viz/device-reports'
import {
  type IdentifyReply,
  type IdentifyRequest,
  identified,
  type ParamWrite,
  type Transport,
  type TransportAck,
  unanswered,
} from './transport'

const CONNECT_MS = 300
const LATENCY_MS = 180
const PATTERNS = ['OFF', 'SOLID', 'BLINK_SLOW', 'BLINK_FAST']

/** A device inside the page, for demonstration: it has a latency, roles and a ceiling, but stores no parameter. */
export class SimulatedTransportAdapter implements Transport {
  connected = false
  #muted = false

  async connect(): Promise<boolean> {
    await wait(CONNECT_MS)
    this.connected = true
    return true
  }

  disconnect(): void {
    this.connected = false
  }

  isConnected(): boolean {
    return this.connected
  }

  async sendParamWrite(request: ParamWrite): Promise<TransportAck> {
    const { paramId, ownerDomain, requesterRole, value, envelope } = request
    await wait(LATENCY_MS)
    // Checked after the delay, so a disconnect in the meantime leaves the write unanswered.
    if (!this.connected) return unanswered()
    // Mute comes first and so is open to every role. Only 1 and true mute; any other value
    // unmutes.
    if (paramId === 'mute') this.#muted = value === 1 || value === true
    else if (ownerDomain === 'CABINET' && requesterRole !== 'FACTORY') {
      return { dispatch_result: 'DENIED', applied_value: null }
    } else if (typeof envelope === 'number' && Number(value) > envelope) {
      // With an envelope of 6, a value of 12 is reported as 6. An EQ band converts to NaN, which
      // is never greater, so it passes unclamped.
      return { dispatch_result: 'CLAMPED', applied_value: envelope }
    }
    return { dispatch_result: 'OK', applied_value: value }
  }

  async sendParamRead(): Promise<TransportAck> {
    await wait(LATENCY_MS)
    // Nothing is stored, so there is no value to report, connected or not.
    return unanswered()
  }

  async sendIdentify(request: IdentifyRequest): Promise<IdentifyReply> {
    await wait(LATENCY_MS)
    if (!this.connected) return { dispatch_result: 'UNKNOWN_MESSAGE' }
    // A request without a pattern is looked up as an empty text, which is not in the list, and is
    // denied.
    return PATTERNS.includes(request.pattern ?? '') ? identified(request) : { dispatch_result: 'DENIED' }
  }

  /**
   * The temperature swings between 39 and 45 °C, once in about 44 snapshots. The uptime assumes
   * two seconds for each step of `seq`, so 30 gives 60 s.
   */
  nextTelemetrySnapshot(seq: number): TelemetrySnapshot {
    return {
      sequence_number: seq,
      timestamp_ms: Date.now(),
      hardware: {
        mcu_temperature_c: 42 + 3 * Math.sin(seq / 7),
        rail_3v3_v: 3.31 + (Math.random() - 0.5) * 0.02,
        rail_5v0_v: 5.02 + (Math.random() - 0.5) * 0.03,
        uptime_s: 2 * seq,
        cpu_load_pct: Math.round(20 + 15 * Math.random()),
        dsp_load_pct: Math.round(35 + 10 * Math.random()),
        ethernet_link_up: this.connected,
        fault_active: false,
      },
      dsp_state: { active_config_version: 1, muted: this.#muted, bypass_all: false },
      cached_context: { has_context: false },
    }
  }
}

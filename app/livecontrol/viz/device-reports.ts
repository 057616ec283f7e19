// What the device says about itself: who it is, and how it is doing.
import { fieldsOf } from './bytes'

export interface WireDeviceInfo {
  deviceId: string
  model: string
  firmwareVersion: string
  cabinetSignatureState: number
  cabinetSignatureVersion: number
}

/**
 * Throws if the payload is shorter than 69 bytes; bytes beyond that are ignored.
 */
export function decodeDeviceInfo(payload: Uint8Array): WireDeviceInfo {
  // 16 + 32 + 16 bytes of text, one byte and a four-byte number make 69.
  const next = fieldsOf(payload, 69)
  return {
    deviceId: next.text(16),
    model: next.text(32),
    firmwareVersion: next.text(16),
    cabinetSignatureState: next.u8(),
    cabinetSignatureVersion: next.u32(),
  }
}

export interface TelemetrySnapshot {
  sequence_number: number
  timestamp_ms: number
  hardware: {
    mcu_temperature_c: number
    rail_3v3_v: number
    rail_5v0_v: number
    uptime_s: number
    cpu_load_pct: number
    dsp_load_pct: number
    ethernet_link_up: boolean
    fault_active: boolean
  }
  dsp_state: { active_config_version: number; muted: boolean; bypass_all: boolean }
  /**
   * Not read from the payload: the decoder fills in this constant.
   */
  cached_context: { has_context: false }
}

/**
 * Six four-byte fields before the loads make 24, the two loads and two flags 28, the configuration
 * version 32, and the last two flags 34.
 */
export const METER_DATA_SIZE = 34

/** @param count stands in for a sequence number of 0 */
export function decodeMeterPayload(payload: Uint8Array, count: number): TelemetrySnapshot {
  const next = fieldsOf(payload, METER_DATA_SIZE)
  // Properties are evaluated in the order written, and each call moves on to the next field. So
  // their order is the wire layout, and moving a line would misread what follows.
  return {
    sequence_number: next.u32() || count,
    timestamp_ms: next.u32(),
    hardware: {
      mcu_temperature_c: next.f32(),
      rail_3v3_v: next.f32(),
      rail_5v0_v: next.f32(),
      uptime_s: next.u32(),
      cpu_load_pct: next.u8(),
      dsp_load_pct: next.u8(),
      ethernet_link_up: next.flag(),
      fault_active: next.flag(),
    },
    dsp_state: { active_config_version: next.u32(), muted: next.flag(), bypass_all: next.flag() },
    cached_context: { has_context: false },
  }
}

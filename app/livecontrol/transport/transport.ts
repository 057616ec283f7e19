// The lowest layer that the rest of Live Control sees: no sockets, frames or byte layouts above it.
import type { DISPATCH_RESULT } from '../viz/codes'
import type { TelemetrySnapshot } from '../viz/device-reports'
import type { ROLE } from '../viz/session'

export type DispatchResult = keyof typeof DISPATCH_RESULT
export type Role = keyof typeof ROLE
export type OwnerDomain = 'CABINET' | 'SYSTEM'

export type FilterType = 'Low Shelf' | 'Peak' | 'High Shelf' | 'HPF' | 'LPF'

export interface EqBandValue {
  type: FilterType
  freq_hz: number
  /** Without effect on "HPF" and "LPF". */
  gain_db: number
  q: number
  enabled: boolean
}

/** Filters without a gain. The device's EQ has none of them: its crossover does that work. */
export const isPassFilter = (type: unknown) => type === 'HPF' || type === 'LPF'

/** The real device knows EQ bands alone; the simulated one takes plain values too. */
export type ParamValue = EqBandValue | number | boolean

export interface ParamRead {
  paramId: string
  ownerDomain: OwnerDomain
}

export interface ParamWrite extends ParamRead {
  value: ParamValue
  requesterRole?: Role
  /** The highest value allowed. */
  envelope?: number | null
}

export interface IdentifyRequest {
  pattern?: string
  durationMs?: number
}

export interface Dispatched {
  dispatch_result: DispatchResult
}

export interface TransportAck extends Dispatched {
  /** What the parameter holds now, as far as the transport knows. */
  applied_value: ParamValue | null
}

export interface IdentifyReply extends Dispatched {
  pattern?: string
  duration_ms?: number
}

/** Only `connect` can fail. Every other failure comes back as "UNKNOWN_MESSAGE". */
export interface Transport {
  connect(): Promise<boolean>
  disconnect(): void
  isConnected(): boolean
  sendParamWrite(request: ParamWrite): Promise<TransportAck>
  sendParamRead(request: ParamRead): Promise<TransportAck>
  sendIdentify(request: IdentifyRequest): Promise<IdentifyReply>
  nextTelemetrySnapshot(seq: number): TelemetrySnapshot
}

export const unanswered = (): TransportAck => ({ dispatch_result: 'UNKNOWN_MESSAGE', applied_value: null })

export const identified = ({ pattern, durationMs }: IdentifyRequest): IdentifyReply => ({
  dispatch_result: 'OK',
  pattern,
  duration_ms: Math.min(durationMs ?? 0, 60_000),
})

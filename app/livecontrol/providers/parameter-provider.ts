import type { CommandState } from '../control/device-store'
import type { OwnerDomain, ParamValue } from '../transport/transport'

export interface WriteOptions {
  /** "SYSTEM" when not given. */
  ownerDomain?: OwnerDomain
  envelope?: number | null
}

export interface WriteResult {
  /** A preview never says "APPLIED". */
  status: CommandState | 'PREVIEWED'
  /** As it was asked for, not as it was applied. */
  value: ParamValue
}

export interface ProviderState {
  device_id?: string
  parameters?: Record<string, ParamValue | null | undefined>
}

/** What an editor is written against, so that the same one works on the device and on values in memory. */
export interface ParameterProvider {
  mode: 'LIVE' | 'SIMULATION'
  getDeviceState(): ProviderState
  getParameterValue(paramId: string): ParamValue | null | undefined
  setParameterValue(paramId: string, value: ParamValue, options?: WriteOptions): Promise<WriteResult>
  /** Hears of every change of the state; returns what ends that. */
  subscribeTelemetry(listener: (state: ProviderState) => void): () => void
}

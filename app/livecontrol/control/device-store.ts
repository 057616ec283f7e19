import { Listeners } from '../listeners'
import type { ParamValue } from '../transport/transport'
import type { TelemetrySnapshot } from '../viz/device-reports'

interface DeviceIdentity {
  device_id: string
  model: string
  firmware_version: string
  cabinet_signature_state: string
  cabinet_signature_version: number
}

type ConnectionState = 'DISCOVERING' | 'CONNECTING' | 'ONLINE' | 'OFFLINE'

/** "OUT_OF_RANGE": the device applied an adjusted value. "PROTECTED": it refused the write for this link's role. */
export type CommandState = 'READY' | 'SENDING' | 'APPLIED' | 'FAILED' | 'OUT_OF_RANGE' | 'PROTECTED'

interface CommandRecord {
  state: CommandState
  requested?: ParamValue
  /** What the device applied or reported; null when it applied nothing. */
  allowed?: ParamValue | null
}

interface DeviceStoreState extends DeviceIdentity {
  connection_state: ConnectionState
  data_source: 'SIMULATION'
  last_telemetry: TelemetrySnapshot | null
  /** ms since 1970 */
  last_telemetry_received_at: number | null
  /** The latest command for each parameter. */
  commandStates: Record<string, CommandRecord>
  muted: boolean
}

/** What is known of the controller. It outlives its connections, and only the control service writes it. */
export function createDeviceStore(identity: DeviceIdentity) {
  const state: DeviceStoreState = {
    ...identity,
    connection_state: 'DISCOVERING',
    data_source: 'SIMULATION',
    last_telemetry: null,
    last_telemetry_received_at: null,
    commandStates: {},
    muted: false,
  }
  const listeners = new Listeners<DeviceStoreState>()
  const change = (patch: Partial<DeviceStoreState>) => listeners.tell(Object.assign(state, patch))

  return {
    /** The live record, not a copy. */
    getState: () => state,
    subscribe: listeners.subscribe,
    setConnectionState: (next: ConnectionState) => change({ connection_state: next }),
    setMuted: (muted: boolean) => change({ muted }),

    setTelemetry: (snapshot: TelemetrySnapshot) =>
      change({
        last_telemetry: snapshot,
        last_telemetry_received_at: Date.now(),
        muted: snapshot.dsp_state.muted,
      }),

    /** Replaces the record whole: without `values` it holds none. */
    setCommandState(paramId: string, commandState: CommandState, values?: Omit<CommandRecord, 'state'>) {
      state.commandStates[paramId] = { state: commandState, ...values }
      listeners.tell(state)
    },
  }
}

export type DeviceStore = ReturnType<typeof createDeviceStore>

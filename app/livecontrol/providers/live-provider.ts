import type { ControlService } from '../control/control-service'
import type { DeviceStore } from '../control/device-store'
import type { OwnerDomain, ParamValue } from '../transport/transport'
import type { ParameterProvider } from './parameter-provider'

export interface LiveProvider extends ParameterProvider {
  /** Reads the parameter from the device into the store; null when that fails. */
  refreshParameterValue(paramId: string, ownerDomain: OwnerDomain): Promise<ParamValue | null>
}

/** A parameter has no value here while a write of it is out, and is null after one that wasn't applied. */
export const createLiveProvider = (service: ControlService, store: DeviceStore): LiveProvider => ({
  mode: 'LIVE',
  getDeviceState: () => store.getState(),
  getParameterValue: paramId => store.getState().commandStates[paramId]?.allowed,
  setParameterValue: async (paramId, value, options) => ({
    status: await service.sendParamWrite(paramId, options?.ownerDomain ?? 'SYSTEM', value, options?.envelope),
    value,
  }),
  subscribeTelemetry: listener => store.subscribe(listener),
  refreshParameterValue: (paramId, ownerDomain) => service.refreshParameter(paramId, ownerDomain),
})

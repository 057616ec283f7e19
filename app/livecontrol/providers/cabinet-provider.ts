import type { ParamValue } from '../transport/transport'
import type { LiveProvider } from './live-provider'
import type { ParameterProvider } from './parameter-provider'

export const CABINET_BAND_IDS = [1, 2, 3, 4, 5, 6].map(band => `cabinet_eq_band_${band}`)

/**
 * The cabinet's EQ bands on the live device. A band keeps its last known value while a write of it is out and after
 * one that wasn't applied. The store outlives connections, so only what this provider has read or written counts.
 */
export function createCabinetProvider(live: LiveProvider) {
  const known: Record<string, ParamValue> = {}
  const remember = (id: string, value: ParamValue | null | undefined) => {
    if (value) known[id] = value
  }

  const provider: ParameterProvider = {
    mode: live.mode,
    getDeviceState() {
      for (const id of Object.keys(known)) remember(id, live.getParameterValue(id))
      return { ...live.getDeviceState(), parameters: { ...known } }
    },
    getParameterValue: id => live.getParameterValue(id),
    async setParameterValue(id, value) {
      const result = await live.setParameterValue(id, value, { ownerDomain: 'CABINET' })
      remember(id, live.getParameterValue(id))
      return result
    },
    subscribeTelemetry: listener => live.subscribeTelemetry(listener),
  }

  const readBands = () =>
    Promise.all(
      CABINET_BAND_IDS.map(async id => remember(id, await live.refreshParameterValue(id, 'CABINET'))),
    )

  return { provider, readBands }
}

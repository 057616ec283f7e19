import { Listeners } from '../listeners'
import type { EqBandValue, FilterType, ParamValue } from '../transport/transport'
import type { ParameterProvider, ProviderState } from './parameter-provider'

/** Counted over all simulation providers. */
let nextPreviewId = 1

/** Values in memory, without a path to any device. */
export function createSimulationProvider(fixtures: ProviderState = {}) {
  const state = { ...fixtures }
  const listeners = new Listeners<ProviderState>()
  return {
    mode: 'SIMULATION',
    getDeviceState: () => state,
    getParameterValue: (paramId: string) => state.parameters?.[paramId],
    async setParameterValue(paramId: string, value: ParamValue) {
      const preview_id = nextPreviewId++
      state.parameters = { ...state.parameters, [paramId]: value }
      listeners.tell(state)
      return { preview_id, status: 'PREVIEWED' as const, value }
    },
    subscribeTelemetry: listeners.subscribe,
  } satisfies ParameterProvider
}

/** Eight flat bands, whose Q shows both a narrow and a wide bell once they are moved. */
export function defaultEqFixture(): { parameters: Record<string, EqBandValue> } {
  const flat = (type: FilterType, freq_hz: number, q: number) => ({
    type,
    freq_hz,
    gain_db: 0,
    q,
    enabled: true,
  })
  return {
    parameters: {
      eq_band_1: flat('Low Shelf', 80, 0.7),
      eq_band_2: flat('Peak', 150, 0.5),
      eq_band_3: flat('Peak', 400, 4.2),
      eq_band_4: flat('Peak', 900, 1.2),
      eq_band_5: flat('Peak', 2000, 1.8),
      eq_band_6: flat('Peak', 4500, 2.5),
      eq_band_7: flat('Peak', 8000, 1),
      eq_band_8: flat('High Shelf', 14_000, 0.7),
    },
  }
}

/*
 * Runs the control service, its store and both kinds of provider against the simulated transport
 * on fake timers, so that seconds of device time pass at once. A helper connects a service to a
 * new store, and the tests then write, read and identify through the service or the live provider,
 * and compare the returned status with the record in the store. The transaction and preview
 * counters belong to their modules and outlive a single test, so expectations about ids depend on
 * what ran before.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createLiveProvider } from '../providers/live-provider'
import { createSimulationProvider, defaultEqFixture } from '../providers/simulation-provider'
import { SimulatedTransportAdapter } from '../transport/simulated-transport'
import type { OwnerDomain } from '../transport/transport'
import { createCommandApi } from './command-api'
import { createControlService } from './control-service'
import { createDeviceStore } from './device-store'

// Date is faked along with the timers, which is what lets a test compare a reception time exactly.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Lets the simulated device's time pass. */
async function answered<Reply>(request: Promise<Reply>, ms = 180): Promise<Reply> {
  // The request has already begun when it is passed in. Awaiting it without moving the clock would
  // hang, as nothing else fires the faked timers.
  await vi.advanceTimersByTimeAsync(ms)
  return request
}

/**
 * `state` is the store's live record, so a test sees later changes through it without asking
 * again.
 */
async function connected() {
  const store = createDeviceStore({
    device_id: 'VIZ-001',
    model: 'model',
    firmware_version: '1',
    cabinet_signature_state: 'EMPTY',
    cabinet_signature_version: 0,
  })
  const seen: string[] = []
  store.subscribe(state => seen.push(state.connection_state))
  const service = createControlService(store)
  await answered(service.connectDevice(), 300)
  return { state: store.getState(), seen, service, provider: createLiveProvider(service, store) }
}

// Connecting twice must leave one interval: 7000 ms at one reading per 1000 ms give sequence
// number 7, where two intervals would have counted further. The service doesn't set `muted` from
// the acknowledgement; it arrives with the telemetry.
test('one poll runs from connect to disconnect, and what it brought stays', async () => {
  const { state, seen, service } = await connected()
  expect([seen, state.last_telemetry]).toEqual([['CONNECTING', 'ONLINE'], null])
  await answered(service.connectDevice(), 300)
  await answered(service.sendParamWrite('mute', 'CABINET', 1), 7000)
  service.disconnectDevice()
  expect(vi.getTimerCount()).toBe(0)
  expect(state).toMatchObject({
    connection_state: 'OFFLINE',
    muted: true,
    last_telemetry_received_at: Date.now(),
    last_telemetry: {
      sequence_number: 7,
      hardware: { uptime_s: 14, mcu_temperature_c: expect.closeTo(44.52) },
    },
  })
  expect(await answered(service.sendParamWrite('gain', 'SYSTEM', 1))).toBe('FAILED')
})

// A ceiling of 0 is a real limit, unlike null: 9 is asked for and 0 applied. An undefined domain
// falls back to "SYSTEM" in the live provider.
test.each<[OwnerDomain | undefined, number | null, string, number | null]>([
  [undefined, null, 'APPLIED', 9],
  ['SYSTEM', 9, 'APPLIED', 9],
  ['SYSTEM', 0, 'OUT_OF_RANGE', 0],
  ['CABINET', null, 'PROTECTED', null],
])('a write in domain %s under the ceiling %s ends %s', async (ownerDomain, envelope, status, allowed) => {
  const { state, provider } = await connected()
  await answered(provider.setParameterValue('gain', 1))
  const writing = provider.setParameterValue('gain', 9, { ownerDomain, envelope })
  // The earlier value 1 must be gone while the new write is out, hence the strict comparison.
  expect(state.commandStates.gain).toStrictEqual({ state: 'SENDING' })
  expect(await answered(writing)).toEqual({ status, value: 9 })
  // This read yields null, so the record checked next is still the write's.
  expect(await answered(provider.refreshParameterValue('gain', 'SYSTEM'))).toBeNull()
  expect(state.commandStates.gain).toEqual({ state: status, requested: 9, allowed })
  expect(provider.getParameterValue('gain')).toBe(allowed)
})

test('identify knows its patterns, and transaction ids run on across command layers', async () => {
  const { service } = await connected()
  expect(await answered(service.sendIdentify('BLINK_FAST', 1000))).toBe('APPLIED')
  expect(await answered(service.sendIdentify('STROBE', 1000))).toBe('PROTECTED')
  // Each call builds its own command layer, and the ids still follow one another.
  const ask = () => answered(createCommandApi(new SimulatedTransportAdapter()).sendIdentify({}))
  const { transaction_id } = await ask()
  expect(await ask()).toEqual({
    transaction_id: transaction_id + 1,
    status: 'FAILED',
    dispatch_result: 'UNKNOWN_MESSAGE',
  })
})

test('previews are counted together, kept apart, and never called applied', async () => {
  const fixture = defaultEqFixture()
  const [first, second] = [createSimulationProvider(fixture), createSimulationProvider({})]
  const heard = vi.fn()
  const leave = second.subscribeTelemetry(heard)
  await first.setParameterValue('eq_band_1', 1)
  // Id 2 holds only while no earlier test in this module makes a preview.
  expect(await second.setParameterValue('gain', 2)).toEqual({ preview_id: 2, status: 'PREVIEWED', value: 2 })
  leave()
  await second.setParameterValue('gain', 3)
  expect([heard.mock.calls.length, second.getDeviceState()]).toEqual([1, { parameters: { gain: 3 } }])
  expect([first.getParameterValue('eq_band_1'), fixture]).toEqual([1, defaultEqFixture()])
})

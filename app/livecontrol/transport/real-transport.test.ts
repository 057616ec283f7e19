// Through the real bridge to the stand-in controller.
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { startBridge } from '../../../test/stand-in/bridged'
import {
  ACK,
  ERROR,
  INVALID,
  type Mishap,
  READ,
  startStandIn,
  WRITE,
} from '../../../test/stand-in/controller'
import { VizClient } from '../viz/client'
import { RealTransportAdapter } from './real-transport'
import type { EqBandValue } from './transport'

const secret = 'twenty-eight characters long'
/**
 * One device and one bridge serve every test here. What a test writes stays in `device.values`, so
 * later tests either use parameters nobody wrote or count on the stored values.
 */
const device = await startStandIn(secret)
const { app, wsUrl } = await startBridge({ vizDevice: { host: '127.0.0.1', port: device.port } })
vi.stubGlobal('WebSocket', WebSocket)
// The adapter logs each failure that it turns into a reply, and these tests provoke many.
vi.spyOn(console, 'error').mockImplementation(() => {})

const UNKNOWN = { dispatch_result: 'UNKNOWN_MESSAGE' }
const UNANSWERED = { ...UNKNOWN, applied_value: null }
const band: EqBandValue = { type: 'High Shelf', freq_hz: 6300, gain_db: -2.5, q: 0.75, enabled: false }
/**
 * Polls for up to 15 seconds, for states that no promise announces: closed links, the first meter
 * data, a reconnect.
 */
const eventually = (value: () => unknown) => expect.poll(value, { timeout: 15_000 })

let transport: RealTransportAdapter
/**
 * `value` is typed as a bare object so that fields of a wrong type, such as a `q` of "wide", get
 * past the compiler.
 */
const writeBand = (value: object, paramId = 'cabinet_eq_band_3') =>
  transport.sendParamWrite({ paramId, ownerDomain: 'CABINET', value: { ...band, ...value } })
const writes = () => device.heard.filter(({ type }) => type === WRITE)

/**
 * Only the first write meets the mishap. After that `pop` yields undefined, so a repeat of that
 * write or a newer one goes through normally.
 */
function nextWriteMeets(mishap: Mishap): void {
  const mishaps = [mishap]
  device.mishap = ({ type }) => type === WRITE && mishaps.pop()
}

beforeEach(async () => {
  device.mishap = () => undefined
  device.heard.length = 0
  transport = new RealTransportAdapter({ wsUrl, role: 'FACTORY', secret })
  await transport.connect()
})
// Waiting for zero links keeps a closing link of this test out of the next one. It also means that
// a test must close any further client it opens.
afterEach(async () => {
  transport.disconnect()
  await eventually(device.links).toBe(0)
})
afterAll(() => Promise.all([app.close(), device.close()]))

test('every field reaches its own place in the device, and comes back from there', async () => {
  const crossover = { crossoverLow: 80, crossoverHigh: 1200, crossoverOrder: 2 }
  const dynamics = {
    freqHz: 630,
    q: 2,
    gainDb: 3,
    rangeDb: -9,
    thresholdDb: -24,
    attackMs: 5,
    releaseMs: 250,
    bypassed: false,
  }
  const limiter = { thresholdDb: -6, releaseMs: 120, bypassed: true }
  expect(await writeBand({})).toEqual({ dispatch_result: 'OK', applied_value: band })
  await transport.sendParamWrite({
    paramId: 'eq_band_8',
    ownerDomain: 'SYSTEM',
    value: { ...band, type: 'Peak' },
  })
  await transport.writeCrossover(2, crossover)
  await transport.writeDelay(2, { delayMs: 1.25 })
  await transport.writeDynamics(3, dynamics)
  await transport.writeLimiter(limiter)
  // Band 3 has index 2 in the cabinet's domain, while band 8 of the system's is 0x100 + 7 = 0x107.
  // Groups and dynamics bands add their index to the start of their family, so crossover 2 is
  // 0x1002.
  expect([2, 0x107, 0x1002, 0x2002, 0x3003, 0x4000].map(id => device.values.get(id))).toEqual([
    { type: 2, hz: 6300, gain: -2.5, q: 0.75, enabled: 0 },
    { type: 1, hz: 6300, gain: -2.5, q: 0.75, enabled: 0 },
    { low: 80, high: 1200, order: 2 },
    { delay: 1.25 },
    { hz: 630, q: 2, gain: 3, range: -9, threshold: -24, attack: 5, release: 250, bypassed: 0 },
    { threshold: -6, release: 120, bypassed: 1 },
  ])
  // The owner picks the domain, so "eq_band_3" reads what was written as "cabinet_eq_band_3". The
  // five reads run at once, and each must get its own answer.
  const reads = [
    transport.readEqBand('eq_band_3', 'CABINET'),
    transport.readCrossover(2),
    transport.readDelay(2),
    transport.readDynamics(3),
    transport.readLimiter(),
  ]
  expect(await Promise.all(reads)).toEqual([band, crossover, { delayMs: 1.25 }, dynamics, limiter])
})

test('meter data and device information are read field by field', async () => {
  // Until the first meter data arrive, a snapshot carries the number passed in, here 0. A greater
  // one therefore proves that the values came from the device.
  await eventually(() => transport.nextTelemetrySnapshot(0).sequence_number).toBeGreaterThan(0)
  expect(transport.nextTelemetrySnapshot(0)).toMatchObject({
    hardware: {
      mcu_temperature_c: 41.5,
      rail_3v3_v: 3.25,
      rail_5v0_v: 5,
      cpu_load_pct: 23,
      dsp_load_pct: 38,
      ethernet_link_up: true,
      fault_active: false,
    },
    dsp_state: { active_config_version: 9, muted: false, bypass_all: true },
  })
  // The adapter itself caps the duration at 60 seconds; the device never gets to see it.
  expect(await transport.sendIdentify({ pattern: 'SOLID', durationMs: 90_000 })).toEqual({
    dispatch_result: 'OK',
    pattern: 'SOLID',
    duration_ms: 60_000,
  })
  // The adapter keeps only the fact that an answer came, so the fields of the identity need a
  // client of their own.
  const client = new VizClient({ wsUrl, role: 1, secret })
  await client.connect()
  expect(await client.identify()).toEqual({
    deviceId: 'VIZ-001',
    model: 'Stand-in controller',
    firmwareVersion: 'v1.0.0-stand-in!',
    cabinetSignatureState: 1,
    cabinetSignatureVersion: 7,
  })
  client.disconnect()
})

test("a wrong secret fails, and a field user can't write the cabinet", async () => {
  // The variable is about to be replaced, and `afterEach` closes only the adapter it holds then. A
  // link left open here would keep the count above 0.
  transport.disconnect()
  transport = new RealTransportAdapter({ wsUrl, role: 'FACTORY', secret: 'another' })
  await expect(transport.connect()).rejects.toThrow('authentication failed')
  // After the failed connect `connected` is still false, so all three return without asking the
  // device.
  expect([await transport.readLimiter(), await transport.writeLimiter({}), await writeBand({})]).toEqual([
    null,
    UNKNOWN,
    UNANSWERED,
  ])
  transport.disconnect()
  transport = new RealTransportAdapter({ wsUrl, secret })
  await transport.connect()
  expect(await writeBand({})).toEqual({ dispatch_result: 'DENIED', applied_value: null })
})

test('what the wire would turn into something else is not sent', async () => {
  // Each of these would leave its family: "eq_band_257" has index 256, the system's first band,
  // and 16385 has index 0x4000, the limiter.
  for (const id of ['mute', 'eq_band_x', 'eq_band_0', 'eq_band_257', 'cabinet_eq_band_16385']) {
    expect(await writeBand({}, id)).toEqual(UNANSWERED)
  }
  // 1e39 is a finite number in JavaScript but becomes Infinity in single precision.
  for (const value of [
    { type: 'HPF' },
    { type: 'LPF' },
    { freq_hz: NaN },
    { q: 'wide' },
    { q: '' },
    { gain_db: 1e39 },
  ]) {
    expect(await writeBand(value)).toEqual(UNANSWERED)
  }
  expect(await transport.writeCrossover(0, { crossoverLow: NaN })).toEqual(UNKNOWN)
  expect(await transport.writeDelay(0, { delayMs: Infinity })).toEqual(UNKNOWN)
  expect(await transport.writeDynamics(0, { rangeDb: NaN })).toEqual(UNKNOWN)
  expect(await transport.writeLimiter({ thresholdDb: NaN })).toEqual(UNKNOWN)
  // The same replies could also come from a device that refused, so this shows that no write left
  // the adapter.
  expect(writes()).toEqual([])

  // A numeric text is converted. A null or undefined field counts as not given and ends up as a
  // default: 1 for `q`, and enabled.
  await writeBand({ freq_hz: '250', q: null, enabled: undefined })
  expect(device.values.get(2)).toMatchObject({ hz: 250, q: 1, enabled: 1 })
})

test.each<[number, number[], string]>([
  [ERROR, [3, 0, 0], 'UNKNOWN_MESSAGE'],
  [ERROR, [0, 1, 2], 'DENIED'],
  [ACK, [4, 0, 0], 'UNKNOWN_MESSAGE'],
  [ACK, [2, 2, 0], 'UNKNOWN_MESSAGE'],
  [ACK, [3, 7, 0], 'UNKNOWN_MESSAGE'],
  [ACK, [3], 'UNKNOWN_MESSAGE'],
])('a write answered by message type %i with %j is %s', async (type, bytes, dispatch_result) => {
  // An empty limiter value is still sent, since only a given field can be faulty. The last row's
  // answer is two bytes shorter than the others and must also end as a plain reply, not an
  // exception.
  nextWriteMeets({ answer: [type, bytes] })
  expect(await transport.writeLimiter({})).toEqual({ dispatch_result })
})

test('a clamped or failed band reports what the device holds, or nothing', async () => {
  expect(await writeBand({ gain_db: 24 })).toEqual({
    dispatch_result: 'CLAMPED',
    applied_value: { ...band, gain_db: 18 },
  })
  // The failed write of 3 dB leaves the 18 dB from the clamped one before, and reading back shows
  // it.
  nextWriteMeets({ answer: INVALID })
  expect(await writeBand({ gain_db: 3 })).toEqual({ ...UNKNOWN, applied_value: { ...band, gain_db: 18 } })
  // Now every read fails as well. The write keeps its own result and only the value is unknown,
  // whereas a direct limiter read passes the failure on.
  device.mishap = ({ type }) => type === READ && { answer: INVALID }
  expect(await writeBand({ gain_db: 24 })).toEqual({ dispatch_result: 'CLAMPED', applied_value: null })
  await expect(transport.readLimiter()).rejects.toThrow('PARAM_READ failed, status=4')
})

test.each<Mishap>(['lose request', 'lose reply', 'damage', 'split', { delayMs: 1200 }])(
  'of two writes the newer one stays, when the older one meets %j',
  async mishap => {
    nextWriteMeets(mishap)
    // Both writes start without waiting, 1 ms before 2 ms. If the older one were repeated after
    // the newer, the device would end at 1.
    const replies = await Promise.all([1, 2].map(delayMs => transport.writeDelay(0, { delayMs })))
    expect(replies).toEqual(Array(2).fill({ dispatch_result: 'OK' }))
    expect([device.values.get(0x2000), writes().at(-1)?.payload.readFloatLE(6)]).toEqual([{ delay: 2 }, 2])
  },
)

test('a cut link fails what waits, and comes back without it', async () => {
  const states: boolean[] = []
  transport.onLinkChange(() => states.push(transport.isConnected()))
  nextWriteMeets('lose request')
  const writing = transport.writeDelay(1, { delayMs: 9 })
  // The link may be cut only once the device has heard the write; otherwise nothing would be
  // waiting for an answer.
  await eventually(() => writes().length).toBeGreaterThan(0)
  device.dropLinks()
  await expect(writing).rejects.toThrow('connection closed')
  await eventually(() => states).toEqual([false, true])
  // No earlier test wrote group 1, so 0 shows that the lost write of 9 was not sent again after
  // the reconnect.
  expect(await transport.readDelay(1)).toEqual({ delayMs: 0 })
})

/*
 * Tests the bridge between the window's WebSocket and the DSP controller over real connections on
 * this machine. One TCP server plays the device and one app serves the bridge for the whole file;
 * `bothEnds` opens a fresh pair of ends for a test. It takes the next connection that the device
 * sees, so these tests must run one after another. Those that need other settings start a bridge
 * of their own with `bridgeWith`.
 */
import { randomBytes } from 'node:crypto'
import dns from 'node:dns'
import { once } from 'node:events'
import { type AddressInfo, createServer, Socket } from 'node:net'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { afterAll, afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { type ClientOptions, WebSocket } from 'ws'
import { startBridge } from '../../test/stand-in/bridged'
import { settingsFrom } from '../settings'

/**
 * Some tests reset connections, and a socket error without a listener would end the test run.
 */
const device = createServer(socket => socket.on('error', () => {}))
await once(device.listen(0, '127.0.0.1'), 'listening')
const vizDevice = { host: '127.0.0.1', port: (device.address() as AddressInfo).port }
/**
 * The spaces around the secret show later that nothing trims it.
 */
const { app, wsUrl } = await startBridge({ vizDevice, vizSecret: ' as given ' })

afterEach(() => void vi.useRealTimers())
afterAll(async () => {
  await app.close()
  device.close()
})

/**
 * Both waits start together. The bridge reaches the device before it lets the window's socket
 * open, so waiting for "open" first would miss the connection.
 */
async function bothEnds() {
  const window = new WebSocket(wsUrl)
  const [[socket]] = await Promise.all([once(device, 'connection'), once(window, 'open')])
  onTestFinished(() => window.terminate())
  return { window, socket: socket as Socket }
}

async function bridgeWith(settings: Parameters<typeof startBridge>[0]) {
  const other = await startBridge(settings)
  onTestFinished(() => other.app.close())
  return other
}

/**
 * `ws` reports a refused upgrade as an error whose message ends with the HTTP status; the last
 * three characters are that status.
 */
const refusal = async (url: string, options?: ClientOptions) =>
  String((await once(new WebSocket(url, options), 'error'))[0].message.slice(-3))
/**
 * Only timeouts are faked. `setImmediate` stays real, so `nextTurn` still lets the sockets do
 * their work while the clock stands.
 */
const useFakeTimeouts = () => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })

test("bytes pass unchanged, and either side's end ends the other", async () => {
  const { window, socket } = await bothEnds()
  const bytes = randomBytes(500)
  window.send(bytes)
  expect((await once(socket, 'data'))[0]).toEqual(bytes)
  // Data and end go out together, so the window must get the message although the close is right
  // behind it.
  socket.end(bytes)
  const [[echo]] = await Promise.all([once(window, 'message'), once(window, 'close')])
  expect(echo).toEqual(bytes)

  const left = await bothEnds()
  left.window.close()
  // Nobody reads this socket yet, and an unread socket never notices the other side's end;
  // `resume` makes it read.
  await once(left.socket.resume(), 'close')
  const broken = await bothEnds()
  broken.socket.resetAndDestroy()
  await once(broken.window, 'close')
})

test('a slow side holds the other back, and loses nothing', async () => {
  const { window, socket } = await bothEnds()
  const [megabyte, count] = [Buffer.alloc(2 ** 20), 64]
  // The window stops reading here, and the device's socket has no "data" listener yet, so neither
  // side takes anything while both send 64 MiB.
  window.pause()
  for (let i = 0; i < count; i++) {
    window.send(megabyte)
    socket.write(megabyte)
  }
  for (let turn = 0; turn < 2000; turn++) await nextTurn()
  // More than 1 MiB must still wait at each sender. If the bridge read on regardless, it would
  // pile up the bytes itself and these queues would run empty.
  expect(Math.min(window.bufferedAmount, socket.writableLength)).toBeGreaterThan(megabyte.length)

  const arrived = [0, 0]
  window.on('message', (bytes: Buffer) => (arrived[0] += bytes.length)).resume()
  socket.on('data', bytes => (arrived[1] += bytes.length))
  await expect.poll(() => arrived, { timeout: 20_000 }).toEqual(Array(2).fill(count * megabyte.length))
})

// The clock runs from the first unanswered question. An answer after 7999 ms clears it, and the 60
// s of silence that follow count for nothing. Then a question, 5000 ms, another question and 3000
// ms make 8000 ms: the second question must not start the count anew.
test('a device that leaves a question unanswered for 8 s is gone; one that was not asked may be silent', async () => {
  const { window, socket } = await bothEnds()
  useFakeTimeouts()
  const ask = () => Promise.all([once(socket, 'data'), window.send('?')])
  await ask()
  vi.advanceTimersByTime(7999)
  await Promise.all([once(window, 'message'), socket.write('!')])
  vi.advanceTimersByTime(60_000)
  await ask()
  vi.advanceTimersByTime(5000)
  await ask()
  // The device counts as held back until its answer's delivery is reported, which takes a while in Windows.
  for (let turn = 0; turn < 100; turn++) await nextTurn()
  vi.advanceTimersByTime(3000)
  // A reset, so that nothing unanswered is delivered later.
  const [[error]] = await Promise.all([once(socket, 'error'), once(window, 'close')])
  expect(error.code).toBe('ECONNRESET')
})

// The device's end reads nothing until the reset has been seen. The bridge waits its 3 s in real
// time here, hence the long limit on the poll.
test('what a stalled device has not taken when the window leaves is dropped', async () => {
  const { window, socket } = await bothEnds()
  const bytes = Buffer.alloc(2 ** 20)
  const reset = vi.spyOn(Socket.prototype, 'resetAndDestroy')
  onTestFinished(() => reset.mockRestore())
  window.send(bytes)
  window.close()
  await expect.poll(() => reset.mock.calls.length, { timeout: 15_000 }).toBe(1)
  let arrived = 0
  await new Promise(closed => socket.on('data', chunk => (arrived += chunk.length)).on('close', closed))
  expect(arrived).toBeLessThan(bytes.length)
})

test('a foreign page and an unknown path get no socket, and the device hears of neither', async () => {
  const reached = vi.fn()
  device.on('connection', reached)
  expect(await refusal(wsUrl, { origin: 'https://elsewhere.example' })).toBe('403')
  expect(await refusal(wsUrl.replace('viz-bridge', 'elsewhere'))).toBe('404')
  expect((await app.inject({ url: '/viz-bridge' })).statusCode).toBe(404)
  // A proper connection as a control: it accounts for the single call, so the refused requests
  // before it made none.
  await bothEnds()
  expect(reached).toHaveBeenCalledOnce()
})

test('no socket opens without a device that takes the connection within 3 s', async () => {
  expect(await refusal((await bridgeWith({})).wsUrl)).toBe('503')
  // Nothing is expected to listen on port 1, so the connection fails at once, without the time
  // limit.
  expect(await refusal((await bridgeWith({ vizDevice: { ...vizDevice, port: 1 } })).wsUrl)).toBe('502')

  const slow = await bridgeWith({ vizDevice: { host: 'never.example', port: 1 } })
  // The name lookup never answers, which leaves the connection hanging until the limit. The
  // window's own connection goes to a numeric address and needs no lookup.
  const lookUp = vi.spyOn(dns, 'lookup').mockImplementationOnce(() => {})
  useFakeTimeouts()
  const refused = refusal(slow.wsUrl)
  // Once the lookup has been asked for, the bridge's 3 s timer is set too; moving the clock
  // earlier would miss it.
  while (lookUp.mock.calls.length === 0) await nextTurn()
  vi.advanceTimersByTime(3000)
  expect(await refused).toBe('502')
})

test('the secret is handed out as given and never cached; a missing setting is named', async () => {
  const question = { method: 'POST', url: '/api/viz/secret', payload: {} } as const
  const reply = await app.inject(question)
  expect([reply.json(), reply.headers['cache-control']]).toEqual([
    { success: true, secret: ' as given ' },
    'no-store',
  ])
  const without = await (await bridgeWith({ vizSecret: 'hidden' })).app.inject(question)
  expect(without.json()).toEqual({
    success: false,
    error: 'Start the workstation with QUORSEL_VIZ_DEVICE set.',
  })
})

test("the device's address is host:port", () => {
  const address = (text: string) => settingsFrom({ QUORSEL_VIZ_DEVICE: text }).vizDevice
  expect(['rack.local:5000', '[::1]:23', ''].map(address)).toEqual([
    { host: 'rack.local', port: 5000 },
    { host: '::1', port: 23 },
    undefined,
  ])
  // No port, no host, and a port above 65535.
  for (const text of ['rack', ':5000', 'rack:70000']) expect(() => address(text)).toThrow('host:port')
})

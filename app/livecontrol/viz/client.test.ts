/*
 * Runs the client against a scripted socket under a fake clock. The global WebSocket is replaced
 * by a class that records what the client sends and lets a test open, refuse, answer or drop the
 * connection. Time moves when a test advances it, while turns of the event loop stay real, so that
 * promises and handshake steps can settle in between. Every test ends with a check that no timer
 * and no open socket is left.
 */
import { setImmediate as nextTurn } from 'node:timers/promises'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { type Message, pack, unpacker } from '../../../test/stand-in/wire'
import { VizClient } from './client'
import { MSG_TYPE } from './codes'

/** A browser's socket, whose other end the test plays. */
class PlayedSocket {
  readyState = 0
  readonly createdAt = Date.now()
  readonly sent: Message[] = []
  onopen = () => {}
  onclose = () => {}
  onerror = (_error: unknown) => {}
  onmessage = (_message: { data: Uint8Array }) => {}

  constructor() {
    sockets.push(this)
  }
  send(bytes: Uint8Array) {
    if (this.readyState === 1) this.sent.push(...unpacker()(bytes))
  }
  /**
   * Sets the state without calling onclose; drop is what reports the loss to the client.
   */
  close() {
    this.readyState = 3
  }
  drop() {
    this.close()
    this.onclose()
  }
  refuse() {
    this.onerror({})
    this.drop()
  }
  open() {
    this.readyState = 1
    this.onopen()
  }
  say(type: number, id: number, payload: number[] = []) {
    this.onmessage({ data: pack({ type, id, payload: Buffer.from(payload) }) })
  }
  /** Answers the newest request, once it is of this type. */
  async answer(asked: number, payload: number[], type: number = MSG_TYPE.ACK) {
    // The client may need some turns before it sends, so this polls. It would wait forever for a
    // type that never becomes the newest request.
    while (this.sent.at(-1)?.type !== asked) await nextTurn()
    this.say(type, this.sent.at(-1)!.id, payload)
    await nextTurn()
  }
  async shakeHands(verdict = [1], type?: number) {
    this.open()
    await this.answer(MSG_TYPE.SESSION_HELLO, [7, 7])
    await this.answer(MSG_TYPE.SESSION_AUTH, verdict, type)
  }
}

let sockets: PlayedSocket[]
let client: VizClient
let events: string[]
const socket = () => sockets.at(-1)!
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)
const outcome = (request: Promise<unknown>) => request.catch((error: Error) => error.message)
const parameter = (paramId: number) => ({ paramId, paramClass: 2, owningDomain: 0 })
const write = (paramId: number, value = 0) =>
  outcome(client.writeParamRaw(parameter(paramId), Uint8Array.of(value)))
const read = (paramId: number) => outcome(client.readParamRaw(parameter(paramId)))

beforeEach(() => {
  // setImmediate is not in the list: nextTurn has to wait for a real turn while the timers stand
  // still.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  vi.stubGlobal('WebSocket', PlayedSocket)
  sockets = []
  events = []
  client = new VizClient({ wsUrl: 'ws://bridge', role: 0, secret: 'secret' })
  for (const type of ['meter', 'unsolicited', 'disconnected', 'reconnected', 'heartbeat-error']) {
    client.addEventListener(type, () => events.push(type))
  }
})

afterEach(async () => {
  client.disconnect()
  await nextTurn()
  expect([vi.getTimerCount(), sockets.filter(each => each.readyState !== 3)]).toEqual([0, []])
  vi.useRealTimers()
})

test.each<[string, number[], number]>([
  ['a 0', [0], MSG_TYPE.SESSION_RESULT],
  ['nothing', [], MSG_TYPE.SESSION_RESULT],
  ['an ERROR frame that begins with 1', [1], MSG_TYPE.ERROR],
])('a proof answered with %s is refused', async (_what, verdict, type) => {
  const connecting = outcome(client.connect())
  await socket().shakeHands(verdict, type)
  expect([await connecting, client.isConnected()]).toEqual(['authentication failed', false])
})

test('an unanswered greeting goes out three times, the same each time', async () => {
  const connecting = outcome(client.connect())
  socket().open()
  await pass(3000)
  expect(await connecting).toBe('ACK timeout after 3 attempts (msgType=14)')
  // The repeats keep id 1, so a reply to an earlier copy still finds its request.
  expect(socket().sent).toEqual(Array(3).fill({ type: 14, id: 1, payload: Buffer.of(0) }))
})

test('the waits grow while sockets are refused, and start anew once one opens', async () => {
  const connecting = outcome(client.connect())
  for (let attempt = 0; attempt < 7; attempt++) {
    socket().refuse()
    await vi.advanceTimersToNextTimerAsync()
  }
  // The first refusal already fails the promise; the attempts go on behind it.
  expect(await connecting).toBe('websocket connect failed')
  await socket().shakeHands([0])
  expect(socket().readyState).toBe(3)
  await vi.advanceTimersToNextTimerAsync()
  // Seven refusals give the first seven waits. The eighth socket opens, which resets the count, so
  // after its refused proof the wait is 500 ms again.
  const waits = sockets.slice(1).map((each, i) => each.createdAt - sockets[i].createdAt)
  expect(waits).toEqual([500, 1000, 2000, 4000, 8000, 10_000, 10_000, 500])

  await socket().shakeHands()
  // The loss of a socket that has been replaced must neither start an attempt nor touch the
  // current link.
  sockets.at(-2)!.drop()
  await pass(20_000)
  expect([sockets.length, client.isConnected()]).toEqual([9, true])
})

test('disconnect ends a connect that is under way', async () => {
  const connecting = outcome(client.connect())
  client.disconnect()
  expect(await connecting).toBe('connection closed')
})

describe('on a link that is up', () => {
  beforeEach(async () => {
    // The array is evaluated in order: connect has made its socket by the time socket() looks for
    // it.
    await Promise.all([client.connect(), socket().shakeHands()])
    // The handshake used ids 1 and 2, so the first request of a test has id 3.
    socket().sent.length = 0
  })

  test('meter data is no reply, a late reply counts, and a second one is unsolicited', async () => {
    const logged = vi.spyOn(console, 'error').mockImplementationOnce(() => {})
    client.on('meter', () => {
      throw new Error('a listener fails')
    })
    const reading = read(1)
    // The meter frame carries the id of the waiting read on purpose: its type alone must keep it
    // from being taken as the reply.
    socket().say(MSG_TYPE.METER_DATA, 3, [3, 0, 0, 1])
    // Long enough for a first repeat, short of the 3000 ms after which the read fails.
    await pass(1200)
    socket().say(MSG_TYPE.ACK, 3, [3, 0, 0, 2])
    socket().say(MSG_TYPE.ACK, 3, [3, 0, 0, 3])
    expect([await reading, events]).toEqual([Uint8Array.of(2), ['meter', 'unsolicited']])
    expect(logged).toHaveBeenCalledOnce()
  })

  // The payload begins with 3, the status for applied, so a client that looked at this byte alone
  // would report success.
  test.each<[number, () => Promise<unknown>, unknown]>([
    [MSG_TYPE.PARAM_READ, () => read(1), 'PARAM_READ failed, status=3'],
    [MSG_TYPE.PARAM_WRITE, () => write(1), { status: 4, dispatchResult: 0, denialReason: 0 }],
    [MSG_TYPE.SUBSCRIBE, () => outcome(client.subscribe(50)), 'request refused (msgType=11)'],
  ])('an ERROR frame is no success of message type %i', async (type, request, expected) => {
    const [result] = await Promise.all([request(), socket().answer(type, [3, 0, 0], MSG_TYPE.ERROR)])
    expect(result).toEqual(expected)
  })

  test('ids skip 0', () => {
    client.nextTransactionId = 0xffffffff
    read(1)
    read(1)
    expect(socket().sent.map(({ id }) => id)).toEqual([0xffffffff, 1])
  })

  test('writes of one parameter go out one after another; other parameters pass them', async () => {
    write(1, 11)
    write(1, 12)
    write(2, 21)
    write(1, 13)
    await socket().answer(MSG_TYPE.PARAM_WRITE, [3, 0, 0])
    await pass(3000)
    await socket().answer(MSG_TYPE.PARAM_WRITE, [3, 0, 0])
    // Byte 6 is the value, after the descriptor. The first answer goes to 21, the newest request.
    // 11 stays unanswered, goes out three times and fails, which lets 12 go; its answer releases
    // 13.
    expect(socket().sent.map(({ payload }) => payload[6])).toEqual([11, 21, 11, 11, 12, 13])
  })

  test("16 requests are out at most; the others' time starts when they go, and a close fails them", async () => {
    const results: unknown[] = []
    for (let id = 0; id < 43; id++) read(id).then(result => results.push(result))
    const asked = () => [...new Set(socket().sent.map(({ payload }) => payload[0]))]
    expect(asked().length).toBe(16)
    await pass(4500)
    // The first 16 expired at 3000 ms and the next 16 took their places. Had their time run from
    // the call, they would have expired as well.
    expect([asked(), results.length]).toEqual([[...Array(32).keys()], 16])
    socket().drop()
    await nextTurn()
    // 16 of these 27 were out and 11 had not been sent yet.
    expect(results.slice(16)).toEqual(Array(27).fill('connection closed'))
  })

  test('nothing of before or during an outage follows it, not even half a frame', async () => {
    const before = write(1)
    // The header announces 900 bytes. Were these 20 kept, the reader would swallow the new link's
    // replies as the rest of that payload.
    socket().onmessage({ data: pack({ type: 7, id: 0, payload: Buffer.alloc(900) }).subarray(0, 20) })
    await pass(2900)
    socket().drop()
    const during = write(2)
    // 2900 and 2100 ms add up to the heartbeat's 5000, so one falls due before the new handshake
    // and fails.
    await pass(2100)
    socket().open()
    const whileGreeting = write(3)
    await socket().shakeHands()
    expect(await Promise.all([before, during, whileGreeting])).toEqual(Array(3).fill('connection closed'))
    await pass(5000)
    // The new socket sees greeting, proof and the next heartbeat, and none of the three writes.
    expect(socket().sent.map(({ type }) => type)).toEqual([14, 16, 13])
    expect(events).toEqual(['disconnected', 'heartbeat-error', 'reconnected'])
  })

  test('disconnect during the wait ends the attempts', async () => {
    socket().drop()
    client.disconnect()
    await pass(60_000)
    expect(sockets.length).toBe(1)
  })
})

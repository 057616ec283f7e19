/*
 * Listens on loopback TCP, cuts each connection's bytes into messages and answers them one by one
 * through `serve`, `carryOut` and `deliver`. The parameter values are shared by all connections,
 * while role, challenge and proof belong to one session. A client has to send HELLO, then AUTH
 * with the HMAC of the challenge, before other requests are carried out. The `mishap` hook is
 * asked before a request is carried out and can drop, replace, delay, split or damage what
 * follows.
 */
import { createHmac, randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { type AddressInfo, createServer, type Socket } from 'node:net'
import { packValues, startValues, takeValues, type Values } from './parameters'
import { deviceInfo, type Message, meterData, pack, unpacker } from './wire'

export const [WRITE, READ, IDENTIFY, ACK, ERROR, METER, INFO] = [0, 1, 2, 5, 6, 7, 8]
export const [SUBSCRIBE, UNSUBSCRIBE, HEARTBEAT, HELLO, CHALLENGE, AUTH, RESULT] = [
  11, 12, 13, 14, 15, 16, 17,
]

interface Request extends Message {
  /** Of a read or a write. */
  paramId?: number
}

type Reply = [type: number, payload: ArrayLike<number>]

/** What may go wrong with one request. `answer` replies without carrying the request out. */
export type Mishap =
  'lose request' | 'lose reply' | 'split' | 'damage' | { delayMs: number } | { answer: Reply }

/** Status, dispatch result, reason. */
export const DENIED: Reply = [ACK, [2, 1, 2]]
export const INVALID: Reply = [ERROR, [4, 3, 1]]

/**
 * What one connection has established. Role and nonce stay unset until its first HELLO.
 */
interface Session {
  role?: number
  nonce?: Buffer
  isProven: boolean
  /** Pushes meter data at this interval, or no more. */
  meter(intervalMs?: number): void
}

/** A DSP controller on a TCP port of this machine, for tests and for trying Live Control by hand. */
export async function startStandIn(secret: string, port = 0) {
  const sockets = new Set<Socket>()
  const standIn = {
    port,
    values: startValues(),
    /** Every request, also a lost one. */
    heard: [] as Request[],
    /** Asked for each request. */
    mishap: (_request: Request): Mishap | undefined | false => undefined,
    links: () => sockets.size,
    dropLinks() {
      for (const socket of sockets) socket.destroy()
    },
    async close() {
      standIn.dropLinks()
      // `close` calls back only when the last connection has ended, so the links are destroyed
      // first.
      await new Promise(closed => server.close(closed))
    },
  }

  const server = createServer({ noDelay: true }, socket => {
    const session = openSession(socket)
    const unpack = unpacker()
    sockets.add(socket)
    // An 'error' event without a listener would end the process, for instance when the peer resets
    // the connection.
    socket.on('close', () => sockets.delete(socket)).on('error', () => {})
    socket.on('data', chunk => {
      try {
        for (const message of unpack(chunk)) serve(message)
      } catch (error) {
        console.error('[Stand-in]', error)
        // After a bad frame the start of the next one is unknown, so the connection ends.
        socket.destroy()
      }
    })

    function serve(message: Message): void {
      // A read or write with fewer than four payload bytes throws here, which closes the
      // connection in the data handler.
      const paramId = message.type <= READ ? message.payload.readUInt32LE(0) : undefined
      const request = { ...message, paramId }
      standIn.heard.push(request)
      const mishap = standIn.mishap(request) || undefined
      if (mishap === 'lose request') return
      const isAnswered = typeof mishap === 'object' && 'answer' in mishap
      const [type, payload] = isAnswered ? mishap.answer : carryOut(request, session, secret, standIn.values)
      // The request has been carried out by now, so with 'lose reply' a write has taken effect
      // although its sender hears nothing.
      deliver(socket, pack({ type, id: request.id, payload: Buffer.from(Array.from(payload)) }), mishap)
    }
  })
  // `once` rejects on 'error', so a port that is taken makes `startStandIn` fail instead of hang.
  await once(server.listen(port, '127.0.0.1'), 'listening')
  standIn.port = (server.address() as AddressInfo).port
  return standIn
}

function openSession(socket: Socket): Session {
  const since = Date.now()
  let sequence = 0
  let timer: NodeJS.Timeout | undefined
  const push = () =>
    socket.write(pack({ type: METER, id: 0, payload: meterData(++sequence, Date.now() - since) }))
  socket.on('close', () => clearInterval(timer))
  return {
    isProven: false,
    meter(intervalMs) {
      // A second subscription replaces the first one's timer; otherwise both would push.
      clearInterval(timer)
      if (intervalMs) timer = setInterval(push, intervalMs)
    },
  }
}

function deliver(socket: Socket, frame: Buffer, mishap?: Mishap): void {
  if (mishap === 'lose reply') return
  // The last byte belongs to the checksum, so the receiver gets an intact payload that fails its
  // check.
  if (mishap === 'damage') frame[frame.length - 1] ^= 1
  if (mishap === 'split') {
    // Corked, so that meter data stays behind the second half.
    socket.write(frame.subarray(0, 7))
    socket.cork()
    socket.write(frame.subarray(7))
    setTimeout(() => socket.uncork(), 20)
  } else if (typeof mishap === 'object' && 'delayMs' in mishap) {
    // Later requests are answered meanwhile, so replies may arrive out of order.
    setTimeout(() => socket.write(frame), mishap.delayMs)
  } else socket.write(frame)
}

function carryOut(request: Request, session: Session, secret: string, values: Map<number, Values>): Reply {
  const { type, payload } = request
  if (type === HELLO) {
    session.role = payload[0]
    session.isProven = false
    // A repeated greeting gets the same challenge: the answer to the first may only be late.
    session.nonce ??= randomBytes(16)
    return [CHALLENGE, session.nonce]
  }
  if (type === AUTH) {
    const proof = session.nonce && createHmac('sha256', secret).update(session.nonce).digest()
    // An AUTH before any HELLO has no nonce to be checked against and counts as unproven.
    session.isProven = proof?.equals(payload) ?? false
    return [RESULT, [Number(session.isProven)]]
  }
  if (!session.isProven) return [ERROR, DENIED[1]]
  if (type === READ || type === WRITE) return access(request, session, values)
  if (type === IDENTIFY) return [INFO, deviceInfo()]
  if (type === SUBSCRIBE) session.meter(payload.readUInt16LE())
  else if (type === UNSUBSCRIBE) session.meter()
  else if (type !== HEARTBEAT) return INVALID
  return [ACK, []]
}

function access({ type, payload, paramId = 0 }: Request, { role }: Session, all: Map<number, Values>): Reply {
  const values = all.get(paramId)
  // Ids 0x100 to 0x1ff are domain 1: 0x103 >> 8 is 1, but 0x2005 >> 8 is 0x20, hence domain 0.
  const domain = paramId >> 8 === 1 ? 1 : 0
  if (!values || payload[4] !== 2 + domain || payload[5] !== domain) return INVALID
  const held = packValues(values)
  if (type === READ) return [ACK, [3, 0, 0, ...held]]
  // Only role 0 may write in domain 0. Reads, and writes in domain 1, are open to every proven
  // role.
  if (domain === 0 && role !== 0) return DENIED
  // Checked before `takeValues`, which would otherwise read past the end with some fields already
  // changed. An EQ band packs to 14 bytes, so its write has 20.
  if (payload.length !== 6 + held.length) return INVALID
  return [ACK, [3, takeValues(values, payload.subarray(6)) ? 2 : 0, 0]]
}

/*
 * Tests what the server's door lets in and what it tells a caller when it refuses. A few small
 * routes stand behind it: one checks its body, two throw and one is a WebSocket. The server
 * listens on a real port, because the tests set the host and origin headers themselves and need a
 * true upgrade. `send` carries the plain requests and parses each reply, while the WebSocket test
 * makes its own handshake.
 */
import { request } from 'node:http'
import type { AddressInfo } from 'node:net'
import * as v from 'valibot'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { openDoor } from './door'
import { checked, Refusal } from './refusal'

/**
 * The texts here become the end of the error a caller reads; the path to the member comes before
 * them, as in "box.volume: should be a number".
 */
const Box = v.object(
  { box: v.object({ volume: v.number('should be a number') }, 'is missing') },
  'The request should be a record.',
)

const app = await openDoor({ releaseServiceOrigin: 'https://releases.example' })
app.post('/api/volume', async call => ({ success: true, volume: checked(Box, call.body).box.volume }))
// An ordinary error stands for a failure of our own, in contrast to the `Refusal` below, whose
// text is meant for the caller.
app.get('/api/broken', async () => {
  throw new Error('secret detail')
})
app.get('/api/impossible', async () => {
  throw new Refusal('This box has no solution.', 200)
})
app.get('/socket', { websocket: true }, socket => socket.send('hello'))

let port = 0
// Port 0 lets the system pick a free port, so `port` holds its real value only after `listen` has
// finished. Tests must read it when they run, not while the file loads.
beforeAll(async () => {
  await app.listen({ host: '127.0.0.1', port: 0 })
  port = (app.server.address() as AddressInfo).port
})
afterAll(() => app.close())

interface Sent {
  method?: string
  body?: string
  headers?: Record<string, string>
}

/** A request with exactly these headers; `fetch` wouldn't let us name another host. */
function send(path: string, { method = 'GET', body, headers = {} }: Sent = {}) {
  // Settles once the whole reply has been read. The text is parsed as JSON whatever the status, so
  // this suits only routes whose refusals are JSON too.
  return new Promise<{ status: number; reply: Record<string, unknown>; policy: string }>(
    (resolve, reject) => {
      const call = request({ host: '127.0.0.1', port, path, method, headers }, async response => {
        let text = ''
        for await (const chunk of response) text += chunk
        // A missing header becomes the text "undefined", which would fail the policy test's
        // patterns.
        const policy = String(response.headers['content-security-policy'])
        resolve({ status: response.statusCode ?? 0, reply: JSON.parse(text), policy })
      })
      call.on('error', reject)
      call.end(body)
    },
  )
}

const json = { 'content-type': 'application/json' }
const good = '{"box":{"volume":60}}'

test('takes a good record from its own page and from a program of this machine', async () => {
  const own = { ...json, host: `localhost:${port}`, origin: `http://localhost:${port}` }
  // The second set names no origin, as a program that isn't a browser would send it. Node then
  // fills in the host header from the address and port.
  for (const headers of [own, json]) {
    const { status, reply } = await send('/api/volume', { method: 'POST', body: good, headers })
    expect([status, reply]).toEqual([200, { success: true, volume: 60 }])
  }
})

// Each row gives a name, a path, what is sent, the status and a pattern for the error. The rows
// with a foreign origin or host send the good record, so the body can't be the reason for the 403.
// The large body is 9 MiB of x in quotes: valid JSON, refused for its size. The origin "null" is
// the text that browsers send for a page without an origin of its own.
test.each<[string, string, Sent, number, RegExp]>([
  ['broken JSON', '/api/volume', { body: '{"box":', headers: json }, 400, /JSON/],
  ['no body', '/api/volume', { headers: json }, 400, /body|record/i],
  ['a text in place of a record', '/api/volume', { body: '"60"', headers: json }, 400, /should be a record/],
  ['a missing member', '/api/volume', { body: '{}', headers: json }, 400, /^box: is missing/],
  [
    'a wrong type',
    '/api/volume',
    { body: '{"box":{"volume":"60"}}', headers: json },
    400,
    /^box\.volume: should be a number/,
  ],
  [
    'a polluting member',
    '/api/volume',
    { body: '{"__proto__":{"x":1}}', headers: json },
    400,
    /forbidden|JSON|prototype/i,
  ],
  [
    'a body too large',
    '/api/volume',
    { body: `"${'x'.repeat(9 * 1024 * 1024)}"`, headers: json },
    413,
    /too large/,
  ],
  [
    'another media type',
    '/api/volume',
    { body: good, headers: { 'content-type': 'application/x-www-form-urlencoded' } },
    415,
    /media type/i,
  ],
  [
    'a foreign page',
    '/api/volume',
    { body: good, headers: { ...json, origin: 'https://elsewhere.example' } },
    403,
    /own page/,
  ],
  [
    'a page without an address',
    '/api/volume',
    { body: good, headers: { ...json, origin: 'null' } },
    403,
    /own page/,
  ],
  [
    'a name that was made to point here',
    '/api/volume',
    { body: good, headers: { ...json, host: 'elsewhere.example' } },
    403,
    /host name/,
  ],
  [
    'an unknown route',
    '/api/nothing?x=1',
    { body: good, headers: json },
    404,
    /nothing at POST \/api\/nothing\./,
  ],
  ['an address that cannot be decoded', '/api/%zz', { body: good, headers: json }, 400, /%zz/],
])('refuses %s', async (_what, path, sent, expected, text) => {
  const { status, reply } = await send(path, { method: 'POST', ...sent })
  // The reply may hold nothing but these two members, so no stack or status slips in beside the
  // error.
  expect(reply).toEqual({ success: false, error: expect.stringMatching(text) })
  expect(status).toBe(expected)
})

test('a failure of our own shows no detail, and the server goes on', async () => {
  // Keeps the expected error out of the test output and records that it was logged. It is restored
  // below so that later failures show again.
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { status, reply } = await send('/api/broken')
  expect([status, reply.success]).toEqual([500, false])
  expect(reply.error).not.toContain('secret detail')
  expect(log).toHaveBeenCalled()
  log.mockRestore()
  // A second request after the failure shows that the server still answers, and that the text of a
  // `Refusal` does reach the caller.
  expect((await send('/api/impossible')).reply.error).toBe('This box has no solution.')
})

test('the policy names the release service and no other outside source', async () => {
  const { policy } = await send('/api/impossible')
  // The pattern gathers every http and https address in the policy, so a second one would make the
  // list too long.
  expect(policy.match(/https?:[^ ;]+/g)).toEqual(['https://releases.example'])
  // The semicolon right after 'self' leaves no room for another script source.
  expect(policy).toMatch(/script-src 'self';/)
})

test('a WebSocket opens from the own page only, and only where there is one', async () => {
  // Gives "open" if the server upgrades the connection, and otherwise the status of its ordinary
  // reply.
  const open = (origin: string, path = '/socket') =>
    new Promise<number | string>((resolve, reject) => {
      const headers = {
        origin,
        connection: 'Upgrade',
        upgrade: 'websocket',
        'sec-websocket-version': '13',
        'sec-websocket-key': 'dGhlIHNhbXBsZSBub25jZQ==',
      }
      // Without an agent each try gets a connection of its own.
      request({ agent: false, host: '127.0.0.1', port, path, headers })
        .on('upgrade', (_response, socket) => {
          // After an upgrade the socket belongs to this caller, and nothing else here would end
          // it.
          socket.destroy()
          resolve('open')
        })
        .on('response', response => resolve(response.resume().statusCode ?? 0))
        .on('error', reject)
        .end()
    })
  expect(await open('https://elsewhere.example')).toBe(403)
  const own = `http://127.0.0.1:${port}`
  // Only the origin differs from the refused try above, so it alone decides. The next line keeps
  // the good origin and changes the path, which gives 404 instead of an upgrade.
  expect(await open(own)).toBe('open')
  expect(await open(own, '/elsewhere')).toBe(404)
})

/*
 * Talks over HTTP to the chat route on a local port, with a scripted provider behind it, and
 * checks both what the window receives and what the provider was asked. The routes are registered
 * once, so tests steer them by changing the shared `key` and `settings`, which `beforeEach` puts
 * back. Most tests go through `chat`, which reads a reply to its end, splits it into events and
 * checks that no piece of the key shows up in the body and that nothing was logged.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import type { ChatMessage, ReplyEvent } from '../../contract/assistant/chat'
import { held, type ScriptedReply, startScriptedProvider } from '../../test/scripted-provider'
import { openDoor } from '../door'
import { assistantRoutes } from './assistant-routes'
import { FAILURES } from './provider-failure'

const KEY = 'sk-very-secret-4711'
const provider = await startScriptedProvider()
const settings = { url: '', model: 'some-model', silenceMs: 0, reasons: false }
let key: string | undefined
const app = await openDoor()
// `read` looks at the variable on each call, so a test can swap or clear the key after the routes
// are registered.
assistantRoutes(app, { read: async () => key }, settings)
const address = await app.listen({ host: '127.0.0.1', port: 0 })
const logs = (['error', 'warn', 'log'] as const).map(level => vi.spyOn(console, level))

beforeEach(() => {
  key = KEY
  // Changes the object in place, because the routes hold this very one. The long silence limit
  // keeps a slow machine from failing tests that aren't about silence.
  Object.assign(settings, { url: provider.url, silenceMs: 60_000, reasons: false })
  // Tests count on an empty `provider.requests` from here on: several take its first entry for
  // their own.
  provider.script()
})
afterAll(async () => {
  provider.stop()
  await app.close()
})

const user = (content: string): ChatMessage => ({ role: 'user', content })
/**
 * `messages` is unknown so that malformed ones can be sent too.
 */
const post = (messages: unknown, signal?: AbortSignal) =>
  fetch(`${address}/api/ai/chat`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ messages }),
    signal,
  })

/**
 * Without `reply` the current script stands, which lets a test arrange the provider before it
 * calls this.
 */
async function chat(reply?: ScriptedReply, messages: unknown = [user('Hi')]) {
  if (reply) provider.script(reply)
  const response = await post(messages)
  const body = await response.text()
  // Looks for fragments, so that a shortened key is caught as well as a whole one.
  expect(body).not.toMatch(/secret|4711/)
  for (const log of logs) expect(log).not.toHaveBeenCalled()
  // Takes only data lines that hold an object. A plain JSON error has none, which leaves `text`
  // empty and `last` undefined.
  const events: ReplyEvent[] = [...body.matchAll(/^data: (\{.*)$/gm)].map(([, json]) => JSON.parse(json))
  const text = events.map(event => event.choices?.[0].delta?.content ?? '').join('')
  return { status: response.status, body, text, last: events.at(-1) }
}

test('text passes without the reasoning, and interleaved calls leave as one list', async () => {
  const calls: ScriptedReply['calls'] = [
    ['set_box', { volume: 80, alignment: 'qb3' }],
    ['set_port', { count: 2 }],
  ]
  // Ø, → and 🎯 take two, three and four bytes in UTF-8, so they would be garbled if a chunk ended
  // inside one and were decoded alone.
  const { body, text, last } = await chat({ text: 'Ø 10 cm 🎯 → lebih tenang', calls })
  expect(text).toBe('Ø 10 cm 🎯 → lebih tenang')
  expect(body).not.toContain('Thinking')
  expect(
    last?.tool_calls?.map(call => [call.function.name, JSON.parse(call.function.arguments ?? '')]),
  ).toEqual(calls)
  const [{ authorization, body: asked }] = provider.requests
  expect(authorization).toBe(`Bearer ${KEY}`)
  expect(asked).toMatchObject({ model: 'some-model', stream: true })
  // An exact count, which changes with every tool added or removed.
  expect(asked.tools).toHaveLength(46)
  expect(asked.messages.map(({ role }) => role)).toEqual(['system', 'user'])
})

test('only the provider that reasons is told not to: others refuse what the protocol lacks', async () => {
  await chat()
  settings.reasons = true
  await chat()
  const [other, reasoning] = provider.requests.map(({ body }) => body)
  expect(Object.keys(other).sort()).toEqual(['messages', 'model', 'stream', 'tools'])
  // Built from the other request, so the two may differ in nothing but `thinking`.
  expect(reasoning).toEqual({ ...other, thinking: { type: 'disabled' } })
})

test('of a cut reply only whole calls pass', async () => {
  // The first call stops inside its JSON and the third has no arguments at all; only the second
  // can be parsed. `toMatchObject` compares the length of arrays, so an extra call would fail the
  // test.
  const calls: ScriptedReply['calls'] = [
    ['set_box', '{"volu'],
    ['set_port', { count: 2 }],
    ['add_sub_group', ''],
  ]
  expect((await chat({ calls, finish: 'length' })).last).toMatchObject({
    finish_reason: 'length',
    tool_calls: [{ function: { name: 'set_port' } }],
  })
})

test.each<ScriptedReply>([
  { ending: 'close' },
  { ending: 'cut' },
  { ending: 'broken' },
  { finish: 'content_filter' },
])('a reply that breaks off ends in an error and passes no call: %j', async ending => {
  const { status, body, last } = await chat({ text: 'Half', calls: [['set_box', '{"vol']], ...ending })
  // The status went out with the first text and can't change any more, so the failure has to come
  // as the last event.
  expect([status, last]).toEqual([200, { error: FAILURES.broken.en }])
  expect(body).not.toContain('tool_calls')
})

test('the window that speaks Indonesian is told so of a reply that breaks off midway', async () => {
  // Sends its own request, since `post` sets no language.
  provider.script({ text: 'Half', ending: 'cut' })
  const response = await fetch(`${address}/api/ai/chat`, {
    method: 'POST',
    headers: { 'content-type': 'application/json', 'accept-language': 'id' },
    body: JSON.stringify({ messages: [user('Hi')] }),
  })
  expect(await response.text()).toContain('Jawaban penyedia AI terputus')
})

test('a ragged history is mended, and the result of a vanished call becomes a note', async () => {
  const call = (id: string) => ({ id, type: 'function', function: { name: 'set_box', arguments: '{}' } })
  const { text } = await chat(undefined, [
    { role: 'assistant', content: '' },
    user('Make it 80 L'),
    { role: 'assistant', content: null, tool_calls: [call('a'), call('b')] },
    { role: 'tool', tool_call_id: 'gone', content: 'Reverted.' },
    { role: 'tool', tool_call_id: 'b', content: 'Done.' },
    { role: 'assistant', content: 'So.', tool_calls: [] },
  ])
  expect(text).toBe('OK')
  // The slice skips the system message and the user's; the empty assistant message before that is
  // gone. Each call needs its result right behind it, in order: `a` had none and gets an error,
  // `b` keeps its own. The result of `gone` answers no call here, so it moves behind them as a
  // user's note.
  expect(provider.requests[0].body.messages.slice(2)).toEqual([
    { role: 'assistant', content: null, tool_calls: [call('a'), call('b')] },
    { role: 'tool', tool_call_id: 'a', content: expect.stringMatching(/^Error/) },
    { role: 'tool', tool_call_id: 'b', content: 'Done.' },
    { role: 'user', content: expect.stringMatching(/nothing is to be redone.*Reverted\./) },
    { role: 'assistant', content: 'So.' },
  ])
})

// The rows hold functions because the table is built before `beforeEach` runs, which would undo
// any change made here. The key with a line break can't be put in a header, yet it must be
// reported like one that the provider rejects.
test.each<[string, () => unknown]>([
  [FAILURES.wrongKey.en, () => provider.script({ status: 401 })],
  [FAILURES.wrongKey.en, () => (key = 'sk-very\nsecret')],
  [FAILURES.noBalance.en, () => provider.script({ status: 402 })],
  [`${FAILURES.refused.en}: 400 Not with Bearer … today`, () => provider.script({ status: 400 })],
  [
    `${FAILURES.tooLong.en} (413 Request Entity)`,
    () => provider.script({ status: 413, reason: 'Request Entity' }),
  ],
  ...[
    "This model's maximum context length is 131072 tokens. However, you requested 190211.",
    'prompt is too long: 210000 tokens > 200000 maximum',
  ].map((reason): [string, () => void] => [
    `${FAILURES.tooLong.en} (400 ${reason})`,
    () => provider.script({ status: 400, reason }),
  ]),
  [FAILURES.busy.en, () => provider.script({ status: 503 })],
  [FAILURES.noConnection.en, () => (settings.url = 'http://127.0.0.1:1')],
  [
    FAILURES.silent.en,
    () => {
      // Runs out while the scripted reply is still paused, without the minute that `beforeEach`
      // allows.
      settings.silenceMs = 50
      provider.script({ pause: held().pause })
    },
  ],
])('before the first event a failure has a status: %s', async (error, arrange) => {
  arrange()
  const { status, body } = await chat()
  // Nothing has been streamed yet, so the status can still tell of the failure and the body is
  // plain JSON.
  expect([status, JSON.parse(body)]).toEqual([502, { success: false, error }])
})

test.each([
  [[], 'messages: should hold a message'],
  [[{ role: 'robot', content: '' }], 'messages.0.role'],
  [[user('Hi'), { role: 'assistant', content: null, tool_calls: [{ id: 1 }] }], 'messages.1.tool_calls.0.id'],
])('the door names what is wrong with %j', async (messages, named) => {
  // The path counts from 0: `messages.1.tool_calls.0.id` is the first call of the second message.
  expect(await chat(undefined, messages)).toMatchObject({ status: 400, body: expect.stringContaining(named) })
})

test.each(['Begun', ''])(
  "a window that leaves ends the provider's request, after the text %j",
  async text => {
    provider.script({ text, pause: held().pause })
    const leaving = new AbortController()
    // Aborting rejects a fetch that is still waiting; the catch keeps that from failing the test.
    const response = post([user('Hi')], leaving.signal).catch(() => {})
    // With text, the fetch resolves once the reply has begun. Without it no headers come, so the
    // test waits until the provider has the request; leaving earlier would give it nothing to end.
    await (text ? response : vi.waitUntil(() => provider.requests.length, 20_000))
    leaving.abort()
    expect(await provider.requests[0].closed).toBe(false)
  },
)

test.each([
  ['Apa akibatnya jika saya memperbesar diameter port?', '**Diameter'],
  ['Berapa volume ideal untuk 12 inch ported subwoofer?', '**Volume box'],
  ['Jelaskan perbedaan MDF vs Birch Plywood untuk speaker box', '**MDF'],
  ['Bagaimana cara desain bracing yang optimal untuk mencegah panel resonansi?', '**Bracing'],
  ['Apa itu Butterworth vs Chebyshev alignment dan kapan menggunakannya?', '**Alignment'],
  [
    'Desainkan 2-way bookshelf dengan tweeter SB TW29R dan woofer SB17CAC35-8, volume 12 liter',
    '**Merancang',
  ],
  ['Kalkulasi T/S parameter dan enclosure optimal', '**Parameter T/S'],
  ['Desain bracing, material, dan konstruksi CNC-ready', '**Konstruksi'],
  ['Simulasi frequency response dan room integration', '**Respons'],
  ['Array design dan DSP crossover setting', '**Array'],
  ['How do I export my report?', 'Tanpa API key'],
])('without a key "%s" is answered here', async (question, beginning) => {
  key = undefined
  // The earlier question about MDF shows that the last one decides: otherwise every answer would
  // begin like the one on materials.
  const { text, last } = await chat(undefined, [user('MDF atau birch?'), user(question)])
  // Comparing the slice makes a failure show how the answer really began.
  expect(text.slice(0, beginning.length)).toBe(beginning)
  // The empty list proves that without a key nothing is sent to the provider.
  expect([last, provider.requests]).toEqual([{ finish_reason: 'stop' }, []])
})

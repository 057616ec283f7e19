import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { json } from 'node:stream/consumers'
import { setImmediate } from 'node:timers/promises'
import type { ChatMessage } from '../contract/assistant/chat'

/** What the provider does with one request. */
export interface ScriptedReply {
  /** A list is sent piece by piece, a text in pieces of five characters. */
  text?: string | string[]
  /** Tool name and arguments; a text is sent as the arguments' JSON, whatever it holds. */
  calls?: [name: string, args?: unknown][]
  /** "stop", or "tool_calls" where there are some, unless it is given. */
  finish?: string
  /** In place of finishing: close the stream in good order, cut the connection, or send a broken event with the key. */
  ending?: 'close' | 'cut' | 'broken'
  /** Awaited between the text and the rest. */
  pause?: Promise<unknown>
  /** Refuses the request with this status, and quotes the key as real providers do unless there is a `reason`. */
  status?: number
  reason?: string
}

interface ProviderRequest {
  /** `Date.now()` when it had been read. */
  receivedAt: number
  authorization?: string
  body: { messages: ChatMessage[]; tools: { function: { name: string } }[] } & Record<string, unknown>
  /** Resolves when the connection has closed, with whether the reply was complete by then. */
  closed: Promise<boolean>
}

/**
 * An AI provider on loopback that follows a script, one reply per request, and says "OK" when the script has run out.
 * It is as awkward as a real one may be: it reasons aloud, interleaves its calls, splits lines and characters, and
 * refuses a ragged history. Start the design server with `QUORSEL_AI_URL` set to its `url`, and store any key.
 */
export async function startScriptedProvider() {
  const replies: ScriptedReply[] = []
  const requests: ProviderRequest[] = []
  const server = createServer(async (request: IncomingMessage, response) => {
    if (request.url !== '/chat/completions') return refuse(response, 404, 'Not found')
    const body = (await json(request)) as ProviderRequest['body']
    const { authorization } = request.headers
    const closed = new Promise<boolean>(done => response.on('close', () => done(response.writableEnded)))
    requests.push({ receivedAt: Date.now(), authorization, body, closed })
    const fault = faultIn(body.messages)
    if (fault) return refuse(response, 400, fault)
    const reply = replies.shift() ?? { text: 'OK' }
    if (reply.status) return refuse(response, reply.status, reply.reason ?? `Not with ${authorization} today`)
    await stream(response, reply, requests.length, authorization)
  })
  await new Promise<void>(listening => server.listen(0, '127.0.0.1', listening))
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    /** Those since the script was set. */
    requests,
    script(...next: ScriptedReply[]) {
      replies.splice(0, replies.length, ...next)
      requests.length = 0
    },
    stop() {
      server.closeAllConnections()
      server.close()
    },
  }
}

/** For a reply's `pause`: it lasts until `release` is called. */
export function held() {
  let release = () => {}
  const pause = new Promise<void>(resolve => {
    release = resolve
  })
  return { pause, release }
}

function refuse(response: ServerResponse, status: number, message: string): void {
  response
    .writeHead(status, { 'content-type': 'application/json' })
    .end(JSON.stringify({ error: { message } }))
}

function faultIn(messages: ChatMessage[]): string | undefined {
  let open = new Set<string | undefined>()
  for (const { role, content, tool_calls, tool_call_id } of messages) {
    if (role === 'tool') {
      if (!open.delete(tool_call_id)) return 'A tool message must answer a preceding call'
      continue
    }
    if (open.size) break
    if (tool_calls?.length === 0 || !(content || tool_calls)) return 'A message must have content or calls'
    open = new Set(tool_calls?.map(({ id }) => id))
  }
  return open.size ? 'Every call must be answered' : undefined
}

const inFives = (text: string) => text.match(/.{1,5}/gsu) ?? []

async function stream(
  response: ServerResponse,
  reply: ScriptedReply,
  serial: number,
  authorization?: string,
): Promise<void> {
  const { text = [], calls = [], finish = calls.length ? 'tool_calls' : 'stop' } = reply
  const send = async (delta: object, finish_reason: string | null = null) => {
    const line = Buffer.from(`data: ${JSON.stringify({ choices: [{ index: 0, delta, finish_reason }] })}\n\n`)
    // Inside a character where there is one of several bytes.
    const cut = line.findIndex(byte => byte > 127) + 1 || line.length >> 1
    response.write(line.subarray(0, cut))
    await setImmediate()
    await new Promise(sent => response.write(line.subarray(cut), sent))
  }
  response.writeHead(200, { 'content-type': 'text/event-stream' }).write(': keep-alive\n\n')
  await send({ role: 'assistant', content: null, reasoning_content: 'Thinking aloud' })
  for (const content of Array.isArray(text) ? text : inFives(text)) await send({ content })
  await reply.pause
  for (const piece of interleaved(calls, serial)) await send({ tool_calls: [piece] })
  if (reply.ending === 'cut') return void response.destroy()
  if (reply.ending === 'broken')
    response.write(`event: thread.error\ndata: {"refused": "${authorization}\n\n`)
  if (!reply.ending) await send({}, finish)
  response.end('data: [DONE]\n\n')
}

function interleaved(calls: NonNullable<ScriptedReply['calls']>, serial: number): object[] {
  const perCall = calls.map(([name, args = {}], index) => [
    { index, id: `call_${serial}_${index}`, type: 'function', function: { name, arguments: '' } },
    ...inFives(typeof args === 'string' ? args : JSON.stringify(args)).map(piece => ({
      index,
      function: { arguments: piece },
    })),
  ])
  const longest = Math.max(0, ...perCall.map(({ length }) => length))
  return Array.from({ length: longest }, (_, step) => perCall.flatMap(pieces => pieces[step] ?? [])).flat()
}

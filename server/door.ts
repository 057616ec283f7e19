import websocket from '@fastify/websocket'
import Fastify, { type FastifyInstance, type FastifyReply, type FastifyRequest } from 'fastify'
import * as v from 'valibot'

/** A failure whose text is meant for the user. Anything else thrown in a route is our own fault and stays in the log. */
export class Refusal extends Error {
  readonly status: number

  /** @param status HTTP status. 200 is for a request in good order whose design can't be computed. */
  constructor(message: string, status = 400) {
    super(message)
    this.status = status
  }
}

/** Checks a record from outside; the refusal names the value that is wrong. */
export function checked<Schema extends v.GenericSchema>(
  schema: Schema,
  record: unknown,
): v.InferOutput<Schema> {
  const result = v.safeParse(schema, record, { abortPipeEarly: true })
  if (result.success) return result.output
  const issue = result.issues[0]
  const path = v.getDotPath(issue)
  throw new Refusal(path ? `${path}: ${issue.message}` : issue.message)
}

const LOOPBACK = new Set(['127.0.0.1', 'localhost', '[::1]'])

/** Throws unless the request names this machine as its host: another name means a page elsewhere that resolves to us. */
function checkHost(request: FastifyRequest): void {
  const host = request.headers.host ?? ''
  if (!LOOPBACK.has(host.replace(/:\d+$/, ''))) throw new Refusal('This host name is not served here.', 403)
}

/** Changes and sockets come from the workstation's own page only; a browser always says where they come from. */
function checkOrigin(request: FastifyRequest): void {
  const changes = request.method !== 'GET' && request.method !== 'HEAD'
  const isSocket = request.headers.upgrade !== undefined
  if ((changes || isSocket) && request.headers.origin !== `http://${request.headers.host}`) {
    throw new Refusal("Only the workstation's own page may do this.", 403)
  }
}

/**
 * No outside source for scripts, styles or fonts. Inline styles stay: drawings and dialogs place things with them.
 * `releases` is the origin of the update check's release-information service.
 */
function contentPolicy(releases: string | undefined): string {
  return [
    "default-src 'self'",
    "script-src 'self'",
    "style-src 'self' 'unsafe-inline'",
    "font-src 'self'",
    `connect-src 'self' blob: data:${releases ? ` ${releases}` : ''}`,
    "img-src 'self' data: blob:",
    "media-src 'self' blob:",
    "worker-src 'self' blob:",
    "object-src 'none'",
    "base-uri 'none'",
    "frame-ancestors 'none'",
  ].join('; ')
}

export interface DoorOptions {
  releaseServiceOrigin?: string
}

/** The server's door: who may ask, how large a question may be, and what a failure looks like. */
export async function openDoor(options: DoorOptions = {}): Promise<FastifyInstance> {
  const app = Fastify({ bodyLimit: 8 * 1024 * 1024, logger: false, forceCloseConnections: true })
  const policy = contentPolicy(options.releaseServiceOrigin)

  app.addHook('onRequest', async (request, reply) => {
    reply.header('content-security-policy', policy)
    reply.header('x-content-type-options', 'nosniff')
    reply.header('referrer-policy', 'no-referrer')
    checkHost(request)
    checkOrigin(request)
  })
  app.setErrorHandler((error: Error & { status?: number; statusCode?: number }, _request, reply) =>
    refuse(reply, error),
  )
  app.setNotFoundHandler((request, reply) =>
    refuse(reply, new Refusal(`There is nothing at ${request.method} ${request.url.split('?')[0]}.`, 404)),
  )
  await app.register(websocket)
  return app
}

function refuse(reply: FastifyReply, error: Error & { statusCode?: number }) {
  if (error instanceof Refusal)
    return reply.status(error.status).send({ success: false, error: error.message })
  // The HTTP library's own refusals (broken JSON, a body too large) carry a status below 500 and a plain text.
  if (error.statusCode && error.statusCode < 500) {
    return reply.status(error.statusCode).send({ success: false, error: error.message })
  }
  console.error('[Design server]', error)
  return reply.status(500).send({ success: false, error: 'The design server failed on this request.' })
}

import websocket from '@fastify/websocket'
import Fastify, { type FastifyInstance, type FastifyReply, type FastifyRequest } from 'fastify'
import { answerInLanguage } from './language'
import { Refusal } from './refusal'

const LOOPBACK = new Set(['127.0.0.1', 'localhost', '[::1]'])
/** Bytes of a request's body or of one message on a socket. */
const LARGEST_QUESTION = 8 * 1024 * 1024

/** Throws unless the request names this machine as its host: another name means a page elsewhere that resolves to us. */
function checkHost(request: FastifyRequest): void {
  const host = request.headers.host ?? ''
  if (!LOOPBACK.has(host.replace(/:\d+$/, ''))) throw new Refusal('This host name is not served here.', 403)
}

/**
 * Changes and sockets are taken from no other page than the workstation's. A browser always says which page asks;
 * without an origin it is a program of this machine's user.
 */
function checkOrigin({ method, headers }: FastifyRequest): void {
  const changes = method !== 'GET' && method !== 'HEAD'
  const isSocket = headers.upgrade !== undefined
  const isForeign = headers.origin !== undefined && headers.origin !== `http://${headers.host}`
  if ((changes || isSocket) && isForeign) {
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

interface DoorOptions {
  releaseServiceOrigin?: string
}

/** The server's door: who may ask, how large a question may be, and what a failure looks like. */
export async function openDoor(options: DoorOptions = {}): Promise<FastifyInstance> {
  const app = Fastify({
    bodyLimit: LARGEST_QUESTION,
    logger: false,
    forceCloseConnections: true,
    // An address that can't be decoded fails before any route or hook.
    frameworkErrors: (error, _request, reply) => refuse(reply, error),
  })
  const policy = contentPolicy(options.releaseServiceOrigin)

  // Before our own hook: the plugin closes the connection of a refused socket only when it has seen it first.
  await app.register(websocket, { options: { maxPayload: LARGEST_QUESTION } })
  const socketRoutes = new Set<string | undefined>()
  app.addHook('onRoute', route => {
    if (route.websocket) socketRoutes.add(route.url)
  })
  app.addHook('onRequest', async (request, reply) => {
    reply.header('content-security-policy', policy)
    reply.header('x-content-type-options', 'nosniff')
    reply.header('referrer-policy', 'no-referrer')
    checkHost(request)
    checkOrigin(request)
    // Left to the plugin, a socket to any other route, such as the static files', would open before it closes.
    if (request.ws && !socketRoutes.has(request.routeOptions.url)) throw nothingThere(request)
  })
  answerInLanguage(app)
  app.setErrorHandler((error: Failure, _request, reply) => refuse(reply, error))
  app.setNotFoundHandler((request, reply) => refuse(reply, nothingThere(request)))
  return app
}

const nothingThere = ({ method, url }: FastifyRequest) =>
  new Refusal(`There is nothing at ${method} ${url.split('?')[0]}.`, 404)

type Failure = Error & { statusCode?: number }

function refuse(reply: FastifyReply, error: Failure): void {
  // The HTTP library's own refusals (broken JSON, a body too large) carry a status below 500 and a plain text.
  const status = error instanceof Refusal ? error.status : (error.statusCode ?? 500)
  const isOurFault = status >= 500 && !(error instanceof Refusal)
  if (isOurFault) console.error('[Design server]', error)
  const text = isOurFault ? 'The design server failed on this request.' : error.message
  reply.status(status).send({ success: false, error: text })
}

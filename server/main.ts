/*
 * Puts the workstation's server together and starts it. The settings come first, since a wrong one
 * ends the process before anything opens. `openDoor` must have finished before the routes go in:
 * its `onRoute` hook sees only routes added later, and a socket route that it missed would be
 * refused with 404.
 */
import type { AddressInfo } from 'node:net'
import serveStatic from '@fastify/static'
import { acousticsRoutes } from './acoustics/acoustics-routes'
import { AiKey } from './ai-key'
import { assistantRoutes } from './assistant/assistant-routes'
import { bomRoutes } from './bom/bom-routes'
import { cadRoutes } from './cad/cad-routes'
import { openDoor } from './door'
import { commandSettings } from './settings'
import { settingsRoutes } from './settings-routes'
import { vizRoutes } from './viz/viz-routes'

const settings = commandSettings()
const app = await openDoor({
  releaseServiceOrigin: settings.releaseService && new URL(settings.releaseService).origin,
})

const aiKey = new AiKey(settings)
settingsRoutes(app, aiKey, settings)
assistantRoutes(app, aiKey, settings.aiProvider)
acousticsRoutes(app)
cadRoutes(app)
vizRoutes(app, settings)
bomRoutes(app)
await app.register(serveStatic, {
  root: settings.window,
  // Built files carry their content's hash in their name; the page itself is asked for anew each time.
  immutable: true,
  maxAge: '1y',
  setHeaders: (reply, path) => {
    if (!path.includes('/assets/')) reply.header('cache-control', 'no-cache')
  },
})

try {
  await app.listen({ host: '127.0.0.1', port: settings.port })
} catch (error) {
  // Only this failure is told in one plain line; another is printed whole.
  const taken = (error as NodeJS.ErrnoException).code === 'EADDRINUSE'
  console.error(taken ? `Port ${settings.port} is in use.` : error)
  process.exit(1)
}
// With PORT=0 the system has chosen the port.
const { port } = app.server.address() as AddressInfo
console.log(`Quorsel Studio: http://127.0.0.1:${port}/`)
// A second signal of the same kind finds no handler left and ends the process at once, even while
// the close is still waiting.
for (const signal of ['SIGINT', 'SIGTERM'] as const)
  process.once(signal, () => app.close().then(() => process.exit()))

import type { AddressInfo } from 'node:net'
import { openDoor } from '../../server/door'
import type { Settings } from '../../server/settings'
import { vizRoutes } from '../../server/viz/viz-routes'

/** The design server's door and bridge, in this process. */
export async function startBridge(settings: Pick<Settings, 'vizDevice' | 'vizSecret'>) {
  const app = await openDoor()
  vizRoutes(app, settings)
  // The static files' route answers every path in this way.
  app.get('/*', async () => 'a file')
  await app.listen({ host: '127.0.0.1', port: 0 })
  return { app, wsUrl: `ws://127.0.0.1:${(app.server.address() as AddressInfo).port}/viz-bridge` }
}

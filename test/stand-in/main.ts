// npm run stand-in: a controller to try Live Control with. It reads the same two settings as the workstation.
import { commandSettings } from '../../server/settings'
import { startStandIn } from './controller'

const { vizDevice, vizSecret } = commandSettings()
if (!vizDevice || !vizSecret) {
  console.error('Set QUORSEL_VIZ_DEVICE (such as 127.0.0.1:8440) and QUORSEL_VIZ_SECRET, as for npm start.')
  process.exit(1)
}
try {
  const { port } = await startStandIn(vizSecret, vizDevice.port)
  console.log(`Stand-in controller: 127.0.0.1:${port}`)
} catch (error) {
  const isTaken = (error as NodeJS.ErrnoException).code === 'EADDRINUSE'
  console.error(
    isTaken ? `Port ${vizDevice.port} is in use: a stand-in controller may be running already.` : error,
  )
  process.exit(1)
}

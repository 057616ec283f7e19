// npm run stand-in: a controller to try Live Control with. It reads the same two settings as the workstation.
import { settingsFrom } from '../../server/settings'
import { startStandIn } from './controller'

const { vizDevice, vizSecret } = settingsFrom(process.env)
if (!vizDevice || !vizSecret) {
  console.error('Set QUORSEL_VIZ_DEVICE (such as 127.0.0.1:8440) and QUORSEL_VIZ_SECRET, as for npm start.')
  process.exit(1)
}
const { port } = await startStandIn(vizSecret, vizDevice.port)
console.log(`Stand-in controller: 127.0.0.1:${port}`)

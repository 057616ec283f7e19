import { startStandIn } from '../stand-in/controller'
import { startDesignServer } from './workstation'

/** A design server of its own, with a stand-in for the DSP controller behind it. */
export async function startWithController() {
  const secret = 'twenty-eight characters long'
  const device = await startStandIn(secret)
  const server = await startDesignServer({
    QUORSEL_VIZ_DEVICE: `127.0.0.1:${device.port}`,
    QUORSEL_VIZ_SECRET: secret,
  })
  const stop = () => Promise.all([server.stop(), device.close()])
  return { device, address: server.address, stop }
}

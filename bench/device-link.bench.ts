import { crc32 } from 'node:zlib'
import { WebSocket } from 'ws'
import { RealTransportAdapter } from '../app/livecontrol/transport/real-transport'
import { FrameReader } from '../app/livecontrol/viz/frame-reader'
import { startBridge } from '../test/stand-in/bridged'
import { METER, startStandIn } from '../test/stand-in/controller'
import { meterData, pack } from '../test/stand-in/wire'
import { measure } from './measure'

const MEGABYTE = 2 ** 20
/**
 * `Buffer.alloc` repeats the packed frame until the megabyte is full, so the last frame may be cut
 * short.
 */
const meters = Buffer.alloc(MEGABYTE, pack({ type: METER, id: 0, payload: meterData(1, 0) }))
const noise = Uint8Array.from({ length: MEGABYTE }, () => Math.random() * 256)

measure("reference: Node's own CRC over a megabyte", () => crc32(meters))
measure('frame reader, a megabyte of meter frames (under 30 ms)', () => new FrameReader().push(meters))
// Doubling sizes show how the time grows: about twice as long per step is linear, four times is
// quadratic.
for (const share of [0.25, 0.5, 1]) {
  measure(`frame reader, ${share} MB of noise`, () =>
    new FrameReader().push(noise.subarray(0, share * MEGABYTE)),
  )
}

// Node 20 has no WebSocket of its own.
Object.assign(globalThis, { WebSocket })
const device = await startStandIn('secret')
const { app, wsUrl } = await startBridge({ vizDevice: { host: '127.0.0.1', port: device.port } })
const transport = new RealTransportAdapter({ wsUrl, role: 'FACTORY', secret: 'secret' })
await transport.connect()
const WRITES = 2000
const start = performance.now()
// Each write waits for the one before, so the mean is a full round trip and not a throughput.
for (let i = 0; i < WRITES; i++) await transport.writeDelay(0, { delayMs: i / 100 })
const mean = (performance.now() - start) / WRITES
console.log(
  `${'a write through the bridge, acknowledged, mean (under 3 ms)'.padEnd(64)} ${mean.toFixed(3)} ms`,
)
transport.disconnect()
await Promise.all([app.close(), device.close()])

import type { Socket } from 'node:net'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import * as v from 'valibot'
import { checked, Refusal } from '../refusal'
import type { Settings } from '../settings'
import { bridge, reachDevice } from './bridge'

const EmptyRecord = v.object({}, 'The request should be an empty record.')

/** The way to the DSP controller, and the secret with which the window proves its role there. */
export function vizRoutes(
  app: FastifyInstance,
  { vizDevice, vizSecret }: Pick<Settings, 'vizDevice' | 'vizSecret'>,
): void {
  app.post('/api/viz/secret', async (request, reply) => {
    reply.header('cache-control', 'no-store')
    checked(EmptyRecord, request.body)
    const missing = [!vizDevice && 'QUORSEL_VIZ_DEVICE', !vizSecret && 'QUORSEL_VIZ_SECRET'].filter(Boolean)
    if (missing.length > 0) {
      throw new Refusal(
        {
          id: `Jalankan workstation dengan ${missing.join(' dan ')} terisi.`,
          en: `Start the workstation with ${missing.join(' and ')} set.`,
        },
        200,
      )
    }
    return { success: true, secret: vizSecret }
  })

  // The device comes first: a socket that opened only to close would reset the client's back-off each time.
  const devices = new WeakMap<FastifyRequest, Socket>()
  const preHandler = async (request: FastifyRequest) => {
    if (!request.ws) return
    if (!vizDevice) throw new Refusal('QUORSEL_VIZ_DEVICE is not set.', 503)
    devices.set(request, await reachDevice(vizDevice, request.raw.socket))
  }
  app.get('/viz-bridge', { websocket: true, preHandler }, (window, request) =>
    bridge(window, devices.get(request)!),
  )
}

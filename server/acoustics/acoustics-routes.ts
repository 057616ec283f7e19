import type { FastifyInstance } from 'fastify'
import { type SimulateReply, SimulateRequest } from '../../contract/simulation'
import { checked } from '../refusal'
import { simulate } from './simulate'

export function acousticsRoutes(app: FastifyInstance): void {
  app.post(
    '/api/simulate',
    async (request): Promise<SimulateReply> => ({
      success: true,
      data: simulate(checked(SimulateRequest, request.body)),
    }),
  )
}

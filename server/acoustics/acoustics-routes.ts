/*
 * Registers three POST routes that check the body before anything is computed from it. The
 * handlers build the successful reply only: what a check or a calculation throws goes to Fastify's
 * error handling, so the app that is passed in decides how a refusal looks.
 */
import type { FastifyInstance } from 'fastify'
import {
  type MultiwayReply,
  MultiwayRequest,
  type SweepReply,
  SweepRequest,
} from '../../contract/multiway-request'
import { type SimulateReply, SimulateRequest } from '../../contract/simulation'
import { checked } from '../refusal'
import { checkedWithGroups } from './multiway/checked-groups'
import { simulateMultiway } from './multiway/simulate-multiway'
import { sweepDelay } from './multiway/sweep-delay'
import { simulate } from './simulate'

/**
 * Call it before the app is ready or listening, since Fastify takes no routes after that.
 */
export function acousticsRoutes(app: FastifyInstance): void {
  app.post(
    '/api/simulate',
    async (request): Promise<SimulateReply> => ({
      success: true,
      data: simulate(checked(SimulateRequest, request.body)),
    }),
  )
  app.post(
    '/api/simulate-multiway',
    async (request): Promise<MultiwayReply> => ({
      success: true,
      data: simulateMultiway(checkedWithGroups(MultiwayRequest, request.body)),
    }),
  )
  app.post(
    '/api/sweep-multiway-delay',
    async (request): Promise<SweepReply> => ({
      success: true,
      data: sweepDelay(checkedWithGroups(SweepRequest, request.body)),
    }),
  )
}

/*
 * Posts a cabinet request through `checked` and answers with the bill of materials computed from
 * the result.
 */
import type { FastifyInstance } from 'fastify'
import { BomRequest } from '../../contract/bom'
import { checked } from '../refusal'
import { billOfMaterials } from './bill-of-materials'

export function bomRoutes(app: FastifyInstance): void {
  app.post('/api/bom', async request => billOfMaterials(checked(BomRequest, request.body)))
}

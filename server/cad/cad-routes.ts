/*
 * Registers the HTTP routes that turn cabinet figures, duct paths and inner partitions into
 * drawings and cut lists. Each handler passes its input through `checked`, hands the result to the
 * geometry and drawing functions, and sends what they return; nothing is kept between requests.
 * Shell drawings take their figures from the query, the others from a posted body. A `Refusal`
 * leaves the handler as a failed request, except in the duct cut list, which reports it in a
 * normal reply.
 */
import type { FastifyInstance, FastifyReply } from 'fastify'
import { InternalPanelsRequest, type NetworkPanelsReply, NetworkPanelsRequest } from '../../contract/cad'
import { PresentationRequest } from '../../contract/presentation'
import { type ShellFigures, ShellPanelsQuery, ViewQuery } from '../../contract/shell-request'
import { wallOutlines } from '../../core/geometry/shell/views'
import { checked, Refusal } from '../refusal'
import { cavityOf } from './cavity'
import { ductCutList, ductSheet } from './duct-cut-list'
import { ductWalls } from './duct-walls'
import { panelSheet } from './panel-sheet'
import { partitionPanel } from './partition-panel'
import { presentationSheet } from './presentation/presentation-sheet'
import { jointedPanels } from './shell/jointed-panels'
import { requestedShell } from './shell/requested-shell'
import { wallsAsDxf, wallsAsSvg } from './shell/wall-drawing'

/** Overlays, cut lists and DXF files. */
export function cadRoutes(app: FastifyInstance): void {
  app.get('/api/cad/svg', async (request, reply) => {
    const query = checked(ViewQuery, request.query)
    return reply.type('image/svg+xml').send(wallsAsSvg(wallOutlines(requestedShell(query), query.view)))
  })

  app.get('/api/cad/dxf', async (request, reply) => {
    const query = checked(ViewQuery, request.query)
    const outlines = wallOutlines(requestedShell(query), query.view)
    return drawing(reply, `quorsel_${query.view}_${sizeInName(query)}.dxf`, wallsAsDxf(outlines))
  })

  app.get('/api/cad/shell-panels-dxf', async (request, reply) => {
    const query = checked(ShellPanelsQuery, request.query)
    const panels = jointedPanels(requestedShell(query), query.joint)
    return drawing(reply, `quorsel_shell_panels_${sizeInName(query)}_${query.joint}.dxf`, panelSheet(panels))
  })

  app.post('/api/cad/presentation/sheet', async (request, reply) => {
    const sheet = presentationSheet(checked(PresentationRequest, request.body))
    return reply.type('image/svg+xml; charset=utf-8').send(sheet)
  })

  app.post('/api/cad/network-panels', async (request): Promise<NetworkPanelsReply> => {
    // This stays outside the `try`: a body that breaks the contract is a failed request even here.
    const { internal, internalW } = checked(NetworkPanelsRequest, request.body)
    try {
      return { success: true, panels: ductCutList(ductWalls(internal.segments, internalW), internalW) }
    } catch (error) {
      // The window asks while somebody is typing; a half-typed duct is no failed request.
      if (error instanceof Refusal) return { success: false, error: error.message }
      // Anything but a refusal is a real fault and must not reach the window as a message about
      // the duct.
      throw error
    }
  })

  app.post('/api/cad/network-panels-dxf', async (request, reply) => {
    const { internal, internalW } = checked(NetworkPanelsRequest, request.body)
    const panels = ductSheet(ductWalls(internal.segments, internalW), internalW)
    // A path of chambers alone gets this far with an empty sheet, for which the cut list above
    // simply returns no panels.
    if (!panels.length) {
      throw new Refusal({
        id: 'Jalur ini tanpa duct, jadi tidak ada panel untuk dipotong.',
        en: 'The path has no duct, so there is no panel to cut.',
      })
    }
    return drawing(reply, 'quorsel_network_panels.dxf', panelSheet(panels))
  })

  app.post('/api/cad/internal-panels-dxf', async (request, reply) => {
    const design = checked(InternalPanelsRequest, request.body)
    // Checked first, because an empty list would otherwise produce a drawing without panels.
    if (!design.elements.length) {
      throw new Refusal({
        id: 'Tidak ada brace atau shelf di Designer untuk dipotong.',
        en: 'The designer has no brace or shelf to cut.',
      })
    }
    const cavity = cavityOf(design)
    // The whole design goes along, because a panel's labels can depend on the others: a half-width
    // brace closes the box only beside a divider.
    const panels = design.elements.map(partition => partitionPanel(partition, cavity, design))
    return drawing(reply, 'quorsel_internal_panels.dxf', panelSheet(panels))
  })
}

/**
 * Rounded to whole millimetres, so 350.4 × 600 × 400 becomes "350x600x400", and nearly equal
 * cabinets share a name.
 */
const sizeInName = ({ W, H, D }: ShellFigures) => [W, H, D].map(Math.round).join('x')

/**
 * The name is put between quotes as it is, so it must not contain a quote itself.
 */
const drawing = (reply: FastifyReply, name: string, dxf: string) =>
  reply.type('image/vnd.dxf').header('content-disposition', `attachment; filename="${name}"`).send(dxf)

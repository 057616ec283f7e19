import { page, publish } from '../../shell/page'
import { reach } from '../../shell/server/design-server'
import { newestRequest } from '../../shell/server/newest-request'
import { retryAfterOutage } from '../../shell/server/outage'
import { asQuery, shellFigures } from './shell-query'

const SVG_LAYER_IDS = {
  plan: 'designPlanSvg',
  front: 'designFrontSvg',
  side: 'designSideSvg',
  back: 'designBackSvg',
}

/** Each view has its own newest request. */
const overlays = new Map(
  Object.entries(SVG_LAYER_IDS).map(([view, id]) => [view, { id, newest: newestRequest() }]),
)

/**
 * Lays a view's layer over the box that its canvas has drawn (layout pixels from the panel's corner) and fills it
 * with the server's drawing of the walls. When that fails the layer keeps what it had and is marked `data-failed`,
 * so that a caller who skips unchanged repaints knows to ask again.
 */
function positionSVGLayer(view: string, left: number, top: number, width: number, height: number): void {
  const overlay = overlays.get(view)
  const layer = overlay && document.getElementById(overlay.id)
  if (!layer) return
  layer.style.left = `${left}px`
  layer.style.top = `${top}px`
  layer.style.width = `${Math.max(1, width)}px`
  layer.style.height = `${Math.max(1, height)}px`
  delete layer.dataset.failed
  // An overtaken request is left to end by itself: aborting it would cost the connection in every frame of a drag.
  overlay
    .newest(() => wallDrawing(view))
    .then(
      drawing => drawing && layer.replaceChildren(drawing),
      () => {
        layer.toggleAttribute('data-failed', true)
        retryAfterOutage(repaintSheets)
      },
    )
}

const repaintSheets = () => page.redrawAllViews?.()

async function wallDrawing(view: string): Promise<SVGSVGElement> {
  const reply = await reach(`/cad/svg?${asQuery({ view, ...shellFigures() })}`)
  const drawing =
    reply.ok && new DOMParser().parseFromString(await reply.text(), 'text/html').querySelector('svg')
  if (!drawing) throw new Error('The design server sent no drawing.')
  drawing.setAttribute('preserveAspectRatio', 'none')
  drawing.setAttribute('width', '100%')
  drawing.setAttribute('height', '100%')
  return drawing
}

const published = publish({ positionSVGLayer })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

import { coarsePointer } from '../../display/coarse-pointer'
import { webglOn } from '../../display/webgl'

/**
 * The viewport's canvas with its drawing context, or null when the page has no viewport or the machine no 3-D
 * renderer. Known before the 3-D library has arrived, because without it the workspace publishes no interface.
 */
export const viewportCanvas = createViewportCanvas()

function createViewportCanvas() {
  const viewport = document.getElementById('a3d-vp')
  if (!viewport) return null
  const canvas = document.createElement('canvas')
  viewport.prepend(canvas)
  const context = webglOn(canvas, { antialias: !coarsePointer })
  if (!context) return null
  // Until the venue is drawn: every frame of the page would wait for the graphics card to hand over an empty picture.
  canvas.hidden = true
  return { viewport, canvas, context }
}

import { rect } from '../../../core/geometry/rect'
import type { Pen } from '../../display/ink'
import { withLabelsApart } from '../../display/text/label-layer'

/** A drawing of a fixed size in px, which reads the design afresh whenever it is drawn. */
export interface Picture {
  width: number
  height: number
  draw(ctx: Pen): void
}

/** Clears the canvas and draws the picture, with `density` pixels for each of its own. */
export function drawPicture(canvas: HTMLCanvasElement, picture: Picture, density: number): void {
  canvas.width = picture.width * density
  canvas.height = picture.height * density
  const ctx = canvas.getContext('2d')!
  ctx.scale(density, density)
  withLabelsApart(ctx, rect(0, 0, picture.width, picture.height), () => picture.draw(ctx))
}

/** Draws on the page's canvas of this id, and once more if a face was still on its way. False without the canvas. */
export function showPicture(canvasId: string, picture: Picture): boolean {
  const canvas = document.getElementById(canvasId)
  if (!(canvas instanceof HTMLCanvasElement)) return false
  const draw = () => drawPicture(canvas, picture, devicePixelRatio > 1 ? 2 : 1)
  draw()
  if (document.fonts.status === 'loading') document.fonts.ready.then(draw)
  return true
}

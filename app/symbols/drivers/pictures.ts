import frontAddress from '../assets/driver_front.png'
import sideAddress from '../assets/driver_side.png'

// Rendered from the drawings of the same names beside them.

function picture(address: string, width: number, height: number) {
  const image = new Image()
  image.src = address
  return {
    heightPerWidth: height / width,
    /** False, and nothing drawn, until the picture has loaded. */
    draw(ctx: CanvasRenderingContext2D, x: number, y: number, w: number, h: number): boolean {
      if (!image.complete || !image.naturalWidth) return false
      ctx.imageSmoothingQuality = 'high'
      ctx.drawImage(image, x, y, w, h)
      return true
    },
  }
}

/** The basket seen from the front: a round frame, cut flat above and below. */
export const DRIVER_FRONT_IMG = picture(frontAddress, 560, 500)

/** From the flange, which is the top edge, down to the magnet. */
export const DRIVER_SIDE_IMG = picture(sideAddress, 1846, 1069)

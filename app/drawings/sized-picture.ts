import { emptySize } from '../design/box-dims'
import { write } from './pen/lettering'
import type { Picture } from './pen/picture'

/** Says which of the cabinet's sizes is missing, in place of a drawing that would show another cabinet's. */
export const onceSized = (picture: Picture): Picture => ({
  ...picture,
  draw(ctx) {
    const missing = emptySize()
    if (!missing) return picture.draw(ctx)
    const { width, height } = picture
    write(ctx, missing, width / 2, height / 2, {
      size: width / 32,
      color: '#888',
      align: 'center',
      room: 0.9 * width,
    })
  },
})

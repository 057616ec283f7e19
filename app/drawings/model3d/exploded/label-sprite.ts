import { CanvasTexture, Sprite, SpriteMaterial, SRGBColorSpace } from 'three'
import { keep } from '../../../display/disposal'
import { KEPT_PICTURE } from '../../../display/surface'
import { fontScale } from '../../../shell/theme'
import { write } from '../../pen/lettering'
import { GRID_ORDER } from '../floor-grid'

/** Seven labels in three text sizes at most, so they are kept and a slider's step uploads nothing. */
const materials = new Map<string, SpriteMaterial>()

function lettered(text: string, color: string): SpriteMaterial {
  const canvas = Object.assign(document.createElement('canvas'), { width: 320, height: 72 })
  const style = { size: 30, color, bold: true, align: 'center', rim: '#f4f1e8', room: 312 } as const
  const ctx = canvas.getContext('2d', KEPT_PICTURE)!
  // Wholly clear pixels count as black, and would soil the rim when the label is shown small.
  ctx.fillStyle = '#ffffff01'
  ctx.fillRect(0, 0, canvas.width, canvas.height)
  write(ctx, text, 160, 47, style)
  const map = Object.assign(new CanvasTexture(canvas), { colorSpace: SRGBColorSpace })
  return keep(new SpriteMaterial({ map, depthTest: false }))
}

/** A text that faces the camera and is drawn over everything. */
export function makeLabelSprite(text: string, color = '#1a1a1a'): Sprite {
  const key = `${text} ${color} ${fontScale()}`
  if (!materials.has(key)) materials.set(key, lettered(text, color))
  const sprite = new Sprite(materials.get(key))
  keep(sprite.geometry)
  sprite.scale.set(16, 3.6, 1)
  sprite.renderOrder = GRID_ORDER + 1
  return sprite
}

/*
 * Holds the materials that cabinets are drawn with: outlines, grille, drivers, selection and the
 * ring on the floor. Most are made once on loading and shared; the see-through box materials are
 * made on first use and kept in a map.
 */
import { Color, DoubleSide, MeshBasicMaterial, type MeshLambertMaterial } from 'three'
import { keep } from '../../../display/disposal'
import type { LoudspeakerModel } from '../../model/loudspeakers/loudspeaker-model'
import { themeColour } from './inks'
import { lineLook } from './lines'
import { bodyLook } from './lit-looks'

const mark = themeColour('mark')

export const OUTLINE = lineLook(mark, { opacity: 0.4 })
export const MUTED_OUTLINE = lineLook(mark, { opacity: 0.15 })
export const SELECTED_OUTLINE = lineLook(mark, { onTop: true, width: 1.6 })

export const GRILLE = bodyLook({ color: '#14161d' })
export const DRIVER = bodyLook({ color: '#05060a' })

const selectedBox = (opacity: number) =>
  bodyLook({ color: '#00e5ff', emissive: '#007b8c', emissiveIntensity: 0.9, opacity })
export const SELECTED = selectedBox(1)
export const SELECTED_MUTED = selectedBox(0.45)

/** On the floor under a selected cabinet. */
export const RING = keep(
  new MeshBasicMaterial({
    side: DoubleSide,
    forceSinglePass: true,
    transparent: true,
    opacity: 0.95,
    depthTest: false,
  }),
)
// Assigned afterwards because the constructor would copy the colour. This way ring and `mark` are
// one object, and a change to it shows in both.
RING.color = mark

const boxLooks = new Map<string, MeshLambertMaterial>()

/** See-through, so that the outlines carry the shape and the colour tells the models apart. */
export function boxLook({ color }: LoudspeakerModel, isMuted: boolean, isSelected: boolean) {
  // Models of the same colour share their materials, at most four per colour.
  const key = `${color} ${isMuted} ${isSelected}`
  let look = boxLooks.get(key)
  if (!look) {
    look = bodyLook({ color, opacity: isMuted ? 0.18 : 0.42 })
    if (isSelected) look.emissive = new Color(color).multiplyScalar(0.45)
    boxLooks.set(key, look)
  }
  return look
}

// Each kind of material is a shader that the graphics driver compiles before the first picture, some 50 ms apiece.
// So all that is lit has one of two kinds; colours and opacities cost nothing.
import { DoubleSide, MeshLambertMaterial, type MeshLambertMaterialParameters } from 'three'
import { keep } from '../../../display/disposal'

/** For shapes that are drawn with `repeated`. A solid one counts as see-through too, so give it its drawing order. */
export const bodyLook = (look: MeshLambertMaterialParameters) =>
  keep(new MeshLambertMaterial({ ...look, transparent: true }))

/** For shapes that are drawn with `placed`: seen from both sides, and hiding nothing. */
export const veilLook = (look: MeshLambertMaterialParameters) =>
  keep(
    new MeshLambertMaterial({
      ...look,
      transparent: true,
      side: DoubleSide,
      forceSinglePass: true,
      depthWrite: false,
    }),
  )

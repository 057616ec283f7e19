import { AmbientLight, Color, Fog, GridHelper, Mesh, PlaneGeometry, Scene, ShadowMaterial } from 'three'
import { keyLight, lightFrom } from '../lights'

/** The white room in which the cabinet stands. */
export function studio(): Scene {
  const scene = new Scene()
  scene.background = new Color(0xffffff)
  scene.fog = new Fog(0xffffff, 80, 300)
  const floor = new Mesh(new PlaneGeometry(400, 400), new ShadowMaterial({ opacity: 0.18 }))
  floor.translateY(-0.15).rotateX(-Math.PI / 2)
  floor.receiveShadow = true
  // Before the translucent walls, through which it is seen.
  floor.renderOrder = -3
  const grid = new GridHelper(200, 20, 0xc8ccd4, 0xe4e6ea).translateY(-0.1)
  // Drawn first and hiding nothing: seen from below the floor, its lines would cross the cabinet.
  grid.renderOrder = -3
  grid.material.depthWrite = false
  return scene.add(
    new AmbientLight(0xffffff, 1),
    // The pale dome around the room. Every surface is rough, so its light is all that it adds; a baked map of
    // reflections would take longer than all the rest of the first frame.
    new AmbientLight(0xf4f4f0, 2.4),
    keyLight([80, 120, 80], 1.6, 55),
    lightFrom([-60, 20, -60], 0xcfd8e8, 0.6),
    lightFrom([0, -40, -80], 0xffffff, 0.5),
    grid,
    floor,
  )
}

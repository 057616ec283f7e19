/*
 * Builds a new scene with each call, whose fog and background share one white, so that distant
 * things fade into the backdrop, and whose floor shows only the shadows cast on it.
 */
import { AmbientLight, Color, Fog, Mesh, PlaneGeometry, Scene, ShadowMaterial } from 'three'
import { floorGrid } from '../floor-grid'
import { keyLight, lightFrom } from '../lights'
import { reflections } from './reflections'

/** The white room in which the cabinet stands. */
export function studio(): Scene {
  const scene = new Scene()
  scene.background = new Color(0xffffff)
  scene.environment = reflections()
  scene.fog = new Fog(0xffffff, 80, 300)
  const floor = new Mesh(
    new PlaneGeometry(400, 400),
    new ShadowMaterial({ opacity: 0.18, depthWrite: false }),
  )
  // The shift has to come before the turn: translateY follows the mesh's own axis, which points
  // along −z once the plane lies flat.
  floor.translateY(-0.15).rotateX(-Math.PI / 2)
  floor.receiveShadow = true
  // Before the translucent walls, through which it is seen.
  floor.renderOrder = -3
  return scene.add(
    new AmbientLight(0xffffff, 1),
    keyLight([80, 120, 80], 1.6, 55),
    lightFrom([-60, 20, -60], 0xcfd8e8, 0.6),
    lightFrom([0, -40, -80], 0xffffff, 0.5),
    floorGrid(-0.1, 0xc8ccd4, 0xe4e6ea),
    floor,
  )
}

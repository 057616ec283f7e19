import {
  AmbientLight,
  BackSide,
  Color,
  Fog,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  PMREMGenerator,
  Scene,
  ShadowMaterial,
  SphereGeometry,
  type Texture,
  type WebGLRenderer,
} from 'three'
import { clearGroupResources } from '../../../display/disposal'
import { floorGrid } from '../floor-grid'
import { keyLight, lightFrom } from '../lights'

/** The white room in which the cabinet stands. */
export function studio(): Scene {
  const scene = new Scene()
  scene.background = new Color(0xffffff)
  scene.fog = new Fog(0xffffff, 80, 300)
  const floor = new Mesh(
    new PlaneGeometry(400, 400),
    new ShadowMaterial({ opacity: 0.18, depthWrite: false }),
  )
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

/** What the surfaces mirror: a pale dome with a soft box overhead. */
export function bakeReflections(renderer: WebGLRenderer): Texture {
  const dome = new Mesh(
    new SphereGeometry(50, 16, 16),
    new MeshBasicMaterial({ color: 0xf4f4f0, side: BackSide }),
  )
  const softBox = new Mesh(new PlaneGeometry(30, 30), new MeshBasicMaterial({ color: 0xffffff }))
  const room = new Scene().add(dome, softBox.translateY(35).rotateX(Math.PI / 2))
  const oven = new PMREMGenerator(renderer)
  // Every surface is rough, so a small map does, and bakes in a fraction of the time.
  const { texture } = oven.fromScene(room, 0.04, 0.1, 100, { size: 16 })
  oven.dispose()
  clearGroupResources(room)
  return texture
}

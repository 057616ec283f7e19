import {
  BufferAttribute,
  BufferGeometry,
  Color,
  DoubleSide,
  Group,
  MeshBasicMaterial,
  Points,
  PointsMaterial,
  SRGBColorSpace,
} from 'three'
import { clearGroupResources, keep } from '../../../display/disposal'
import { colorForSmooth } from '../../model/maps/map-colours'
import type { ListeningPoints } from '../../model/prediction/prepared-prediction'
import { redraw } from '../redraw'
import { ORDER } from '../scene/drawing-order'
import { scene } from '../scene/frame'
import { mapSurfaces } from '../scene/room'
import { placed } from '../scene/shapes'

const meshHeatmapG = new Group()
scene.add(meshHeatmapG)

/** Equally large on the screen whatever their distance. */
const DOTS = keep(
  new PointsMaterial({
    size: 7,
    sizeAttenuation: false,
    vertexColors: true,
    transparent: true,
    opacity: 0.95,
    depthWrite: false,
  }),
)
// A point is a square; its colour ends at the circle in it.
DOTS.onBeforeCompile = shader => {
  const round = 'diffuseColor.a *= 1.0 - smoothstep(0.4, 0.5, length(gl_PointCoord - 0.5));'
  shader.fragmentShader = shader.fragmentShader.replace('#include <color_fragment>', `$&\n${round}`)
}

/** Unseen copies of the maps, which write no depth themselves: they hide the dots that lie under them. */
const SCREEN = keep(new MeshBasicMaterial({ colorWrite: false, transparent: true, side: DoubleSide }))

/** Shows the levels on a scale whose loudest colour stands at `top` dB. */
export function showDots({ x, y, z }: ListeningPoints, levels: Float64Array, top: number): void {
  const places = new Float32Array(3 * levels.length)
  const colours = new Float32Array(3 * levels.length)
  const colour = new Color()
  // The loudest comes last, over the others: from outside, a hall shows its inside and not the back of its walls.
  const order = Uint32Array.from(levels.keys()).sort((a, b) => levels[a] - levels[b] || 0)
  for (const [at, i] of order.entries()) {
    const [red, green, blue] = colorForSmooth(levels[i], top)
    places.set([x[i], y[i], z[i]], 3 * at)
    colour.setRGB(red / 255, green / 255, blue / 255, SRGBColorSpace).toArray(colours, 3 * at)
  }
  const shape = new BufferGeometry()
  shape.setAttribute('position', new BufferAttribute(places, 3))
  shape.setAttribute('color', new BufferAttribute(colours, 3))
  const dots = new Points(shape, DOTS)
  dots.renderOrder = ORDER.heatmapDots
  const screens = mapSurfaces().map(({ geometry, matrix }) => placed(geometry, SCREEN, matrix))
  for (const screen of screens) screen.renderOrder = ORDER.heatmapScreens
  clearMeshHeatmapRender()
  meshHeatmapG.add(dots, ...screens)
}

export function clearMeshHeatmapRender(): void {
  clearGroupResources(meshHeatmapG)
  redraw.requestRender()
}

export function countDots(): number {
  const [dots] = meshHeatmapG.children as Points[]
  return dots?.geometry.attributes.position.count ?? 0
}

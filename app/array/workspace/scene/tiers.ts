import {
  BufferGeometry,
  Float32BufferAttribute,
  type Group,
  Matrix4,
  type Mesh,
  ShapeUtils,
  Vector2,
  Vector3,
} from 'three'
import { D2R } from '../../../../core/geometry/angles'
import { clamp } from '../../../../core/numbers'
import type { PolygonArea } from '../../model/array-project'
import { type CoveragePlane, polyAreaBBoxDescriptor } from '../../model/maps/coverage-planes'
import { P } from '../project-store'
import { ORDER } from './drawing-order'
import { themeColour } from './inks'
import { lineLook, lines } from './lines'
import { veilLook } from './lit-looks'
import { LIFT, mapLook, mapSurface } from './map-surfaces'
import { BOX, edgesOf, placed } from './shapes'

/** The edges of everything that people stand on. */
export const TIER = lineLook(themeColour('mark'), { opacity: 0.55 })
const SLAB = veilLook({ color: '#f2f2ef', opacity: 0.1 })

/** The line around a map lies this far over the ears. */
const OVER_MAP = 0.03
/** Of the unit floor square, around it. */
const CORNERS = [
  [-0.5, -0.5],
  [0.5, -0.5],
  [0.5, 0.5],
  [-0.5, 0.5],
].map(([x, z]) => new Vector3(x, 0, z))

/** Adds what lies under a listening plane, and returns the surface that carries its map. */
export function addTier(group: Group, plane: CoveragePlane): Mesh {
  const area = P.areas.find(({ id }) => id === plane.key)
  const order = orderOf(plane)
  if (area?.shape === 'poly') return addPolygon(group, area, order)
  if (plane.key !== 'stage') addSlab(group, plane, area ? area.thickness : P.aud.floorThickness, order)
  return mapSurface(plane.key, planePose(plane, LIFT), order)
}

const riseOf = ({ z0, z1, rake }: CoveragePlane) => (z1 - z0) * Math.tan(rake * D2R)
const middleHeight = (plane: CoveragePlane) => plane.elev + plane.ear + riseOf(plane) / 2

/**
 * The higher tier is drawn over the lower one, as it is seen from above. By the distance of their middles, which counts
 * within one order, a floor would cover the balcony over its back rows.
 */
const orderOf = (plane: CoveragePlane) => ORDER.maps + middleHeight(plane) / 1000

/** Shears a unit shape to a plane's rake. Its top face, at height ½, and the floor square at 0 are `lift` over the ears. */
function planePose(plane: CoveragePlane, lift: number, thickness = 1) {
  const { w, xOffset = 0, z0, z1 } = plane
  return new Matrix4()
    .makeBasis(new Vector3(w, 0, 0), new Vector3(0, thickness, 0), new Vector3(0, riseOf(plane), z1 - z0))
    .setPosition(xOffset, middleHeight(plane) + lift, (z0 + z1) / 2)
}

function addSlab(group: Group, plane: CoveragePlane, thickness: unknown, order: number): void {
  const height = clamp(Number(thickness) || 0.35, 0.05, 5)
  const pose = planePose(plane, -height / 2, height)
  const corners = CORNERS.map(corner => corner.clone().applyMatrix4(planePose(plane, OVER_MAP)))
  group.add(placed(BOX, SLAB, pose), lines(edgesOf(pose), TIER), rim(corners, order))
}

/** Closes a line around a map. In the map's own order it shows on it, and under a higher tier. */
function rim(corners: readonly Vector3[], order: number) {
  const ends = corners.flatMap((corner, i) => [corner, corners[(i + 1) % corners.length]])
  return lines(ends, TIER, order)
}

/** A flat tier; its outline may have notches. */
function addPolygon(group: Group, area: PolygonArea, order: number): Mesh {
  const { points, elev, ear, id } = area
  const { w, xOffset = 0, z0, z1 } = polyAreaBBoxDescriptor(area)
  const y = (elev ?? 0) + (ear ?? 1.2)
  const geometry = new BufferGeometry()
  const corners = points.flatMap(([x, z]) => [x, y + LIFT, z])
  const texture = points.flatMap(([x, z]) => [(x - xOffset) / w + 0.5, (z - z0) / Math.max(0.01, z1 - z0)])
  geometry.setAttribute('position', new Float32BufferAttribute(corners, 3))
  geometry.setAttribute('uv', new Float32BufferAttribute(texture, 2))
  const plan = points.map(corner => new Vector2(...corner))
  geometry.setIndex(ShapeUtils.triangulateShape(plan, []).flat())
  const surface = placed(geometry, mapLook(id), new Matrix4())
  surface.renderOrder = order
  group.add(
    rim(
      points.map(([x, z]) => new Vector3(x, y + OVER_MAP, z)),
      order,
    ),
  )
  return surface
}

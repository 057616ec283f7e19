import {
  BufferGeometry,
  DoubleSide,
  Float32BufferAttribute,
  Group,
  LineBasicMaterial,
  LineSegments,
  Matrix4,
  type Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  Vector3,
} from 'three'
import type { PolygonArea } from '../../model/array-project'
import { type CoveragePlane, coveragePlanes, polyAreaBBoxDescriptor } from '../../model/coverage-planes'
import { D2R } from '../../model/propagation'
import { showGridIsobar } from '../coverage-maps'
import { P } from '../project-store'
import { provide, redraw } from '../redraw'
import { clearGroupResources, keep } from './disposal'
import { bringUpToDate, rebuildBeforeFrame, scene } from './frame'
import { themeColour } from './inks'
import { lineLook, lines } from './lines'
import { keepMapLooks, MAP_ORDER, mapLook, mapSurface } from './map-surfaces'
import { BOX, edgesOf, FLOOR, placed, sized } from './shapes'

const group = new Group()
scene.add(group)

const OUTLINE = lineLook(themeColour('line'), { opacity: 0.6 })
// The graphics card's own thin lines: these are many, long and faint.
const GRID = keep(new LineBasicMaterial({ transparent: true, opacity: 0.08, depthWrite: false }))
const TIER = lineLook(themeColour('mark'), { opacity: 0.55 })
const FLOOR_LOOK = keep(
  new MeshBasicMaterial({
    transparent: true,
    opacity: 0.07,
    side: DoubleSide,
    forceSinglePass: true,
    depthWrite: false,
  }),
)
const RISER = keep(new MeshLambertMaterial({ transparent: true, opacity: 0.12, depthWrite: false }))
GRID.color = FLOOR_LOOK.color = RISER.color = themeColour('line')
const SLAB = keep(
  new MeshLambertMaterial({
    color: '#f2f2ef',
    transparent: true,
    opacity: 0.1,
    side: DoubleSide,
    forceSinglePass: true,
    depthWrite: false,
  }),
)

const GRID_CELL = 2
const STAGE_HEIGHT = 1
/** The map lies this far over its plane, so that the two never fight for depth. Predictions know nothing of it. */
export const LIFT = 0.01

let floorGrid: LineSegments | undefined
let surfaces: Mesh[] = []

/** The planes that carry maps, as they stand now. */
export function mapSurfaces(): readonly Mesh[] {
  bringUpToDate()
  return surfaces
}

function fill(): void {
  clearGroupResources(group)
  addRoom()
  const planes = coveragePlanes(P)
  keepMapLooks(planes.map(({ key }) => key))
  surfaces = planes.map(plane => {
    const area = P.areas.find(({ id }) => id === plane.key)
    if (area?.shape === 'poly') return addPolygon(area)
    if (plane.key !== 'stage') addSlab(plane, area ? area.thickness : P.aud.floorThickness)
    return mapSurface(plane.key, planePose(plane, LIFT))
  })
  group.add(...surfaces)
}

function addRoom(): void {
  const { w, l, h, stage } = P.room
  const [length, middle] = [l + stage, (l - stage) / 2]
  const riser = sized(0.7 * w, STAGE_HEIGHT, stage, 0, STAGE_HEIGHT / 2, -stage / 2)
  floorGrid = new LineSegments(
    new BufferGeometry().setFromPoints(gridLines(Math.max(w, length), middle)),
    GRID,
  )
  floorGrid.visible = showGridIsobar
  group.add(
    lines(edgesOf(sized(w, h, length, 0, h / 2, middle)), OUTLINE),
    placed(FLOOR, FLOOR_LOOK, sized(w, 1, length, 0, 0, middle)),
    placed(BOX, RISER, riser),
    lines(edgesOf(riser), TIER),
    floorGrid,
  )
}

/** A square of cells of about 2 m. */
function gridLines(side: number, middle: number): Vector3[] {
  const cells = Math.max(1, Math.round(side / GRID_CELL))
  const ends: Vector3[] = []
  for (let i = 0; i <= cells; i++) {
    const at = (i / cells - 0.5) * side
    ends.push(new Vector3(at, LIFT, middle - side / 2), new Vector3(at, LIFT, middle + side / 2))
    ends.push(new Vector3(-side / 2, LIFT, middle + at), new Vector3(side / 2, LIFT, middle + at))
  }
  return ends
}

/** Shears a unit shape to a plane's rake. Its top face, at height ½, and the floor square at 0 are `lift` over the ears. */
function planePose({ w, xOffset = 0, z0, z1, ear, rake, elev }: CoveragePlane, lift: number, thickness = 1) {
  const rise = (z1 - z0) * Math.tan(rake * D2R)
  return new Matrix4()
    .makeBasis(new Vector3(w, 0, 0), new Vector3(0, thickness, 0), new Vector3(0, rise, z1 - z0))
    .setPosition(xOffset, elev + ear + rise / 2 + lift, (z0 + z1) / 2)
}

/** The tier under a listening plane. */
function addSlab(plane: CoveragePlane, thickness: unknown): void {
  const height = Math.min(5, Math.max(0.05, Number(thickness) || 0.35))
  const pose = planePose(plane, -height / 2, height)
  group.add(placed(BOX, SLAB, pose), lines(edgesOf(pose), TIER))
}

/** A flat tier, as a fan around its first corner. */
function addPolygon(area: PolygonArea): Mesh {
  const { points, elev, ear, id } = area
  const { w, xOffset = 0, z0, z1 } = polyAreaBBoxDescriptor(area)
  const y = (elev ?? 0) + (ear ?? 1.2) + LIFT
  const geometry = new BufferGeometry()
  const corners = points.flatMap(([x, z]) => [x, y, z])
  const texture = points.flatMap(([x, z]) => [(x - xOffset) / w + 0.5, (z - z0) / Math.max(0.01, z1 - z0)])
  geometry.setAttribute('position', new Float32BufferAttribute(corners, 3))
  geometry.setAttribute('uv', new Float32BufferAttribute(texture, 2))
  geometry.setIndex(points.slice(2).flatMap((_, i) => [0, i + 1, i + 2]))
  const surface = placed(geometry, mapLook(id), new Matrix4())
  surface.renderOrder = MAP_ORDER
  const outline = points.flatMap(([x, z], i) => {
    const [nextX, nextZ] = points[(i + 1) % points.length]
    return [new Vector3(x, y + 0.02, z), new Vector3(nextX, y + 0.02, nextZ)]
  })
  group.add(lines(outline, TIER))
  return surface
}

function showFloorGrid(shown: boolean): void {
  if (floorGrid) floorGrid.visible = shown
  redraw.requestRender()
}

provide({ buildRoom: () => rebuildBeforeFrame(fill), showFloorGrid })

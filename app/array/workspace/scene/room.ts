/*
 * Builds the venue's shell (outline, floor, stage and grid) and the planes that carry the maps. An
 * edit of the room queues `fill`, which empties the group and builds everything again from the
 * project. The grid and the map surfaces are also kept in variables, so that the grid can be
 * switched without a rebuild and rays can find the surfaces.
 */
import { BufferGeometry, Group, LineBasicMaterial, LineSegments, type Mesh, Vector3 } from 'three'
import { clamp } from '../../../../core/numbers'
import { clearGroupResources, keep } from '../../../display/disposal'
import { coveragePlanes } from '../../model/maps/coverage-planes'
import { showGridIsobar } from '../maps/map-scale'
import { P } from '../project-store'
import { provide, redraw } from '../redraw'
import { bringUpToDate, rebuildBeforeFrame, scene } from './frame'
import { themeColour } from './inks'
import { lineLook, lines } from './lines'
import { bodyLook, veilLook } from './lit-looks'
import { keepMapLooks, LIFT } from './map-surfaces'
import { BOX, edgesOf, FLOOR, placed, repeated, sized } from './shapes'
import { addTier, TIER } from './tiers'

const group = new Group()
scene.add(group)

const OUTLINE = lineLook(themeColour('line'), { opacity: 0.6 })
// The graphics card's own thin lines: these are many, long and faint.
const GRID = keep(new LineBasicMaterial({ transparent: true, opacity: 0.08, depthWrite: false }))
// Black, so that no light changes its glow.
const FLOOR_LOOK = veilLook({ color: '#000', opacity: 0.07 })
const RISER = bodyLook({ opacity: 0.12, depthWrite: false })
// One colour object for all three, so that a new theme reaches them without a rebuild.
GRID.color = FLOOR_LOOK.emissive = RISER.color = themeColour('line')

/** m; larger in a room that would have more than so many cells a side. */
const GRID_CELL = 2
const MOST_CELLS = 500
const STAGE_HEIGHT = 1

let floorGrid: LineSegments | undefined
let surfaces: Mesh[] = []

/** The planes that carry maps, as they stand now. */
export function mapSurfaces(): readonly Mesh[] {
  // After an edit the old surfaces stay listed until `fill` has run. It replaces the array, so ask
  // again instead of keeping it.
  bringUpToDate()
  return surfaces
}

function fill(): void {
  clearGroupResources(group)
  addRoom()
  const planes = coveragePlanes(P)
  keepMapLooks(planes.map(({ key }) => key))
  surfaces = planes.map(plane => addTier(group, plane))
  group.add(...surfaces)
}

function addRoom(): void {
  const { w, l, h, stage } = P.room
  // The stage lies at negative z: with l = 40 and stage = 8 the room is 48 m long around z = 16,
  // from -8 to 40.
  const [length, middle] = [l + stage, (l - stage) / 2]
  const riser = sized(0.7 * w, STAGE_HEIGHT, stage, 0, STAGE_HEIGHT / 2, -stage / 2)
  floorGrid = new LineSegments(
    new BufferGeometry().setFromPoints(gridLines(Math.max(w, length), middle)),
    GRID,
  )
  // A new grid would be visible by default, whatever was chosen before the rebuild.
  floorGrid.visible = showGridIsobar
  group.add(
    lines(edgesOf(sized(w, h, length, 0, h / 2, middle)), OUTLINE),
    placed(FLOOR, FLOOR_LOOK, sized(w, 1, length, 0, 0, middle)),
    repeated(BOX, RISER, [riser]),
    lines(edgesOf(riser), TIER),
    floorGrid,
  )
}

/** A square of cells of about 2 m. */
function gridLines(side: number, middle: number): Vector3[] {
  // 48 m give 24 cells of 2 m; 1200 m would give 600, so they get 500 of 2.4 m.
  const cells = clamp(Math.round(side / GRID_CELL), 1, MOST_CELLS)
  const ends: Vector3[] = []
  for (let i = 0; i <= cells; i++) {
    // Runs from minus to plus half the side, both borders included, hence one more line than cells
    // each way.
    const at = (i / cells - 0.5) * side
    ends.push(new Vector3(at, LIFT, middle - side / 2), new Vector3(at, LIFT, middle + side / 2))
    ends.push(new Vector3(-side / 2, LIFT, middle + at), new Vector3(side / 2, LIFT, middle + at))
  }
  return ends
}

function showFloorGrid(shown: boolean): void {
  if (floorGrid) floorGrid.visible = shown
  redraw.requestRender()
}

provide({ buildRoom: () => rebuildBeforeFrame(fill), showFloorGrid })

import { Group, type Material, Mesh, type Object3D } from 'three'
import type { DesignElement } from '../../../../contract/design-element'
import type { DriverGroup } from '../../../../contract/driver-group'
import type { DriverPlacement } from '../../../../contract/geometry-model'
import type { PortRecommendation } from '../../../../contract/simulation'
import { groupHasPort } from '../../../design/built-port'
import { clearGroupResources } from '../../../display/disposal'
import { segmentsOf } from '../../../multiway/groups/driver-groups'
import type { DrawnCabinet } from '../../drawn-cabinet'
import { frameOf, scaleToSpan } from '../frame'
import { outliner } from '../solids'
import { buildBraces } from './parts/braces'
import { buildChambersAndDivider3D, shownDivider } from './parts/chambers'
import { buildDriver, buildHorn3D } from './parts/drivers'
import { buildDuctBoxes } from './parts/ducts'
import { MATERIALS, stain, WALL_PLANES } from './parts/materials'
import { buildGroupPorts, buildSinglePort } from './parts/ports'
import { buildLining, buildShell, wallPlanes } from './parts/shell'

/** All that the 3-D cabinet is built from. */
export interface ModelDesign {
  cabinet: DrawnCabinet
  hasMassLayer: boolean
  /** Absent while the designer isn't loaded. */
  elements?: DesignElement[]
  /** None while multi-way mode is off. */
  groups: DriverGroup[]
  /** In the order of the groups. */
  simulatedPorts: (Partial<PortRecommendation> | undefined)[]
  placements: DriverPlacement[]
  isWireframe: boolean
}

/** The cabinet as plain scene objects, 40 units large and standing on the floor. */
export class CabinetModel extends Group {
  /** The divider and the chambers' probes: all that a ray may pick, and all that a drag changes. */
  readonly chambers = new Group()

  rebuild(design: ModelDesign): void {
    const { cabinet } = design
    const frame = frameOf(cabinet)
    clearGroupResources(this)
    stain(cabinet.material)
    const parts = [
      ...buildShell(frame, design.hasMassLayer),
      ...(cabinet.isLined ? buildLining(frame) : []),
      ...buildBraces(frame, cabinet.bracing),
      ...portsAndDucts(design),
      ...driversAndHorns(design),
    ]
    this.add(this.chambers, ...parts.map(part => finished(part, design.isWireframe)))
    const scale = scaleToSpan(frame, 40)
    this.scale.setScalar(scale)
    this.position.y = frame.h * scale
    this.rebuildChambers(design)
    for (const [i, plane] of wallPlanes(frame).entries())
      WALL_PLANES[i].copy(plane).applyMatrix4(this.matrixWorld)
  }

  rebuildChambers({ cabinet, elements, isWireframe }: ModelDesign): void {
    clearGroupResources(this.chambers)
    if (elements && !cabinet.taperDeg) {
      const frame = frameOf(cabinet)
      const meshes = buildChambersAndDivider3D(frame, shownDivider(frame, elements))
      this.chambers.add(...meshes.map(mesh => finished(mesh, isWireframe)))
    }
    // A ray may be cast before the next frame has done this.
    this.updateMatrixWorld(true)
  }
}

function portsAndDucts({ cabinet, groups, simulatedPorts, placements }: ModelDesign): Object3D[] {
  const frame = frameOf(cabinet)
  if (!groups.length) return cabinet.port ? buildSinglePort(frame, cabinet.port) : []
  return groups.flatMap((group, i) => {
    const base = placements.find(placement => placement.group === i)
    if (!base) return []
    return [
      ...(groupHasPort(group) ? buildGroupPorts(frame, group, base, simulatedPorts[i]) : []),
      ...buildDuctBoxes(frame, segmentsOf(group), base),
    ]
  })
}

function driversAndHorns({ cabinet, groups, placements }: ModelDesign): Mesh[] {
  const frame = frameOf(cabinet)
  return placements.flatMap(placement => {
    const horn = groups[placement.group ?? -1]?.horn
    return horn ? buildHorn3D(frame, horn, placement) : buildDriver(frame, placement)
  })
}

/** Translucent layers are drawn from the inside out; sorted by their centres they would swap as the camera turns. */
const DRAWING_ORDER = new Map<Material | Material[], number>([
  [MATERIALS.opening, -2],
  [MATERIALS.lining, -1],
  [MATERIALS.divider, 1],
  [MATERIALS.wall, 2],
  [MATERIALS.massLayer, 3],
])

const wireframeOf = outliner(MATERIALS.wireframe, 15)

function finished(part: Object3D, isWireframe: boolean): Object3D {
  part.traverse(mesh => {
    if (!(mesh instanceof Mesh)) return
    if (isWireframe) asWireframe(mesh)
    else mesh.renderOrder = DRAWING_ORDER.get(mesh.material) ?? 0
  })
  return part
}

/** The mesh takes another material and leaves the shared one alone, so there is no opacity to restore. */
function asWireframe(mesh: Mesh): void {
  mesh.material = MATERIALS.unseen
  if (!mesh.userData.skipWireframeOutline && !mesh.children.length) mesh.add(wireframeOf(mesh))
}

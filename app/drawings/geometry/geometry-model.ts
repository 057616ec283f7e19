/*
 * Derives the geometry model from one Design value, with a helper for each part that needs working
 * out and no state kept between calls. Driver placements come in as centimetres from the cabinet's
 * centre, with z growing towards the front, and leave as millimetres from a front corner, with z
 * growing towards the back. Ports start from shares of the cavity instead, and portOf can build
 * one without a whole design.
 */
import type { BoxDims } from '../../../contract/box-dims'
import type { ChamberModel } from '../../../contract/chamber-model'
import type { DriverGroup } from '../../../contract/driver-group'
import type {
  Cabinet,
  DriverEntry,
  DriverPlacement,
  GeometryModel,
  Metadata,
  PortEntry,
} from '../../../contract/geometry-model'
import { coneRadiusMm } from '../../../core/geometry/cone'
import { cutOutFor, MM_PER_INCH } from '../../../core/geometry/openings'
import { buildPanels } from '../../../core/geometry/shell/panels'
import { rounded, storedNumber } from '../../../core/numbers'
import { type BuiltPort, type PlacedPort, standingPlace } from '../../design/built-port'
import { coneArea } from '../../multiway/layout/array-units'

/** All that the model is derived from. */
export interface Design {
  box: BoxDims
  boxType: string
  mwOn: boolean
  groups: readonly DriverGroup[]
  /**
   * A placement's `group` is an index into `groups`, so the order of that list must match the one
   * the placements were made from. A placement without it is the single driver.
   */
  placements: DriverPlacement[]
  /** Of the single driver: its cone, cm², and its basket, mm (0 when unknown). */
  coneArea: number
  basketMm: number
  port: BuiltPort
  portElements: PlacedPort[]
  chamberModel: ChamberModel | null
  metadata: Metadata
}

export function geometryModelOf(design: Design): GeometryModel {
  const { box, boxType, mwOn, chamberModel, metadata } = design
  return {
    cabinet: cabinetOf(box),
    drivers: driversOf(design),
    ports: boxType === 'ported' && !mwOn ? portsOf(design) : [],
    panels: buildPanels(box, metadata.material),
    braces: [],
    ducts: [],
    chambers: chamberModel?.valid ? chamberModel.chambers : [],
    metadata,
  }
}

/**
 * The angles default to 0, while back and average sizes are passed on even when undefined. The
 * nose's fields appear only for a length above 0, since spreading false adds nothing.
 */
function cabinetOf(box: BoxDims): Cabinet {
  const { tiltDeg = 0, taperDeg = 0, backH, backW, avgH, avgW, noseWidthMm, noseLengthMm } = box
  return {
    width_mm: box.W,
    height_mm: box.H,
    depth_mm: box.D,
    wallThickness_mm: box.T,
    internal: { width_mm: box.iW, height_mm: box.iH, depth_mm: box.iD },
    shape: {
      tiltDeg,
      taperDeg,
      backH,
      backW,
      avgH,
      avgW,
      ...(noseLengthMm > 0 && { noseWidthMm, noseLengthMm }),
    },
  }
}

function driversOf(design: Design): DriverEntry[] {
  const { W, H, D } = design.box
  // Counts names across all groups, so a repeated label gets a number from its second use on: Top,
  // Top-2, Top-3.
  const timesUsed = new Map<string, number>()
  return design.placements.map(({ x, y, z, label, group }, i) => {
    const name = label || `driver-${i}`
    const use = (timesUsed.get(name) ?? 0) + 1
    timesUsed.set(name, use)
    // Looked up by index, not by label: two groups may share a label and still need different
    // cut-outs.
    const { coneArea, basketMm } = group === undefined ? design : groupDriver(design.groups[group])
    const pistonMm = 2 * coneRadiusMm(coneArea)
    // Without a basket size the piston stands in for the diameter, and diameterSource records
    // that. A cone of 530 cm² gives 259.8 mm.
    const hasBasket = basketMm > 0
    return {
      id: use > 1 ? `${name}-${use}` : name,
      placement_cm: { x, y, z },
      position_mm: { x: W / 2 + 10 * x, y: H / 2 + 10 * y, z: D / 2 - 10 * z },
      diameter_mm: hasBasket ? basketMm : pistonMm,
      diameterSource: hasBasket ? 'user_input' : 'derived_estimate',
      cutoutDiameter_mm: cutOutFor(pistonMm, basketMm),
      cutoutDiameterSource: 'derived_estimate',
      orientation: 'front-facing',
    }
  })
}

const groupDriver = (group: DriverGroup): Pick<Design, 'coneArea' | 'basketMm'> => ({
  coneArea: coneArea(group),
  basketMm: storedNumber(group.basketIn) * MM_PER_INCH,
})

/** Each port at its own element. Where there are more or fewer of those, all ports share the first one's place. */
function portsOf({ box, port, portElements }: Design): PortEntry[] {
  // With three ports and two elements, the single entry keeps the count of 3. With no element at
  // all, portOf gets undefined and uses its placeholder place.
  if (portElements.length !== port.count) return [portOf(box, port, portElements[0])]
  return portElements.map((element, i) => ({
    ...portOf(box, { ...port, count: 1 }, element),
    id: `port-${i + 1}`,
  }))
}

/**
 * An element's shares are of the cavity, so the wall is added: ny 0.25 with T 18 and iH 564 gives
 * y = 159. The port's length arrives in cm and leaves in mm, 12 as 120; a missing or zero length
 * becomes null.
 */
export function portOf(box: BoxDims, port: BuiltPort, element?: PlacedPort): PortEntry {
  const { W, H, T, iW, iH, iD } = box
  const { nx, ny, nz } = standingPlace(element ?? {}, port, box)
  return {
    id: 'port-1',
    position_mm: element
      ? { x: T + nx * iW, y: T + ny * iH, z: T + nz * iD }
      : { x: W / 2, y: 0.22 * H, z: 0 },
    positionSource: element ? 'user_input' : 'assumed_placeholder',
    dimensions_mm: {
      diameter: port.height,
      length: port.length ? rounded(10 * port.length, 1) : null,
      count: port.count,
      ...(port.isSlot && { slotWidth: port.width }),
    },
  }
}

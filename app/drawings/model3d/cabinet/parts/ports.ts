import { Group, type Object3D } from 'three'
import type { DriverGroup, PortUnit } from '../../../../../contract/driver-group'
import type { DriverPlacement } from '../../../../../contract/geometry-model'
import type { PortRecommendation } from '../../../../../contract/simulation'
import { clamp, storedNumber, storedSize } from '../../../../../core/numbers'
import { keep } from '../../../../display/disposal'
import { ensureGroupPortUnits } from '../../../../multiway/layout/array-units'
import type { Frame } from '../../frame'
import { solid, type Triple } from '../../solids'
import { MATERIALS } from './materials'
import { isAtBaffle, opening, ring, tube } from './round-shapes'

const FLANGE = ring(0.12, 12, 32)
const TUBE = keep(tube(24))

/** By how much a tube that runs to the front is turned about the upright axis. */
const TURNS = { front: 0, right: Math.PI / 2, back: Math.PI, left: -Math.PI / 2 }

function portTube(mouth: Triple, r: number, length: number, toward: keyof typeof TURNS): Group {
  const port = new Group().rotateY(TURNS[toward])
  port.name = 'port'
  port.position.set(...mouth)
  return port.add(
    solid(TUBE, [r, r, length], [0, 0, length / 2], MATERIALS.port),
    ...[0, length - 0.5].map(z => solid(FLANGE, [r, r, r], [0, 0, z], MATERIALS.port)),
  )
}

/** It runs from the nearer of baffle and back into the cabinet. */
function depthPort(frame: Frame, mouth: Triple, r: number, length: number): Object3D[] {
  const [x, y, z] = mouth
  const port = portTube(mouth, r, length, z > 0 ? 'back' : 'front')
  return isAtBaffle(frame, z) ? [port, ...opening(frame, x, y, r)] : [port]
}

/** One tube at a fixed place, wherever the designer has its port and however many there are. Sizes in cm. */
export function buildSinglePort(frame: Frame, diameter: number, length: number): Object3D[] {
  const { T, w, h, d } = frame
  return depthPort(frame, [0.35 * w, -0.35 * h, d - T - 0.1], diameter / 2, length)
}

/** The ports of a group, below its first driver. */
export function buildGroupPorts(
  frame: Frame,
  group: DriverGroup,
  base: DriverPlacement,
  recommended?: Partial<PortRecommendation>,
): Object3D[] {
  const { T, w, h, d } = frame
  const r = storedSize(recommended?.diameter, 7) / 2
  const length = storedSize(group.portLengthMm, 0) / 10 || storedSize(recommended?.length, 15)
  const shared: PortUnit = {
    lateralOffset: group.portLateralOffset,
    verticalOffset: group.portVerticalOffset,
    acousticOffset: group.portAcousticOffset,
  }
  const inside = (half: number, place: number) => clamp(place, -(half - T), half - T)
  return (ensureGroupPortUnits(group) ?? [shared]).flatMap((unit?: PortUnit) => {
    // The offsets are mm to the right, downwards and backwards.
    const x = inside(w, base.x + storedNumber(unit?.lateralOffset) / 10)
    const y = inside(h, base.y - 1.4 * base.r - storedNumber(unit?.verticalOffset) / 10)
    const z = inside(d, base.z - storedNumber(unit?.acousticOffset) / 10)
    if (unit?.exitWall !== 'side') return depthPort(frame, [x, y, z], r, length)
    return base.x >= 0
      ? portTube([w - T / 2, y, z], r, length, 'left')
      : portTube([-(w - T / 2), y, z], r, length, 'right')
  })
}

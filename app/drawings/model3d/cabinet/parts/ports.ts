import { Group, type Object3D } from 'three'
import type { DriverGroup, PortUnit } from '../../../../../contract/driver-group'
import type { DriverPlacement } from '../../../../../contract/geometry-model'
import type { PortRecommendation } from '../../../../../contract/simulation'
import { clamp, middleWithin, storedNumber } from '../../../../../core/numbers'
import { type BuiltPort, builtPort, USUAL_LENGTH } from '../../../../design/built-port'
import { keep } from '../../../../display/disposal'
import { groupPort } from '../../../../multiway/groups/payload'
import { ensureGroupPortUnits } from '../../../../multiway/layout/array-units'
import type { Frame } from '../../frame'
import { solid, type Triple } from '../../solids'
import { MATERIALS } from './materials'
import { isAtBaffle, opening, ring, squared, tube } from './round-shapes'

const FLANGE = ring(0.12, 12, 32)
const TUBE = keep(tube(24))
const CHANNEL = squared(tube(4))

/** By how much a tube that runs to the front is turned about the upright axis. */
const TURNS = { front: 0, right: Math.PI / 2, back: Math.PI, left: -Math.PI / 2 }

/** cm */
const halfSizes = ({ width, height }: BuiltPort) => [width / 20, height / 20] as const

function portTube(mouth: Triple, built: BuiltPort, toward: keyof typeof TURNS): Group {
  const port = new Group().rotateY(TURNS[toward])
  port.name = 'port'
  port.position.set(...mouth)
  const { isSlot, length = USUAL_LENGTH } = built
  const [across, up] = halfSizes(built)
  return port.add(
    solid(isSlot ? CHANNEL : TUBE, [across, up, length], [0, 0, length / 2], MATERIALS.port),
    ...(isSlot ? [] : [0, length - 0.5]).map(z => solid(FLANGE, [up, up, up], [0, 0, z], MATERIALS.port)),
  )
}

/** It runs from the nearer of baffle and back into the cabinet. */
function depthPort(frame: Frame, mouth: Triple, built: BuiltPort): Object3D[] {
  const [x, y, z] = mouth
  const port = portTube(mouth, built, z > 0 ? 'back' : 'front')
  return isAtBaffle(frame, z) ? [port, ...opening(frame, x, y, ...halfSizes(built), built.isSlot)] : [port]
}

/** One port at a fixed place, wherever the designer has it and however many there are. A wide slot stays inside. */
export function buildSinglePort(frame: Frame, port: BuiltPort): Object3D[] {
  const { T, w, h, d } = frame
  const x = middleWithin(0.35 * w, port.width / 10, T - w, w - T)
  return depthPort(frame, [x, -0.35 * h, d - T - 0.1], port)
}

/** The ports of a group, below its first driver. */
export function buildGroupPorts(
  frame: Frame,
  group: DriverGroup,
  base: DriverPlacement,
  recommended?: Partial<PortRecommendation>,
): Object3D[] {
  const { T, w, h, d } = frame
  const port = builtPort(groupPort(group), recommended)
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
    if (unit?.exitWall !== 'side') return depthPort(frame, [x, y, z], port)
    return base.x >= 0
      ? portTube([w - T / 2, y, z], port, 'left')
      : portTube([-(w - T / 2), y, z], port, 'right')
  })
}

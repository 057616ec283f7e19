import type { PresentationRequest } from '../../../contract/presentation'
import { cavityIn, facesOf } from '../../../core/geometry/interior/cavity'
import { type Panel, panelCut, sidesOf } from '../../../core/geometry/interior/panel-cut'
import { thicknessOf } from '../../../core/geometry/interior/panel-record'
import { ALIGNMENT_DEPTH, holesMeet, NOT_IN_DIVIDER, panelAt } from '../../../core/geometry/openings'
import { areaOf, cutOff } from '../../../core/geometry/outline'
import { clearAt, HAIR, type Shell } from '../../../core/geometry/shell/walls'
import { dot, type HalfSpace, inset, traceOn, type Vector } from '../../../core/geometry/space'

/** A driver's cut-out or a port's mouth. Its centre is in mm from the cabinet's left, bottom and front. */
export interface Opening extends Vector {
  /** "D1", "P2": what the views and the list call it. */
  tag: string
  name: string
  /** Both are the diameter of a round one. */
  width: number
  height: number
  isSlot: boolean
  /** Of a port's tube, where it is known. */
  length?: number
  /** How far a straight tube can run into the cabinet before it meets a wall or a divider. */
  reach: number
  /** What is only estimated about it. */
  estimated: 'size' | 'position' | undefined
  panel: 'baffle' | 'back' | 'inner' | 'divider' | 'lengthwise divider' | 'left' | 'right'
  /** Why it can't be cut as drawn. */
  fault?: string
}

/** The direction in which an opening passes through its panel, and the one in which its width lies. */
export const axesOf = ({ panel }: Pick<Opening, 'panel'>) =>
  panel === 'left' || panel === 'right' || panel === 'lengthwise divider'
    ? ({ through: 'x', across: 'z' } as const)
    : ({ through: 'z', across: 'x' } as const)

/** Wood between two ports of a row, mm. */
const PORT_GAP = 20

/** A tube runs away from the panel that its mouth is in: toward the back or the right, or the other way. */
export const inwardOf = ({ panel }: Pick<Opening, 'panel'>) =>
  panel === 'back' || panel === 'right' ? -1 : 1

export function openingsOf(request: PresentationRequest, shell: Shell): Opening[] {
  const { width_mm, height_mm } = request.geometry.cabinet
  const middle = { x: width_mm / 2, y: height_mm / 2, z: shell.D / 2 }
  const openings = [...cutOuts(request, shell), ...portMouths(request, shell)]
  return openings.map(opening => {
    const room = roomFor(opening, shell)
    const { across } = axesOf(opening)
    const fits =
      2 * Math.abs(opening[across] - middle[across]) + opening.width <= room.width + HAIR &&
      2 * Math.abs(opening.y - middle.y) + opening.height <= room.height + HAIR
    const other = openings.find(one => one !== opening && overlap(opening, one, shell.T))
    const misfit = `does not fit ${opening.panel === 'baffle' ? 'the baffle' : 'its panel'}`
    const isOutside = opening.panel === 'divider' && panelAt(depthShare(opening, shell)) !== 'inner'
    const fault = isOutside ? NOT_IN_DIVIDER : fits ? other && `overlaps ${other.tag}` : misfit
    return { ...opening, reach: reachOf(opening, shell, request), fault }
  })
}

/** The size of the opening's panel between the walls. A hole in baffle or back has to pass both its faces. */
function roomFor({ panel, z }: Mouth, shell: Shell) {
  const { T, D, walls } = shell
  if (panel === 'left' || panel === 'right' || panel === 'lengthwise divider')
    return { width: D - 2 * T, height: clearAt(shell, z).height }
  const tip = walls.find(({ type }) => type === 'cheek') && clearAt({ ...shell, T: 0 }, 0)
  const faces = { baffle: [0, T], back: [D - T, D], inner: [z], divider: [z] }[panel].map(depth =>
    clearAt(shell, depth),
  )
  // The tip of a nose is mitred: its outer face reaches past the cheeks' inner faces.
  if (tip && panel === 'baffle') faces[0].width = tip.width
  return {
    width: Math.min(...faces.map(({ width }) => width)),
    height: Math.min(...faces.map(({ height }) => height)),
  }
}

function cavityOf(shell: Shell, { cabinet }: PresentationRequest['geometry']) {
  const { T, D } = shell
  const [iW, iH] = [cabinet.width_mm - 2 * T, cabinet.height_mm - 2 * T]
  return cavityIn(shell, { iW, iH, iD: D - 2 * T })
}

/** To the first wall or divider that the opening's outline meets on its way inward. */
function reachOf(opening: Mouth, shell: Shell, { geometry, dividers = [] }: PresentationRequest): number {
  const { T } = shell
  const cavity = cavityOf(shell, geometry)
  const centre = { x: opening.x - T, y: opening.y - T, z: opening.z - T }
  const isInFront = ({ normal, limit }: HalfSpace) => limit - dot(normal, centre) > T
  const { through, across } = axesOf(opening)
  /** What the tube takes, were it endless. */
  const bore = ([across, 'y'] as const).flatMap(axis =>
    [1, -1].map(way => ({
      normal: { x: 0, y: 0, z: 0, [axis]: way },
      limit: way * centre[axis] + (axis === 'y' ? opening.height : opening.width) / 2,
    })),
  )
  const isInTheWay = (divider: Panel) => {
    const { outline, plane } = panelCut(divider, cavity)
    return areaOf(bore.map(side => traceOn(plane, side)).reduce(cutOff, outline)) > 1
  }
  // A port through a divider is on neither of its sides.
  const ends = dividers.filter(isInTheWay).flatMap(divider =>
    sidesOf(divider, cavity)
      .filter(isInFront)
      .map(side => inset(side, thicknessOf(divider) / 2)),
  )

  const ways = [...facesOf(cavity), ...ends].map(({ normal, limit }) => {
    const [aside, up] = [(normal[across] * opening.width) / 2, (normal.y * opening.height) / 2]
    const rim = opening.isSlot ? Math.abs(aside) + Math.abs(up) : Math.hypot(aside, up)
    const approach = inwardOf(opening) * normal[through]
    return approach > HAIR ? (limit - dot(normal, centre) - rim) / approach : Infinity
  })
  return Math.max(0, Math.min(...ways))
}

/** An opening by itself, before it is held against the cabinet and the others. */
type Mouth = Omit<Opening, 'reach' | 'fault'>

/** Driver groups keep a box type of their former single driver. Only a group's drivers have names of their own. */
export const isMultiWay = ({ drivers }: PresentationRequest['geometry']) =>
  drivers.some(({ id }) => id !== 'driver-0')

function cutOuts(request: PresentationRequest, shell: Shell): Mouth[] {
  const mayBeAligned = isMultiWay(request.geometry)
  return request.geometry.drivers.map(({ id, position_mm, cutoutDiameter_mm }, i) => {
    const isInBaffle = mayBeAligned && position_mm.z - shell.T <= ALIGNMENT_DEPTH
    const place = isInBaffle ? { ...position_mm, z: shell.T } : position_mm
    return {
      tag: `D${i + 1}`,
      name: id,
      ...place,
      width: cutoutDiameter_mm,
      height: cutoutDiameter_mm,
      isSlot: false,
      estimated: 'size',
      panel: panelOfDriver(request, panelAt(depthShare(place, shell)), shell),
    }
  })
}

/** As long as a bandpass box's driver stands at a wall, it is drawn there. */
function panelOfDriver(
  { geometry, meta, dividers = [] }: PresentationRequest,
  panel: ReturnType<typeof panelAt>,
  shell: Shell,
): Opening['panel'] {
  if (meta.boxType !== 'bandpass' || isMultiWay(geometry)) return panel
  const [side] = dividers.flatMap(divider => sidesOf(divider, cavityOf(shell, geometry)))
  const runsLengthwise = side && Math.abs(side.normal.x) > Math.abs(side.normal.z)
  return panel === 'inner' && runsLengthwise ? 'lengthwise divider' : 'divider'
}

/** The design has one place for all its ports; several stand in a row about it, flat slots above each other. */
function portMouths({ geometry, simulation, vents = [] }: PresentationRequest, shell: Shell): Mouth[] {
  const mouths = [...geometry.ports, ...vents].flatMap(port => {
    const { diameter, length, count } = port.dimensions_mm
    const slotWidth = port.dimensions_mm.slotWidth ?? simulation?.metrics.portRecommendation?.widthMm
    const place = port.isSideways
      ? inSideWall(port.position_mm, geometry.cabinet.width_mm / 2, shell)
      : { ...port.position_mm, panel: panelAt(depthShare(port.position_mm, shell)) }
    const isFlat = slotWidth !== undefined && slotWidth > diameter
    const axis = isFlat ? 'y' : axesOf(place).across
    const size = isFlat ? diameter : slotWidth || diameter
    return Array.from({ length: diameter ? count : 0 }, (_, i) => ({
      name: port.id,
      ...place,
      [axis]: place[axis] + (i - (count - 1) / 2) * (size + PORT_GAP),
      width: slotWidth || diameter,
      height: diameter,
      isSlot: Boolean(slotWidth),
      length: length ?? undefined,
      estimated: count > 1 || port.positionSource !== 'user_input' ? ('position' as const) : undefined,
    }))
  })
  return mouths.map((mouth, i) => ({ tag: `P${i + 1}`, ...mouth }))
}

const depthShare = ({ z }: Vector, { T, D }: Shell) => (z - T) / (D - 2 * T)

/** On the inner face of the nearer side wall, wherever that stands at this depth. */
function inSideWall({ x, y, z }: Vector, middle: number, shell: Shell): Vector & Pick<Opening, 'panel'> {
  const half = clearAt(shell, z).width / 2
  return x < middle ? { x: middle - half, y, z, panel: 'left' } : { x: middle + half, y, z, panel: 'right' }
}

function overlap(a: Mouth, b: Mouth, T: number): boolean {
  if (a.panel !== b.panel || (a.panel === 'inner' && Math.abs(a.z - b.z) > T)) return false
  const { across } = axesOf(a)
  return holesMeet({ ...a, x: a[across] }, { ...b, x: b[across] })
}

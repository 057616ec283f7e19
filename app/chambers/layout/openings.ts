import { type DesignElement, ET } from '../../../contract/design-element'
import { coneRadiusMm } from '../../../core/geometry/cone'
import {
  ALIGNMENT_DEPTH,
  cutOutFor,
  type Hole,
  holesMeet,
  MM_PER_INCH,
  panelAt,
} from '../../../core/geometry/openings'
import { storedNumber } from '../../../core/numbers'
import { type BuiltPort, markedPort, openingText, standingPlace } from '../../design/built-port'
import { isPort } from './ports'
import { elTag, type LayoutOptions } from './wording'

/** The single driver's elements carry no sizes: the form has them. */
export interface OpeningOptions extends LayoutOptions {
  singleDriverCutOutMm?: number
  singleDriverPort?: BuiltPort
}

/** The hole that a driver or port needs, and what it is cut into. */
interface Opening extends Hole {
  panel: string
  /** mm behind the baffle */
  depth: number
}

/** None for other elements, and where a size isn't known. */
function openingOf(element: DesignElement, options: OpeningOptions): Opening | undefined {
  const { iW = 0, iH = 0, iD = 0 } = options.bd ?? {}
  const hole = isPort(element) ? mouthOf(element, options) : cutOutOf(element, options)
  if (!hole?.width || !(iW > 0 && iH > 0 && iD > 0)) return undefined
  const { nx, ny, nz } = standingPlace(element, hole, { iW, iH })
  const place = { ...hole, x: nx * iW, y: ny * iH, depth: nz * iD }
  if (element.type === ET.GROUP_DRIVER && place.depth <= ALIGNMENT_DEPTH) return { ...place, panel: 'baffle' }
  if (element.type !== ET.GROUP_PORT) return { ...place, panel: panelAt(nz) }
  if (element.exitWall === 'side') return { ...place, x: place.depth, panel: nx < 0.5 ? 'left' : 'right' }
  // A marker stands a little way inside the cabinet.
  return { ...place, panel: nz > 0.5 ? 'back' : 'baffle' }
}

const mouthOf = (port: DesignElement, { singleDriverPort }: OpeningOptions) =>
  port.type === ET.PORT ? singleDriverPort : markedPort(port)

function cutOutOf({ type, sdCm2, basketIn }: DesignElement, { singleDriverCutOutMm = 0 }: OpeningOptions) {
  const ofGroup = cutOutFor(2 * coneRadiusMm(storedNumber(sdCm2, 0)), storedNumber(basketIn, 0) * MM_PER_INCH)
  const diameter = type === ET.DRIVER ? singleDriverCutOutMm : type === ET.GROUP_DRIVER ? ofGroup : 0
  return { width: diameter, height: diameter, isSlot: false }
}

const sizeOf = ({ width, height, isSlot }: Hole) =>
  `(${openingText({ width: Math.round(width), height: Math.round(height), isSlot })})`

/** Says so where the holes for two drivers or ports would run into each other. */
export function openingsWarning(a: DesignElement, b: DesignElement, options: OpeningOptions = {}): string[] {
  const [one, other] = [openingOf(a, options), openingOf(b, options)]
  if (!one || !other || one.panel !== other.panel || !holesMeet(one, other)) return []
  const isBehind = one.panel === 'inner' && Math.abs(one.depth - other.depth) > (options.bd?.T ?? 18)
  if (isBehind) return []
  const [from, to] = [`${elTag(a)} ${sizeOf(one)}`, `${elTag(b)} ${sizeOf(other)}`]
  const apart = Math.round(Math.hypot(one.x - other.x, one.y - other.y))
  return [
    `${from} TUMPANG TINDIH dengan ${to} — jarak pusat-ke-pusat hanya ≈${apart}mm, jadi lubang keduanya saling memotong. Geser salah satunya menjauh.`,
  ]
}

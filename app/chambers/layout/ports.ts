/*
 * Finds ports that sit too near a panel, cut into a driver's cone or run out of the cabinet, in
 * three checks that don't depend on each other. Places are shares of the cavity and bores are
 * stored in centimetres; both are brought to millimetres before they are compared. For the single
 * driver's port the options fill in the bore and give the length. Where a cavity length that a
 * check needs is missing, it gives no warning.
 */
import { type DesignElement, ET } from '../../../contract/design-element'
import { coneRadiusMm } from '../../../core/geometry/cone'
import { courseOf, LENGTH_FIELD, placeOf, SHARE_FIELD } from '../../../core/geometry/interior/element-place'
import {
  freeCornersOf,
  freeEndsOf,
  isPanel,
  isTransverse,
  turnOf,
} from '../../../core/geometry/interior/panel-record'
import { storedNumber } from '../../../core/numbers'
import { axesOf, distanceFromFace } from './panel-plane'
import { AXIS_WORD, elTag, type LayoutOptions } from './wording'

/** The single driver's port carries neither its bore nor its length: the form has them. */
export interface PortOptions extends LayoutOptions {
  singleDriverPortDiamCm?: number
  /** The confirmed length, if there is one. */
  singleDriverPortLengthMm?: number | null
}

export const isPort = ({ type }: DesignElement) => type === ET.PORT || type === ET.GROUP_PORT

/**
 * A 0 falls through like a missing value: first the element's own bore, then the form's for the
 * single driver's port, then 7 cm. A group's port never takes the form's bore. 6.8 cm comes out as
 * 68 mm.
 */
export function boreMmOf(port: DesignElement, opts?: PortOptions): number {
  const ofForm = port.type === ET.PORT ? opts?.singleDriverPortDiamCm : 0
  return (storedNumber(port.portDiamCm, 0) || ofForm || 7) * 10
}

const withBore = (port: DesignElement, boreMm: number) => `${elTag(port)} (Ø${(boreMm / 10).toFixed(1)}cm)`

/**
 * distanceFromFace takes a panel to be straight, so turned shelves have to be left out before it
 * is asked.
 */
const liesAlongPorts = (panel: DesignElement) =>
  panel.type === ET.H_BRACE ||
  !(isTransverse(panel) || turnOf(panel) || freeCornersOf(panel) || freeEndsOf(panel))

/** Braces and straight lateral shelves whose middle plane is less than one bore from the port's centre line. */
export function panelsTooCloseTo(port: DesignElement, elements: DesignElement[], opts?: PortOptions) {
  if (!opts?.bd?.iW || !isPort(port)) return []
  return elements
    .filter(panel => isPanel(panel) && liesAlongPorts(panel))
    .flatMap(panel => {
      const length = opts.bd?.[LENGTH_FIELD[axesOf(panel)[0]]] ?? 0
      // Runs from centre line to middle plane, with neither half the bore nor half the thickness
      // taken off. In a height of 600, a brace at 0.5 and a port at 0.4 are 60 mm apart, less than
      // a bore of 70; a port at 0.38 is 72 mm away and isn't reported.
      const share = distanceFromFace(panel, port)
      return length > 0 && share < boreMmOf(port, opts) / length ? { panel, distanceMm: share * length } : []
    })
}

export function computePortClearanceWarnings(elements: DesignElement[], opts?: PortOptions): string[] {
  return elements.flatMap(port =>
    panelsTooCloseTo(port, elements, opts).map(({ panel, distanceMm }) => {
      const bore = boreMmOf(port, opts)
      return `${withBore(port, bore)} hanya berjarak ≈${Math.round(distanceMm)}mm dari ${elTag(panel)} — kurang dari 1× diameter port (≈${Math.round(bore)}mm) yang direkomendasikan untuk clearance udara. Risiko chuffing/port terhalang — geser port atau ${panel.type === ET.H_BRACE ? 'brace' : 'sekat'} menjauh.`
    }),
  )
}

/** A group's port that cuts into the cone of one of the group's drivers. */
export function computeDriverPortClearanceWarnings(
  elements: DesignElement[],
  opts?: LayoutOptions,
): string[] {
  const { iW, iH, iD } = opts?.bd ?? {}
  if (!iW || !iH || !iD) return []
  const warningOf = (port: DesignElement, driver: DesignElement) => {
    const coneRadius = coneRadiusMm(storedNumber(driver.sdCm2, 0))
    const radii = coneRadius + boreMmOf(port) / 2
    const [a, b] = [placeOf(port), placeOf(driver)]
    const distance = Math.hypot((a.nx - b.nx) * iW, (a.ny - b.ny) * iH, (a.nz - b.nz) * iD)
    if (!(coneRadius > 0 && distance < radii)) return []
    // With a cone radius of 80 and a bore of 70 the radii sum to 115, so centres 100 apart overlap
    // by 15. Each figure is rounded by itself, and the printed ones may therefore disagree by 1.
    const [cone, overlap, apart, sum] = [coneRadius, radii - distance, distance, radii].map(Math.round)
    return `${withBore(port, boreMmOf(port))} TUMPANG TINDIH dengan driver ${elTag(driver)} (radius cone ≈${cone}mm) sejauh ≈${overlap}mm — jarak pusat-ke-pusat hanya ≈${apart}mm, padahal radius driver+port = ≈${sum}mm. Lubang port akan memotong area cone driver secara fisik — geser portUnits (verticalOffset/acousticOffset untuk unit exitWall:'side') atau portLateralOffset/portVerticalOffset/portAcousticOffset menjauh dari driver ini.`
  }
  // Without the test for a groupId, ports and drivers that have none would match each other as one
  // group.
  return elements
    .filter(({ type, groupId }) => type === ET.GROUP_PORT && groupId)
    .flatMap(port =>
      elements
        .filter(({ type, groupId }) => type === ET.GROUP_DRIVER && groupId === port.groupId)
        .flatMap(driver => warningOf(port, driver)),
    )
}

/**
 * Ordered from share 0 to share 1 of the axis. A port that runs towards 0 reads its pair
 * backwards, from a copy, because the table is shared.
 */
const WALLS = { x: ['dinding kiri', 'dinding kanan'], z: ['baffle', 'panel belakang'] } as const

/** A tube that runs out through the wall opposite, or begins outside the cabinet. */
export function computePortProtrusionWarnings(elements: DesignElement[], opts: PortOptions = {}): string[] {
  return elements.filter(isPort).flatMap(port => {
    const { axis, share, direction } = courseOf(port)
    const room = opts.bd?.[LENGTH_FIELD[axis]]
    const length =
      port.type === ET.PORT
        ? storedNumber(opts.singleDriverPortLengthMm, 0)
        : storedNumber(port.portLenCm, 0) * 10
    if (!room || length <= 0) return []
    const [own, opposite] = direction > 0 ? WALLS[axis] : WALLS[axis].toReversed()
    const place = Math.round(share * room)
    // Measured from the wall behind the tube, whichever way it runs. In a depth of 300, a tube of
    // 280 placed at 30 ends at 310, which is 10 mm too far. Running the other way from 270 it does
    // the same, as 300 − 270 is 30 again.
    const throat = direction > 0 ? place : room - place
    const mouth = throat + length
    // Asked first, so a port that begins outside and also overruns tells only of the overrun.
    if (mouth > room)
      return `${elTag(port)}: ujung tube (≈${mouth}mm dari ${own}) melebihi ${AXIS_WORD[axis]} internal kabinet (${room}mm) sejauh ≈${mouth - room}mm — port secara fisik akan menembus/menonjol keluar ${opposite} pada panjang ini. Pendekkan portLengthMm, atau geser port lebih dekat ke ${own}.`
    return throat < 0
      ? `${elTag(port)}: posisi port (≈${place}mm) berada di luar${own === 'baffle' ? '/di depan' : ''} ${own} — periksa posisi ${SHARE_FIELD[axis]}.`
      : []
  })
}

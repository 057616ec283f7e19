import type { BoxDims } from '../../contract/box-dims'
import type { DesignElement } from '../../contract/design-element'
import type { DriverGroup } from '../../contract/driver-group'
import type { Port, PortRecommendation, SimulateRequest } from '../../contract/simulation'
import { type Place, placeOf } from '../../core/geometry/interior/element-place'
import { middleWithin, rounded, storedSize } from '../../core/numbers'
import { takesShare } from '../../core/takes-share'

interface Opening {
  /** mm; both are the bore of a round port. */
  width: number
  height: number
  isSlot: boolean
}

/** A port as it is to be built. Whoever draws, letters or lists one goes by this record. */
export interface BuiltPort extends Opening {
  count: number
  /** cm; absent where it was neither simulated nor typed. */
  length?: number
}

/** cm, as far as a port is drawn whose length isn't known. */
export const USUAL_LENGTH = 15

/** The chains that count before the box type: one behind the cone takes the port's place, as one ahead does in a bandpass. */
type Chains = SimulateRequest['box']['internal']

export const hasPort = (boxType: string, { segments, frontSegments }: Chains = {}) =>
  !segments?.length && (boxType === 'ported' || (boxType === 'bandpass' && !frontSegments?.length))

/** A new group is typed as ported, whatever is put into it. A tweeter is closed at its back, and has no port. */
export const groupHasPort = ({ driver, boxType, internal }: DriverGroup) =>
  hasPort(boxType, internal ?? {}) && takesShare({ driver })

/** A port's fields as they were typed. */
type AskedPort = { [Field in keyof Port]?: Port[Field] | null }

/** The simulated size goes before the typed one: an opening too small for its tuning is simulated wider. */
export function builtPort(asked: AskedPort, simulated?: Partial<PortRecommendation>): BuiltPort {
  const { shape, widthMm, heightMm, diameter, count } = simulated?.count ? simulated : asked
  const isSlot = shape === 'slot'
  const length = storedSize(asked.lengthMm, 0) / 10 || simulated?.length
  const bore = rounded(10 * storedSize(diameter, 7), 1)
  return {
    width: isSlot ? storedSize(widthMm, bore) : bore,
    height: isSlot ? storedSize(heightMm, bore) : bore,
    isSlot,
    count: Math.round(storedSize(count, 1)),
    ...(length && { length }),
  }
}

/** A driver group's marker carries the sizes of its port. */
export function markedPort({ portDiamCm, slotWidthMm, portLenCm }: Partial<DesignElement>): BuiltPort {
  const height = rounded(10 * storedSize(portDiamCm, 7), 1)
  const width = storedSize(slotWidthMm, 0)
  return {
    width: width || height,
    height,
    isSlot: width > 0,
    count: 1,
    length: storedSize(portLenCm, 0) || undefined,
  }
}

/** A port's element, as far as it tells where the port is. */
export type PlacedPort = Partial<Place & Pick<DesignElement, 'exitWall'>>

/** Where a port stands: where it was put. A slot that would cross a wall there stands against it. */
export function standingPlace(
  element: PlacedPort,
  { width, height, isSlot }: Opening,
  { iW, iH }: Pick<BoxDims, 'iW' | 'iH'>,
): Place {
  const place = placeOf(element)
  if (!isSlot || element.exitWall === 'side') return place
  const [nx, ny] = [middleWithin(place.nx, width / iW, 0, 1), middleWithin(place.ny, height / iH, 0, 1)]
  return { ...place, nx, ny }
}

/** "Ø7cm", or a slot's "545×90mm" */
export const openingText = ({ width, height, isSlot }: Opening) =>
  isSlot ? `${width}×${height}mm` : `Ø${height / 10}cm`

/** " × 2pc"; a single port needs no count. */
export const countText = ({ count }: BuiltPort) => (count > 1 ? ` × ${count}pc` : '')

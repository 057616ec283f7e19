import type { Chamber, ChamberModel } from '../../contract/chamber-model'
import type { DesignElement } from '../../contract/design-element'
import { DRIVER_FIELDS, inServerUnit, underServerNames } from '../../contract/driver-figures'
import type { NetworkSegment } from '../../contract/network-segment'
import type { BoxType, DriverParams, Port, Shell, SimulateRequest } from '../../contract/simulation'
import { boxDims } from './box-dims'
import { type Form, numberIn } from './form-values'

export const driverParams = (form: Form): DriverParams =>
  underServerNames(DRIVER_FIELDS, field => inServerUnit(field, numberIn(form, field)))

/** What the designer knows about the inside of the box. */
export interface Interior {
  /** Litres taken by braces and shelves. */
  braceVolume?: number
  chambers?: ChamberModel
  elements?: DesignElement[]
}

/** The two chambers that a divider makes, the driver's own first; none while neither owns it. */
function dividedChambers({ chambers, elements }: Interior): Chamber[] {
  const [a, b] = chambers?.valid ? chambers.chambers : []
  const driver = elements?.find(element => element.type === 'driver')
  const owner = driver && [a, b].find(chamber => chamber?.driverIds.includes(driver.id))
  return b && owner ? [owner, owner === a ? b : a] : []
}

export const isDivided = (interior: Interior) => dividedChambers(interior).length > 0

/** Whether a port stands in the other chamber than the driver. A ported box is simulated as if they shared one. */
export const isPortBeyondDivider = (interior: Interior) =>
  Boolean(dividedChambers(interior)[1]?.portIds.length)

/** Litres of both chambers where a divider makes two and one owns the driver, else of the whole box less its braces. */
export function simulatedVolumes(
  boxType: string,
  boxVolume: number,
  interior: Interior,
): Pick<SimulateRequest['box'], 'volume' | 'volumeBeyondDivider'> {
  const [owner, other] = dividedChambers(interior)
  if (!owner) return { volume: Math.max(1, boxVolume - (interior.braceVolume ?? 0)) }
  // The driver of a bandpass box plays into both, whichever owns it: the chamber without the port is the closed one.
  const isVented = boxType === 'bandpass' && owner.portIds.length > 0 && !other.portIds.length
  const [behind, beyond] = isVented ? [other, owner] : [owner, other]
  return { volume: Math.max(1, behind.actualVb), volumeBeyondDivider: beyond.actualVb }
}

/** The duct and chamber chains behind and ahead of the cone. */
interface Chains {
  rear?: NetworkSegment[]
  front?: NetworkSegment[]
}

/** A chain that was built goes along whatever the box type: changing the type must not drop geometry. */
export function boxRecord(form: Form, interior: Interior, { rear, front }: Chains): SimulateRequest['box'] {
  const internal = {
    ...(rear?.length && { segments: rear }),
    ...(front?.length && { frontSegments: front }),
  }
  const type = form('boxType') as BoxType
  const { volume, ...beyond } = simulatedVolumes(type, numberIn(form, 'boxVolume'), interior)
  return {
    type,
    volume,
    tuningFreq: numberIn(form, 'tuningFreq'),
    alignment: form('alignment') as SimulateRequest['box']['alignment'],
    // A chain has the volumes of its own chambers.
    ...(Object.keys(internal).length ? { internal } : beyond),
  }
}

/** With a slot width the diameter slider is the slot's height. */
export function portRecord(form: Form): Port {
  const diameter = numberIn(form, 'portDiam')
  const slotWidth = numberIn(form, 'slotPortW')
  const builtLength = numberIn(form, 'portLengthMm')
  return {
    diameter,
    count: numberIn(form, 'portCount'),
    ...(slotWidth > 0 && { shape: 'slot', widthMm: slotWidth * 10, heightMm: (diameter || 7) * 10 }),
    ...(builtLength > 0 && { lengthMm: builtLength }),
  }
}

/** A value that the chosen shape doesn't use is sent as 0, whatever its hidden field holds. */
export function shellRecord(form: Form): Shell {
  const { tiltDeg, taperDeg, noseWidthMm, noseLengthMm } = boxDims(form)
  return {
    material: form('material') as Shell['material'],
    damping: form('damping') as Shell['damping'],
    bracing: form('bracingType') as Shell['bracing'],
    wallThick: numberIn(form, 'wallThick'),
    W: numberIn(form, 'boxW'),
    H: numberIn(form, 'boxH'),
    D: numberIn(form, 'boxD'),
    massLoadingKgM2: numberIn(form, 'massLoadingKgM2'),
    tiltDeg,
    taperDeg,
    noseWidthMm,
    noseLengthMm,
  }
}

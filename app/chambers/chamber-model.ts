import type {
  Chamber,
  ChamberId,
  ChamberModel,
  ChamberTypes,
  InvalidChamberModel,
} from '../../contract/chamber-model'
import { type DesignElement, ET } from '../../contract/design-element'
import {
  placeOf,
  SHARE_FIELD,
  SPAN_FIELDS,
  type Span,
  spanOf,
} from '../../core/geometry/interior/element-place'
import {
  isAcousticDivider,
  isStructuralPanel,
  isTransverse,
  thicknessOf,
} from '../../core/geometry/interior/panel-record'
import { asItStands } from '../../core/geometry/interior/shelf-in-plan'
import { storedNumber } from '../../core/numbers'
import { displacementOf, type InnerSize, MM3_PER_LITER, withoutNegatives } from './displacement'

/** Volumes in litres. */
export interface ChamberInput {
  bd: InnerSize
  /** The typed volume. It is shared out, never derived from the geometry. */
  boxVolume: number
  elements?: DesignElement[]
  /** Taken by all structural panels. */
  braceVolOffset?: number
  /** What is simulated when no divider splits the box. */
  actualVbSingle?: number
  chamberTypes?: ChamberTypes
}

const CHAMBER_IDS: ChamberId[] = ['chamber-a', 'chamber-b']
/** A panel that touches the divider doesn't cross it, mm. */
const CONTAINMENT = 1e-6

/** How the box volume divides between one or two chambers. The rules have an order, and the first that fails decides. */
export function computeChamberModel(state: ChamberInput): ChamberModel {
  if (state?.bd?.iW == null || state.bd.iH == null || state.bd.iD == null)
    throw new Error('computeChamberModel: state.bd {iW,iH,iD} required')
  const elements = (state.elements ?? []).map(element => asItStands(element, state.bd))
  const boxVolume = storedNumber(state.boxVolume, 0)
  const dividers = elements.filter(isAcousticDivider)
  if (dividers.length > 1)
    return { valid: false, error: 'MULTIPLE_ACOUSTIC_DIVIDERS', count: dividers.length }
  if (dividers.length) return twoChambers(dividers[0], { ...state, elements, boxVolume })

  const displacement = state.braceVolOffset ?? 0
  const actualVb = state.actualVbSingle ?? Math.max(1, boxVolume - displacement)
  return {
    valid: true,
    chambers: [
      { id: 'chamber-a', fraction: 1, allocatedVb: boxVolume, displacement, actualVb, ...idsOf(elements) },
    ],
  }
}

const ofKind = (elements: DesignElement[], kind: string) => elements.filter(({ type }) => type === kind)

const idsOf = (elements: DesignElement[]) => ({
  driverIds: ofKind(elements, ET.DRIVER).map(({ id }) => id),
  portIds: ofKind(elements, ET.PORT).map(({ id }) => id),
})

/** The axis on which a shelf has its position. */
const axisOf = (shelf: DesignElement) => (isTransverse(shelf) ? 'z' : 'x')

/** The two faces of a shelf that stood square at its position on this axis, mm. */
function facesOf(shelf: DesignElement, axis: 'x' | 'z', length: number): Span {
  const middle = placeOf(shelf)[SHARE_FIELD[axis]] * length
  return [middle - thicknessOf(shelf) / 2, middle + thicknessOf(shelf) / 2]
}

/** What a structural panel covers of the divider's axis, mm. A brace counts as whole whatever its spans. */
function extentOf(panel: DesignElement, axis: 'x' | 'z', length: number): Span {
  if (panel.type === ET.H_BRACE) return [0, length]
  const runsAlong = axisOf(panel) !== axis && SPAN_FIELDS[axis].every(field => panel[field] != null)
  if (!runsAlong) return facesOf(panel, axis, length)
  const [low, high] = spanOf(panel, axis)
  return [low * length, high * length]
}

function twoChambers(
  divider: DesignElement,
  { bd, boxVolume, elements, chamberTypes }: ChamberInput & { elements: DesignElement[] },
): ChamberModel {
  const { iW, iH, iD } = withoutNegatives(bd)
  const axis = axisOf(divider)
  const [length, crossSection] = axis === 'z' ? [iD, iW * iH] : [iW, iD * iH]
  const [nearFace, farFace] = facesOf(divider, axis, length)
  const air = [nearFace, length - farFace]
  if (air.some(mm => mm <= 0))
    return { valid: false, error: 'DIVIDER_POSITION_INVALID', rawAirA: air[0], rawAirB: air[1] }

  const displaced = [0, 0]
  let crossing: DesignElement | undefined
  for (const panel of elements.filter(isStructuralPanel)) {
    const [low, high] = extentOf(panel, axis, length)
    const litres = Math.max(0, displacementOf(panel, bd))
    if (high <= nearFace + CONTAINMENT) displaced[0] += litres
    else if (low >= farFace - CONTAINMENT) displaced[1] += litres
    else crossing = panel
  }
  if (crossing) return { valid: false, error: 'BRACE_CROSSES_DIVIDER', elementId: crossing.id }

  const capacityOf = (mm: number) => (mm * crossSection) / MM3_PER_LITER
  const chambers = CHAMBER_IDS.map((id, i): Chamber => {
    const fraction = air[i] / (air[0] + air[1])
    const allocatedVb = boxVolume * fraction
    return {
      id,
      fraction,
      allocatedVb,
      displacement: displaced[i],
      actualVb: allocatedVb - displaced[i],
      physicalCapacity: capacityOf(air[i]),
      ...idsOf(elements.filter(({ chamberId }) => chamberId === id)),
    }
  })
  const [actualVbA, actualVbB] = chambers.map(({ actualVb }) => actualVb)
  if (!(actualVbA > 0 && actualVbB > 0))
    return { valid: false, error: 'CHAMBER_VOLUME_NON_POSITIVE', actualVbA, actualVbB }

  const physicalCapacityTotal = capacityOf(air[0] + air[1])
  return (
    faultOfOwnership(elements, chambers, chamberTypes) ?? {
      valid: true,
      chambers,
      dividerThickMm: thicknessOf(divider),
      physicalCapacityTotal,
      capacityWarning: boxVolume > physicalCapacityTotal,
    }
  )
}

/** A driver or port belongs to the chamber that it names, wherever it stands. */
function faultOfOwnership(
  elements: DesignElement[],
  chambers: Chamber[],
  types?: ChamberTypes,
): InvalidChamberModel | undefined {
  const owned = [...ofKind(elements, ET.DRIVER), ...ofKind(elements, ET.PORT)]
  const missing = owned.filter(({ chamberId }) => !chamberId).map(({ type, id }) => ({ kind: type, id }))
  if (missing.length) return { valid: false, error: 'MISSING_OWNERSHIP', missing }

  const invalid = owned
    .filter(({ chamberId }) => !CHAMBER_IDS.some(id => id === chamberId))
    .map(({ type, id, chamberId = '' }) => ({ kind: type, id, chamberId }))
  if (invalid.length) return { valid: false, error: 'INVALID_CHAMBER_ID', invalid }

  const sealed = chambers.filter(({ id, portIds }) => portIds.length && types?.[id] !== 'ported')
  if (sealed.length)
    return { valid: false, error: 'SEALED_CHAMBER_WITH_PORT', chambers: sealed.map(({ id }) => id) }
}

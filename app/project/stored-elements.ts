import type { DesignElement } from '../../contract/design-element'
import { SPAN_FIELDS } from '../../core/geometry/interior/element-place'
import { CORNER_NAMES } from '../../core/geometry/interior/panel-record'
import { isRecord } from '../../core/is-record'
import { storedNumber } from '../../core/numbers'

const PLACE = ['nx', 'ny', 'nz']

/** The fields of an element that hold a number. */
const FIGURES = [
  PLACE,
  ...Object.values(SPAN_FIELDS),
  [
    'thickMm',
    'holeR',
    'holeRWidthMm',
    'angleDeg',
    'radiusMm',
    'widthMm',
    'heightMm',
    'sizeMm',
    'frontXmm',
    'rearXmm',
    'rearZmm',
  ],
  [
    'groupIndex',
    'unitIndex',
    'quantity',
    'sdCm2',
    'basketIn',
    'portDiamCm',
    'slotWidthMm',
    'portLenCm',
    'portUnitIndex',
  ],
  [
    'segIndex',
    'lengthMm',
    'areaCm2',
    'volumeL',
    'azimuthDeg',
    'elevationDeg',
    'mouthWidthMm',
    'mouthHeightMm',
  ],
].flat()

/** Numbers written as text become numbers. What is no number at all is left out, and reads as missing. */
function mendFigures(record: object, names: readonly string[]): void {
  for (const [name, value] of Object.entries(record)) {
    if (value === null || !names.includes(name)) continue
    const number = storedNumber(value, Number.NaN)
    if (Number.isNaN(number)) Reflect.deleteProperty(record, name)
    else Reflect.set(record, name, number)
  }
}

/** Mends the points of an outline, and tells whether each of them has both its shares. */
const arePoints = (points: unknown[], shares: string[]) =>
  points.every(point => {
    if (!isRecord(point)) return false
    mendFigures(point, shares)
    return shares.every(share => typeof point[share] === 'number')
  })

const pointsNamed = (outline: unknown, names: readonly string[]) =>
  names.map(name => (isRecord(outline) ? outline[name] : undefined))

function mend(element: DesignElement): void {
  mendFigures(element, FIGURES)
  for (const hole of element.holes ?? []) mendFigures(hole, PLACE)
  const { corners, planPoints, polyPoints, facing } = element
  if (!Number.isNaN(storedNumber(facing, Number.NaN))) element.facing = Number(facing)
  // Without a broken outline the panel has the plain form that is stored beneath it.
  if (corners && !arePoints(pointsNamed(corners, CORNER_NAMES), ['nz', 'ny'])) element.corners = null
  if (planPoints && !arePoints(pointsNamed(planPoints, ['p1', 'p2']), ['nx', 'nz'])) element.planPoints = null
  const isOutline = Array.isArray(polyPoints) && polyPoints.length >= 3 && arePoints(polyPoints, ['nx', 'nz'])
  if (polyPoints && !isOutline) element.polyPoints = null
}

/** Makes a file's elements fit to be edited, in place. What nothing here knows of is kept, and is saved again. */
export function mendElements(elements: DesignElement[]): void {
  const taken = new Set(elements.map(({ id }) => id))
  let free = 1
  for (const element of elements) {
    mend(element)
    // Without an id it could be neither selected nor deleted.
    while (taken.has(free)) free++
    element.id ??= free++
  }
}

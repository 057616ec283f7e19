import type { ArrayUnit, DriverGroup, PortUnit } from '../../../contract/driver-group'
import { coneRadiusMm, FLANGE_PER_CONE } from '../../../core/geometry/cone'
import { storedNumber, wholeCount } from '../../../core/numbers'

/** More than any cabinet holds; a quantity of millions is the server's to refuse and must not stop the page. */
const MOST_UNITS = 64
/** mm by which a unit may miss its default place and still count as unmoved. */
const TOLERANCE = 0.01

const unitCount = (group: DriverGroup) => Math.min(MOST_UNITS, wholeCount(group.quantity))

/** cm² */
export const coneArea = (group: DriverGroup): number => Math.max(0, storedNumber(group.driver?.Sd)) || 100

function storedUnits(group: DriverGroup): ArrayUnit[] {
  const units = group.array?.units
  return Array.isArray(units) ? units : []
}

/** Units stand in one level row about the group's centre, 2.3 flange radii apart. */
function defaultUnit(index: number, count: number, coneAreaCm2: number): ArrayUnit {
  const flangeRadius = coneRadiusMm(coneAreaCm2) * FLANGE_PER_CONE
  const lateralOffset = (index - (count - 1) / 2) * 2.3 * flangeRadius
  return { lateralOffset, verticalOffset: 0, acousticOffset: 0 }
}

function isMoved(units: ArrayUnit[], index: number, coneAreaCm2: number): boolean {
  const home = defaultUnit(index, units.length, coneAreaCm2)
  return (['lateralOffset', 'verticalOffset', 'acousticOffset'] as const).some(
    axis => Math.abs(storedNumber(units[index]?.[axis]) - home[axis]) > TOLERANCE,
  )
}

/** Gives a group of several drivers exactly one unit for each, and returns them; null for a single driver. */
export function ensureGroupArrayUnits(group: DriverGroup): ArrayUnit[] | null {
  const count = unitCount(group)
  if (count === 1) return null
  const stored = storedUnits(group)
  const units = Array.from({ length: count }, (_, i) => stored[i] ?? defaultUnit(i, count, coneArea(group)))
  group.array = { ...group.array, units }
  return units
}

/** Whether somebody has moved a unit. Only then the group is simulated as several sources. */
export function groupHasRealUnitPositions(group: DriverGroup): boolean {
  const units = storedUnits(group)
  if (units.length < 2 || units.length !== unitCount(group)) return false
  return units.some((_, i) => isMoved(units, i, coneArea(group)))
}

/**
 * After a change of a group's quantity or cone area: the units that nobody has moved take their places in the new
 * row. Left where they were, they would count as moved, and a third driver would stand inside the second.
 */
export function realignUnits(group: DriverGroup, formerConeArea: number): void {
  const units = storedUnits(group)
  if (!units.length) return
  // A single driver keeps the row that it had, for when there are several again.
  const count = unitCount(group) > 1 ? unitCount(group) : units.length
  const realigned = units
    .slice(0, count)
    .map((unit, i) => (isMoved(units, i, formerConeArea) ? unit : defaultUnit(i, count, coneArea(group))))
  group.array = { ...group.array, units: realigned }
  ensureGroupArrayUnits(group)
}

/** The ports' own places, which count only while there is exactly one for each port. */
export function ensureGroupPortUnits({ portUnits, portCount }: DriverGroup): PortUnit[] | null {
  return Array.isArray(portUnits) && portUnits.length === wholeCount(portCount) ? portUnits : null
}

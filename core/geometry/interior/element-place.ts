import type { DesignElement } from '../../../contract/design-element'
import { storedNumber } from '../../numbers'

// Where an interior element stands. Project files bring records with missing fields and numbers as text, so
// whoever computes with one reads it through these.

/** Across from the left wall, up from the floor, back from the baffle. */
export type Axis = 'x' | 'y' | 'z'

/** Shares of the inner cavity at the front. */
export interface Place {
  nx: number
  ny: number
  nz: number
}

export type Span = [low: number, high: number]

export const AXES: Axis[] = ['x', 'y', 'z']

export const SHARE_FIELD = { x: 'nx', y: 'ny', z: 'nz' } as const

/** The box's inner size along each axis. */
export const LENGTH_FIELD = { x: 'iW', y: 'iH', z: 'iD' } as const

export const SPAN_FIELDS = {
  x: ['spanNxStart', 'spanNxEnd'],
  y: ['spanNyStart', 'spanNyEnd'],
  z: ['spanNzStart', 'spanNzEnd'],
} as const

export type SpanField = (typeof SPAN_FIELDS)[Axis][number]
type Spanned = Pick<DesignElement, SpanField>

/** A missing share is the middle. */
export const placeOf = (element: Partial<Place> | null | undefined): Place => ({
  nx: storedNumber(element?.nx, 0.5),
  ny: storedNumber(element?.ny, 0.5),
  nz: storedNumber(element?.nz, 0.5),
})

/** Where a port's tube begins and which way it runs: away from the nearer wall. */
export function courseOf(port: DesignElement) {
  const axis = port.exitWall === 'side' ? 'x' : 'z'
  const share = placeOf(port)[SHARE_FIELD[axis]]
  return { axis, share, direction: share > 0.5 ? -1 : 1 } as const
}

/** Start and end as they are stored, which may be the wrong way round and beyond the walls. */
export function storedSpan(panel: Spanned, axis: Axis): [start: number, end: number] {
  const [start, end] = SPAN_FIELDS[axis]
  return [storedNumber(panel[start], 0), storedNumber(panel[end], 1)]
}

export const ordered = (a: number, b: number): Span => (a <= b ? [a, b] : [b, a])

export const spanOf = (panel: Spanned, axis: Axis): Span => ordered(...storedSpan(panel, axis))

/** Both ends included. */
export const isWithin = (value: number, [low, high]: Span) => value >= low && value <= high

export const atShare = ([from, to]: readonly [number, number], share: number) => from + share * (to - from)

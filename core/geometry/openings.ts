import type { Point } from './outline'

// The holes for drivers and ports, as the Engineering Drawing and the layout's checks see them.

/** The designer keeps what is dragged this share of the depth away from the walls. */
const AT_THE_WALL = 0.021

/** What an opening at this share of the inner depth is cut into. */
export const panelAt = (share: number): 'baffle' | 'back' | 'inner' =>
  share < AT_THE_WALL ? 'baffle' : share > 1 - AT_THE_WALL ? 'back' : 'inner'

/** mm by which a driver group may be moved back to align its sound: its drivers still stand in the baffle. */
export const ALIGNMENT_DEPTH = 100

/** What drawings say of a bandpass box's driver as long as it stands at a wall. */
export const NOT_IN_DIVIDER = 'belongs in the divider'

export const MM_PER_INCH = 25.4

/**
 * A driver's cut-out by its cone and its basket (0 when unknown): all three diameters, or all radii. The hole is
 * smaller than the basket that rests on its rim, and larger than the cone that passes through it.
 */
export const cutOutFor = (cone: number, basket: number) => (basket > 0 ? 0.87 * basket : 1.06 * cone)

/** A hole seen face-on, mm. Both sizes of a round one are its diameter. */
export interface Hole extends Point {
  width: number
  height: number
  isSlot: boolean
}

/** Each hole is a rectangle grown by a radius: a slot by none, and a circle from a mere point. */
export function holesMeet(a: Hole, b: Hole): boolean {
  const sum = (of: (one: Hole) => number) => of(a) + of(b)
  const gapX = Math.abs(a.x - b.x) - sum(({ isSlot, width }) => (isSlot ? width / 2 : 0))
  const gapY = Math.abs(a.y - b.y) - sum(({ isSlot, height }) => (isSlot ? height / 2 : 0))
  const radii = sum(({ isSlot, width }) => (isSlot ? 0 : width / 2))
  return Math.hypot(Math.max(0, gapX), Math.max(0, gapY)) <= radii
}

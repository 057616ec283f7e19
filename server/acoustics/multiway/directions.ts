import { SOUND_SPEED } from '../../../core/air'
import { type Group, quantityOf } from './checked-groups'

export type Direction = 'front' | 'rear' | 'right' | 'left'

export const inEachDirection = <Value>(
  valueIn: (direction: Direction) => Value,
): Record<Direction, Value> => ({
  front: valueIn('front'),
  rear: valueIn('rear'),
  right: valueIn('right'),
  left: valueIn('left'),
})

/** Where a driver stands on the plan, mm: backwards and to the right. All four listeners are level with it. */
export interface Place {
  depth: number
  side: number
}

/** The places of a group's drivers; one place when they aren't told apart. */
export function placesOf(group: Group): Place[] {
  const { array, acousticOffset: depth, lateralOffset: side } = group
  const count = quantityOf(group)
  const each = (placeOf: (i: number) => Place) => Array.from({ length: count }, (_, i) => placeOf(i))
  if (array?.units?.length) {
    const { units } = array
    return each(i => ({
      depth: depth + (units[i]?.acousticOffset ?? 0),
      side: side + (units[i]?.lateralOffset ?? 0),
    }))
  }
  if (array?.layout === 'linear' && array.axis !== 'vertical') {
    return each(i => ({ depth, side: side + (i - (count - 1) / 2) * (array.spacingMm ?? 0) }))
  }
  return [{ depth, side }]
}

/** How much further, mm, a distant listener is from a place than from the reference point. */
const DETOUR: Record<Direction, (place: Place) => number> = {
  front: ({ depth }) => depth,
  rear: ({ depth }) => -depth,
  right: ({ side }) => -side,
  left: ({ side }) => side,
}

/** How much later than from the reference point the sound of each place arrives, s. */
export const travelTimes = (places: readonly Place[], direction: Direction): number[] =>
  places.map(place => DETOUR[direction](place) / 1000 / SOUND_SPEED)

import { D2R } from '../../../../core/geometry/angles'
import { clamp } from '../../../../core/numbers'
import { C } from '../prediction/propagation'
import { acousticDepth, type Sub } from './sub-speakers'

/** The speed of sound in every formula for subwoofers, m/s. */
export const SOUND_C = C

/** How long sound takes for a distance in metres, ms. */
export const travelMs = (metres: number) => (metres / SOUND_C) * 1000

/** Where the audience is: 1 in front of the subwoofers, −1 for those that stand behind it. */
export type Direction = 1 | -1

/** Closer together than this, subwoofers count as standing in one line, m. */
const ONE_PLACE = 0.01

/**
 * The delay of each subwoofer, ms, so that every one starts as the wave of the rearmost passes it: the waves add
 * toward the audience and fall out of step toward the stage.
 */
export function computeEndFire(subs: readonly Sub[], toward: Direction = 1): number[] {
  const depths = subs.map(sub => toward * acousticDepth(sub))
  const rear = Math.min(...depths)
  if (Math.max(...depths) - rear < ONE_PLACE) return subs.map(() => 0)
  return depths.map(depth => travelMs(depth - rear))
}

/**
 * The delay of each subwoofer, ms, that bends a straight line into an arc of `arcAngleDeg`. The middle of the line is
 * the reference at 0 ms.
 */
export function computeArcDelay90(subs: readonly Pick<Sub, 'x'>[], arcAngleDeg: number): number[] {
  const xs = subs.map(({ x }) => x)
  const [left, right] = [Math.min(...xs), Math.max(...xs)]
  const half = (right - left) / 2
  if (half < ONE_PLACE) return subs.map(() => 0)
  // A point of the line at x lies R·(1 − cos θ) in front of the arc, with sin θ = x / R.
  const radius = half / Math.sin((arcAngleDeg / 2) * D2R)
  const delays = xs.map(x => {
    const sine = clamp((x - (left + right) / 2) / radius, -1, 1)
    return travelMs(radius * (1 - Math.cos(Math.asin(sine))))
  })
  const first = Math.min(...delays)
  return delays.map(delay => delay - first)
}

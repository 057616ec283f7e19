import { D2R } from '../../../../core/geometry/angles'
import { clamp } from '../../../../core/numbers'
import { C } from '../prediction/propagation'
import { acousticDepth, type Sub } from './sub-speakers'

/** The speed of sound in every formula for subwoofers, m/s. */
export const SOUND_C = C

/** How long sound takes for a distance in metres, ms. */
export const travelMs = (metres: number) => (metres / SOUND_C) * 1000

/** Closer together than this, subwoofers count as standing in one line, m. */
const ONE_PLACE = 0.01

/** Subwoofers that stand closer one behind the other work together, m. */
const ONE_SET = 5

/** What `law` says of the subwoofers at the stage, and of those at each delay tower by themselves. */
export function perSet<Value>(subs: readonly Sub[], law: (set: Sub[]) => Value[]): Value[] {
  const fromRear = [...subs.keys()].sort((a, b) => acousticDepth(subs[a]) - acousticDepth(subs[b]))
  const sets: number[][] = []
  for (const [k, i] of fromRear.entries()) {
    const isNext = k > 0 && acousticDepth(subs[i]) - acousticDepth(subs[fromRear[k - 1]]) <= ONE_SET
    if (isNext) sets.at(-1)!.push(i)
    else sets.push([i])
  }
  const values: Value[] = []
  for (const set of sets) {
    for (const [k, value] of law(set.map(i => subs[i])).entries()) values[set[k]] = value
  }
  return values
}

/** How long the subwoofers of a delay tower wait for the sound of those at the stage, ms. */
export function waitsForStage(subs: readonly Sub[]): number[] {
  const fronts = perSet(subs, set => set.map(() => Math.max(...set.map(acousticDepth))))
  return fronts.map(front => travelMs(front - Math.min(...fronts)))
}

/**
 * The delay of each subwoofer, ms, so that every one starts as the wave of the rearmost passes it: the waves add
 * toward the audience and fall out of step toward the stage.
 */
export function computeEndFire(subs: readonly Sub[]): number[] {
  const depths = subs.map(acousticDepth)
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

import { clamp } from '../../../../core/numbers'
import type { ArraySpeaker } from '../../model/array-project'
import { MAX_SPLAY } from '../../model/splay'

/** The angle of every joint of a flown array, degrees. One that was never set is straight. */
export const joints = ({ n, splays = [] }: ArraySpeaker): number[] =>
  Array.from({ length: Math.max(0, (n || 1) - 1) }, (_, i) => asSplay(splays[i]))

/** What is no number counts as 0°. */
export const asSplay = (angle: number | null | undefined) => clamp(Number(angle) || 0, 0, MAX_SPLAY)

/** The joints after a list of angles was typed, such as "1, 2; 3": those that it doesn't reach stay. */
export function typedJoints(speaker: ArraySpeaker, text: string): number[] {
  const typed = text
    .split(/[\s,;]+/)
    .filter(Boolean)
    .map(Number)
    .filter(Number.isFinite)
  return joints(speaker).map((angle, i) => (i < typed.length ? asSplay(typed[i]) : angle))
}

import { clamp } from '../../../../core/numbers'
import { typedNumber } from '../../../shell/input/typed-number'
import type { ArraySpeaker } from '../../model/array-project'
import { MAX_SPLAY } from '../../model/splay'

/** The angle of every joint of a flown array, degrees. One that was never set is straight. */
export const joints = ({ n, splays = [] }: ArraySpeaker): number[] =>
  Array.from({ length: Math.max(0, (n || 1) - 1) }, (_, i) => asSplay(splays[i]))

/** What is no number counts as 0°. */
export const asSplay = (angle: number | null | undefined) => clamp(Number(angle) || 0, 0, MAX_SPLAY)

/**
 * The joints after a list of angles was typed, such as "1, 2; 3": those that it doesn't reach stay. With a word among
 * them nobody knows whose angle is whose, and all stay.
 */
export function typedJoints(speaker: ArraySpeaker, text: string): number[] {
  const typed = text
    .split(/[\s,;]+/)
    .filter(Boolean)
    .map(typedNumber)
  const isList = typed.every(angle => angle !== undefined)
  return joints(speaker).map((angle, i) => (isList && i < typed.length ? asSplay(typed[i]) : angle))
}

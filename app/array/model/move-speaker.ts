import type { ArraySpeaker } from './array-project'

const LISTS = { x: 'elementX', y: 'elementY', z: 'elementZ' } as const

/** Puts a speaker elsewhere, m. The cabinets of a sub group go with it and keep their distances. */
export function moveSpeaker(speaker: ArraySpeaker, to: { x?: number; y?: number; z?: number }): void {
  for (const axis of ['x', 'y', 'z'] as const) {
    const shift = (to[axis] ?? speaker[axis]) - speaker[axis]
    if (!shift) continue
    speaker[axis] = to[axis]!
    const places = speaker[LISTS[axis]]
    // A cabinet without a height of its own already stands at the group's.
    places?.forEach((place, i) => {
      if (place != null) places[i] = place + shift
    })
  }
}

import type { ArrayProject, ArraySpeaker } from '../model/array-project'
import { MODELS } from '../model/loudspeakers/loudspeaker-catalogue'
import { autoSplay, isAimed } from '../model/splay'

type Audience = Pick<ArrayProject, 'aud' | 'areas'>

/**
 * Arrays to aim that have nobody in front of them, with the angles that they keep until somebody is: who enters a first
 * row at 45 m and then a last one at 80 m has had the last one at 40 m in between.
 */
const waiting = new Set<string>()

const keyOf = ({ id, tilt, splays }: ArraySpeaker, { projectId }: ArrayProject) =>
  JSON.stringify([projectId, id, tilt, splays])

/** Whether an array was aimed automatically, and nobody has set its angles since. */
export const isFollowing = (speaker: ArraySpeaker, project: ArrayProject) =>
  isAimed(speaker, project) || waiting.has(keyOf(speaker, project))

/** Aims an array. With nobody in front of it, it keeps its angles until somebody is. */
export function aim(speaker: ArraySpeaker, project: ArrayProject): void {
  if (!autoSplay(speaker, project)) waiting.add(keyOf(speaker, project))
}

/** A copy of an array that waits does so too. */
export function waitAlike(copy: ArraySpeaker, original: ArraySpeaker, project: ArrayProject): void {
  if (waiting.has(keyOf(original, project))) waiting.add(keyOf(copy, project))
}

/**
 * Aims those flown arrays anew that were aimed at the audience `before` the edit. `last` is the audience that the key
 * before this one has left: typing 40 passes through 4. Angles that a script has set in the same edit stay.
 */
export function followAudience(
  project: ArrayProject,
  last: Audience,
  before: Audience & Pick<ArrayProject, 'spk'>,
): void {
  const wasFollowing = (speaker: ArraySpeaker, { aud, areas }: Audience) =>
    isFollowing(speaker, { ...project, aud, areas })

  for (const speaker of project.spk) {
    if (MODELS.get(speaker.model)?.kind !== 'array' || !wasFollowing(speaker, last)) continue
    const former = before.spk.find(({ id }) => id === speaker.id)
    if (former && !wasFollowing(former, before)) continue
    if (former) Object.assign(speaker, { tilt: former.tilt, splays: former.splays })
    aim(speaker, project)
  }
}

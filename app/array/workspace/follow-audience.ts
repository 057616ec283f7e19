import type { ArrayProject, ArraySpeaker } from '../model/array-project'
import { MODELS } from '../model/loudspeakers/loudspeaker-catalogue'
import { autoSplay, isAimed } from '../model/splay'

type Audience = Pick<ArrayProject, 'aud' | 'areas'>

/**
 * Arrays with nobody left in front of them, with the angles that they keep until somebody is: who enters a first row at
 * 45 m and then a last one at 80 m has had the last one at 40 m in between.
 */
const waiting = new Set<string>()

/**
 * Aims those flown arrays anew that were aimed at the audience `before` the edit. `last` is the audience that the key
 * before this one has left: typing 40 passes through 4. Angles that a script has set in the same edit stay.
 */
export function followAudience(
  project: ArrayProject,
  last: Audience,
  before: Audience & Pick<ArrayProject, 'spk'>,
): void {
  const keyOf = ({ id, tilt, splays }: ArraySpeaker) => JSON.stringify([project.projectId, id, tilt, splays])
  const isFollowing = (speaker: ArraySpeaker, { aud, areas }: Audience) =>
    isAimed(speaker, { ...project, aud, areas }) || waiting.has(keyOf(speaker))

  for (const speaker of project.spk) {
    if (MODELS.get(speaker.model)?.kind !== 'array' || !isFollowing(speaker, last)) continue
    const former = before.spk.find(({ id }) => id === speaker.id)
    if (former && !isFollowing(former, before)) continue
    if (autoSplay(speaker, project)) continue
    if (former) Object.assign(speaker, { tilt: former.tilt, splays: former.splays })
    waiting.add(keyOf(speaker))
  }
}

import { tr } from '../../shell/i18n/tr'
import { toast } from '../../shell/page-helpers'
import type { ArraySpeaker } from '../model/array-project'
import { autoSplay } from '../model/splay'
import { commit, P } from './project-store'

/** Aims flown arrays at the audience, as one edit, and names those that have none in front of them. */
export function aimAtAudience(arrays: readonly ArraySpeaker[]): void {
  const unaimed = arrays.filter(speaker => !autoSplay(speaker, P))
  if (unaimed.length < arrays.length) commit()
  if (!unaimed.length) return
  const names = unaimed.map(({ name }) => name).join(', ')
  toast(`⚠ ${tr('array_splay_no_audience').replace('{names}', () => names)}`)
}

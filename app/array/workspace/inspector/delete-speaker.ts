/*
 * Removes that very record and moves the selection off it before reporting the change.
 */
import type { ArraySpeaker } from '../../model/array-project'
import { changed, P } from '../project-store'
import { select } from '../select'

export function deleteSpeaker(speaker: ArraySpeaker): void {
  P.spk = P.spk.filter(other => other !== speaker)
  select('aud', null)
  changed()
}

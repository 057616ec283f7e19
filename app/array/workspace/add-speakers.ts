import type { ArraySpeaker } from '../model/array-project'
import { newSpeaker } from '../model/default-project'
import { MODELS } from '../model/loudspeakers/loudspeaker-catalogue'
import { demandPlaces } from '../model/venue-limits'
import { demandRoomFor } from './cabinet-allowance'
import { aim } from './follow-audience'
import { commit, nextId, P } from './project-store'
import { chooseObject, selection } from './selection'

/** Cabinets of a flown array that is added without a count. */
export const USUAL_COUNT = 8
/** Height of a speaker that is added without one, m: a flown array hangs, a point box stands. */
const USUAL_HEIGHT = { array: 9, point: 2 }

/**
 * A speaker of a catalogue model with the next id, not yet in the project. A flown array without splays is aimed at
 * the audience.
 */
export function createSpeaker(modelKey: string, settings: Partial<ArraySpeaker> = {}): ArraySpeaker {
  const model = MODELS.get(modelKey)
  const kind = model?.kind ?? 'point'
  const speaker = newSpeaker(nextId(), model?.name ?? modelKey, modelKey, {
    x: 0,
    y: USUAL_HEIGHT[kind],
    z: 0,
    splays: [],
    ...(kind === 'array' && { n: USUAL_COUNT }),
    ...settings,
  })
  if (kind === 'array' && !speaker.splays?.length) aim(speaker, P)
  return speaker
}

/**
 * Adds speakers to the project, and to the zone that is selected, as one edit. The last one becomes the selection.
 * Throws when the venue is full.
 */
export function addSpeakers(...speakers: ArraySpeaker[]): void {
  demandPlaces(P, 'spk', speakers.length)
  demandRoomFor(speakers)
  const { sel } = selection
  for (const speaker of speakers) {
    if (sel.kind === 'zone' && sel.id !== null) speaker.zoneId = sel.id
    P.spk.push(speaker)
  }
  chooseObject('spk', speakers.at(-1)?.id ?? null)
  commit()
}

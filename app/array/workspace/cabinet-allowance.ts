import { messageOf } from '../../shell/message-of'
import { toast } from '../../shell/page-helpers'
import type { ArraySpeaker } from '../model/array-project'
import { MODELS } from '../model/loudspeakers/loudspeaker-catalogue'
import { cabinetsOfEach, demandCabinets, MOST_CABINETS_IN_ALL } from '../model/venue-limits'
import { P } from './project-store'

// No edit may pass the venue's limit: the next start would cut the project down, and its design file would be refused.

const cabinetsIn = (speakers: readonly ArraySpeaker[]) =>
  cabinetsOfEach(speakers, MODELS).reduce((sum, count) => sum + count, 0)

const cabinetsBeside = (speaker?: object) => cabinetsIn(P.spk.filter(other => other !== speaker))

/** The most cabinets that the others leave to this speaker. */
export const allowanceOf = (speaker: ArraySpeaker) =>
  Math.max(1, MOST_CABINETS_IN_ALL - cabinetsBeside(speaker))

/** Throws a text for the user unless so many more cabinets fit, or so many in place of a speaker's own. */
export const demandCount = (cabinets: number, inPlaceOf?: object) =>
  demandCabinets(cabinetsBeside(inPlaceOf) + cabinets)

/** The same for the cabinets of these speakers. */
export const demandRoomFor = (speakers: readonly ArraySpeaker[], inPlaceOf?: object) =>
  demandCount(cabinetsIn(speakers), inPlaceOf)

/** For an edit by hand, whose refusal becomes a notice. */
export function unlessRefused(edit: () => unknown): void {
  try {
    edit()
  } catch (refusal) {
    toast(`⚠ ${messageOf(refusal)}`)
  }
}

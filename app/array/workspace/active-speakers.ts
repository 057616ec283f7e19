import { page } from '../../shell/page'
import { isZoneMuted } from '../model/array-project'
import { MODELS } from '../model/loudspeakers/loudspeaker-catalogue'
import type { AcousticScene } from '../model/prediction/acoustic-scene'
import { type AcousticElement, activeElements } from '../model/prediction/elements'
import { P } from './project-store'
import { selection, soloed } from './selection'

/**
 * Every cabinet that sounds, as the newest coverage map began with them. What is shown beside the map reads this
 * list, so that map, response plot and level under the pointer agree.
 */
export let ELS: AcousticElement[] = []

export function rebuildEls(): void {
  ELS = activeElements(acousticScene())
}

/**
 * Speakers of a known model that neither they themselves nor their zone mute. A mute in the shared processing doesn't
 * count here, nor does solo.
 */
export const audibleSpeakers = () =>
  P.spk.filter(({ mute, zoneId, model }) => !mute && !isZoneMuted(P, zoneId) && MODELS.has(model))

/** All that the acoustic arithmetic reads, as it is now. */
export const acousticScene = (): AcousticScene => ({
  project: P,
  models: MODELS,
  dspProfile: speakerId => page.QuorselSystemSync?.getOutputForSpeaker(speakerId)?.processing,
  solo: selection.soloMode ? soloed() : null,
})

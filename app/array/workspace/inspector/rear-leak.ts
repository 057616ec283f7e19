import type { ArraySpeaker } from '../../model/array-project'
import type { LoudspeakerModel } from '../../model/loudspeakers/loudspeaker-model'
import { changed } from '../project-store'
import { num } from './number-field'

/** Shows the model's rear leak until the speaker is given one of its own. */
export function rearLeak(speaker: ArraySpeaker, model: LoudspeakerModel, title: string) {
  const shown = { at100Hz: speaker.rearLeakAt100Hz ?? model.rearLeak?.at100Hz }
  const take = () => {
    speaker.rearLeakAt100Hz = shown.at100Hz
    changed()
  }
  return num(shown, 'at100Hz', 'Rear-leak @100Hz (dB)', 0.5, { min: 0, max: 15, title, on: take })
}

import type { ArrayProject } from '../array-project'
import type { DspProfile } from '../dsp-profile'
import type { Catalogue } from '../loudspeakers/loudspeaker-catalogue'

/** All that the acoustic arithmetic reads of the workspace. Build one at the moment of the call: it is cheap. */
export interface AcousticScene {
  project: ArrayProject
  models: Catalogue
  /** A speaker's shared virtual processing, or null without one. */
  dspProfile?: (speakerId: number) => Partial<DspProfile> | null | undefined
  /** Present while solo mode is on. */
  solo?: Selection | null
}

/** The same scene with each speaker's processing read once: for a search that asks for its elements many times. */
export function withFixedProcessing(scene: AcousticScene): AcousticScene {
  const profiles = new Map(scene.project.spk.map(({ id }) => [id, scene.dspProfile?.(id)]))
  return { ...scene, dspProfile: id => profiles.get(id) }
}

/** The selection as solo mode reads it: ids and cabinet indices, never records. */
export interface Selection {
  /** Speakers ticked for gang edits. */
  ganged: ReadonlySet<number>
  selCabinet: { id: number; index: number } | null
  /** The multi-selected cabinets and their speaker. */
  multiSelGroupId: number | null
  multiSelCabinets: ReadonlySet<number>
  /** `kind` is "spk" for a speaker. */
  sel: { kind: string; id?: number | null } | null
}

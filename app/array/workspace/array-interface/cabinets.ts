/*
 * Changes a single cabinet of a speaker found by name: gain and mute in a flown array, delay in a
 * sub group. Both functions first refuse a speaker of the wrong sort, then an index out of range,
 * and only then write to the speaker's per-cabinet lists and commit. A refused call therefore
 * leaves those lists untouched.
 */
import { isSubGroup } from '../../model/array-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { noteDelayByHand } from '../../model/subwoofers/sub-alignment'
import { SubgridUnit } from '../../model/subwoofers/subgrid-unit'
import { acousticScene } from '../active-speakers'
import { findSpeaker } from '../find-by-name'
import { commit } from '../project-store'
import { givenNumbers } from './given-numbers'
import { type SpeakerSummary, speakerSummary } from './speaker-summary'

/** A cabinet of a speaker, counted from 0. */
interface CabinetAddress {
  name: string
  elementIndex: number
}

/** Trims or mutes one cabinet of a flown array. */
export function setElement(options: CabinetOptions) {
  const { name, elementIndex, muted } = options
  const { gainDb } = givenNumbers(options, 'gainDb')
  const speaker = findSpeaker(name)
  // A model that the catalogue doesn't know gets '?' and is refused below.
  const kind = MODELS.get(speaker.model)?.kind ?? '?'
  if (kind !== 'array' || speaker instanceof SubgridUnit) {
    throw new Error(
      `Speaker "${name}" bukan tipe array (model "${speaker.model}" adalah kind "${kind}") — ` +
        'tidak punya elemen individual untuk dikontrol.',
    )
  }
  // A missing or zero `n` counts as one cabinet, so only index 0 passes.
  const index = cabinetIndex(elementIndex, speaker.n || 1, n => `— speaker ini punya ${n} elemen`)
  // The lists may have gaps: a first gain at index 5 leaves 0 to 4 unset, which the result reads
  // as 0 dB and not muted.
  speaker.elementGainDb ??= []
  speaker.elementMuted ??= []
  if (gainDb !== undefined) speaker.elementGainDb[index] = gainDb
  // False unmutes; null or undefined leaves the mute as it was.
  if (muted != null) speaker.elementMuted[index] = Boolean(muted)
  commit()
  return {
    speaker: speakerSummary(speaker),
    elementIndex: index,
    elementGainDb: speaker.elementGainDb[index] ?? 0,
    elementMuted: Boolean(speaker.elementMuted[index]),
  }
}

interface CabinetOptions extends CabinetAddress {
  /** On top of the speaker's own gain. */
  gainDb?: number | null
  muted?: boolean | null
}

/** Delays one cabinet of a sub group, ms. */
export function setElementDelay(options: CabinetAddress & { id?: number; delayMs: number }): {
  speaker: SpeakerSummary
  elementIndex: number
  delayMs: number
} {
  const { name, id, elementIndex } = options
  const group = findSpeaker(name, id)
  if (group instanceof SubgridUnit || !isSubGroup(group)) {
    throw new Error(
      `Speaker "${name}" bukan subgrid group (sub composer) -- tidak punya elementDelayMs per-driver.`,
    )
  }
  // Without `elementX` the count is 0 and every index is refused.
  const count = group.elementX?.length ?? 0
  const index = cabinetIndex(elementIndex, count, n => `-- grup ini punya ${n} kabinet`)
  // Negative delays and values that aren't numbers become 0.
  const delayMs = Math.max(0, Number(options.delayMs) || 0)
  group.elementDelayMs ??= Array(count).fill(0)
  group.elementDelayMs[index] = delayMs
  // Runs once the new delay is in the group and before the commit.
  noteDelayByHand(group, acousticScene())
  commit()
  return { speaker: speakerSummary(group), elementIndex: index, delayMs }
}

/**
 * Rounds first: of 8 cabinets, 7.4 means the last one, while 7.5 becomes 8 and throws. NaN fails
 * both comparisons and throws too.
 */
function cabinetIndex(wanted: number, count: number, has: (count: number) => string): number {
  const index = Math.round(wanted)
  if (index >= 0 && index < count) return index
  throw new Error(`elementIndex ${index} di luar jangkauan ${has(count)} (index 0..${count - 1}).`)
}

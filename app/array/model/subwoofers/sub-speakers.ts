import { type ArrayProject, type ArraySpeaker, isSubGroup, type SubGroup } from '../array-project'
import type { Catalogue } from '../loudspeakers/loudspeaker-catalogue'
import { isSubRange } from '../loudspeakers/loudspeaker-model'
import type { AcousticScene } from '../prediction/acoustic-scene'
import { type AcousticElement, elementsOf } from '../prediction/elements'
import { SubgridUnit, subgridUnits } from './subgrid-unit'

/** A subwoofer: one that stands alone, or a cabinet of a sub group. Both have a place, a delay and a polarity. */
export type Sub = ArraySpeaker | SubgridUnit

/** Depth of the face that radiates, m. A subwoofer that stands alone has it at its `z`. */
export const acousticDepth = (sub: Sub) => (sub instanceof SubgridUnit ? sub.acousticZ : sub.z)

export const facesBack = (sub: Sub) => sub instanceof SubgridUnit && sub.facingBack

/** The elements of each subwoofer, none for a muted cabinet. The mute of a whole speaker doesn't matter. */
export function elementsOfSubs(subs: readonly Sub[], scene: AcousticScene): AcousticElement[][] {
  const groups = new Map<SubGroup, AcousticElement[]>()
  return subs.map(sub => {
    if (!(sub instanceof SubgridUnit)) return elementsOf(sub, scene)
    const elements = groups.get(sub.group) ?? elementsOf(sub.group, scene)
    groups.set(sub.group, elements)
    return elements.filter(({ elementIndex }) => elementIndex === sub.index)
  })
}

const isInRange = (models: Catalogue, wanted: boolean) => (speaker: ArraySpeaker) => {
  const model = models.get(speaker.model)
  return model !== undefined && isSubRange(model) === wanted
}

/** Single subwoofers and groups of them. Mutes don't matter. */
export const speakersWithSubs = ({ spk }: ArrayProject, models: Catalogue): ArraySpeaker[] =>
  spk.filter(isInRange(models, true))

/** The subwoofers of the project, cabinet by cabinet. Mutes don't matter. */
export const identifySubSpeakers = (project: ArrayProject, models: Catalogue): Sub[] =>
  eachCabinet(speakersWithSubs(project, models), models)

/** Every speaker of a known model that is no subwoofer. Mutes don't matter. */
export const identifyTopSpeakers = ({ spk }: ArrayProject, models: Catalogue): ArraySpeaker[] =>
  spk.filter(isInRange(models, false))

/** With the cabinets of each group in its place, and nothing twice. */
export function eachCabinet(subs: readonly Sub[], models: Catalogue): Sub[] {
  const cabinets = subs.flatMap(sub =>
    !(sub instanceof SubgridUnit) && isSubGroup(sub) ? subgridUnits(sub, models) : [sub],
  )
  const isSame = (a: Sub, b: Sub) =>
    a === b ||
    (a instanceof SubgridUnit && b instanceof SubgridUnit && a.group === b.group && a.index === b.index)
  return cabinets.filter((sub, i) => cabinets.findIndex(other => isSame(sub, other)) === i)
}

/** One label for each subwoofer that the speaker list shows: "Sub Array 1 (24 elemen)". */
export const subSpeakerLabels = (project: ArrayProject, models: Catalogue): string[] =>
  speakersWithSubs(project, models).map(speaker =>
    isSubGroup(speaker) ? `${speaker.name} (${speaker.elementX?.length ?? 0} elemen)` : speaker.name,
  )

/** About one subwoofer for two TOP speakers, always in pairs. A flown array counts once. */
export function recommendSubCount(topCount: number | undefined): number {
  if (!topCount || topCount < 0) return 0
  const count = Math.max(2, Math.round(topCount * 0.5))
  return count + (count % 2)
}

/** The number for the name of a new group, "Sub Array 3": one more than the largest in use. */
export function nextSubArrayIndex({ spk }: ArrayProject): number {
  const numbers = spk.map(({ name }) => Number(/^Sub Array (\d+)$/.exec(name)?.[1] ?? 0))
  return Math.max(0, ...numbers) + 1
}

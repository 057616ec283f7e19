import { numberOr0 } from '../../../../core/numbers'
import type { EqFilter } from '../../../../core/signal/filter-response'
import { type ArraySpeaker, isSubGroup, isZoneMuted, type SubGroup } from '../array-project'
import type { DspProfile } from '../dsp-profile'
import type { LoudspeakerModel } from '../loudspeakers/loudspeaker-model'
import { type AimFrame, along, basis, sub3, type Vector } from '../vectors'
import type { AcousticScene } from './acoustic-scene'
import { C } from './propagation'

/** One radiating cabinet. */
export interface AcousticElement {
  speakerId: number
  /** The cabinet's index within its speaker, 0 for a point box. */
  elementIndex: number
  /** Centre of the front face; of the box for a sub group's cabinet. */
  p: Vector
  /** A sub group's cabinet radiates from here, half a depth in front of `p`. All others radiate from `p`. */
  acousticP?: Vector
  b: AimFrame
  tilt: number
  m: LoudspeakerModel
  /** On-axis level at 1 m with every gain but the EQ's, dB SPL. */
  lvl: number
  /** Seconds. */
  delay: number
  /** Polarity inverted. */
  pol: boolean
  eq: readonly EqFilter[]
  /** The floor's mirror image sounds too. */
  groundReflection?: boolean
}

/** Where the sound of an element starts. */
export const sourceOf = (element: AcousticElement): Vector => element.acousticP ?? element.p

const NO_EQ: readonly EqFilter[] = []
const FALLBACK_MODEL = 'pt12'

interface Processing {
  gainDb: number
  delay: number
  inverted: boolean
  eq: readonly EqFilter[]
}

function processingOf(speaker: ArraySpeaker, scene: AcousticScene): Processing {
  const profile: Partial<DspProfile> = scene.dspProfile?.(speaker.id) ?? {}
  return {
    gainDb: numberOr0(profile.gainDb),
    delay: numberOr0(profile.delayMs) / 1000,
    inverted: Boolean(profile.polarityInverted),
    eq: Array.isArray(profile.eq) ? profile.eq : NO_EQ,
  }
}

/** The catalogue's model, or a copy with the speaker's own rear leak. */
function modelOf(speaker: ArraySpeaker, scene: AcousticScene): LoudspeakerModel | undefined {
  const model = scene.models.get(speaker.model) ?? scene.models.get(FALLBACK_MODEL)
  if (speaker.rearLeakAt100Hz == null || !model?.rearLeak) return model
  return { ...model, rearLeak: { at100Hz: speaker.rearLeakAt100Hz } }
}

/** The elements of one speaker, in cabinet order. Its own mutes don't matter here, those of its cabinets do. */
export function elementsOf(speaker: ArraySpeaker, scene: AcousticScene): AcousticElement[] {
  const model = modelOf(speaker, scene)
  if (!model) return []
  const processing = processingOf(speaker, scene)
  if (isSubGroup(speaker)) return groupElements(speaker, model, processing)
  if (model.kind === 'array') return flownElements(speaker, model, processing)
  const { x, y, z, az, tilt } = speaker
  return [{ ...common(speaker, model, processing), elementIndex: 0, p: [x, y, z], b: basis(az, tilt), tilt }]
}

/** What the cabinets of a point box or a flown array share. */
const common = (speaker: ArraySpeaker, m: LoudspeakerModel, processing: Processing) => ({
  speakerId: speaker.id,
  m,
  lvl: m.spl + speaker.gain + processing.gainDb,
  delay: speaker.delay / 1000 + processing.delay,
  pol: Boolean(speaker.pol) !== processing.inverted,
  eq: processing.eq,
})

/** The stack hinges at the cabinets' front faces, so its lower cabinets move back as it bends. */
function flownElements(
  speaker: ArraySpeaker,
  m: LoudspeakerModel,
  processing: Processing,
): AcousticElement[] {
  const elements: AcousticElement[] = []
  const pitch = m.elH ?? 0
  let tilt = speaker.tilt
  let b = basis(speaker.az, tilt)
  let p = along([speaker.x, speaker.y, speaker.z], b.u, -pitch / 2)
  for (let i = 0; i < (speaker.n ?? 0); i++) {
    if (i > 0) {
      tilt -= speaker.splays?.[i - 1] ?? 0
      const next = basis(speaker.az, tilt)
      p = along(along(p, b.u, -pitch / 2), next.u, -pitch / 2)
      b = next
    }
    if (speaker.elementMuted?.[i]) continue
    const element = { ...common(speaker, m, processing), elementIndex: i, p, b, tilt }
    element.lvl += speaker.elementGainDb?.[i] ?? 0
    elements.push(element)
  }
  return elements
}

function groupElements(group: SubGroup, m: LoudspeakerModel, processing: Processing): AcousticElement[] {
  const elements: AcousticElement[] = []
  for (const [i, x] of (group.elementX ?? []).entries()) {
    if (group.elementMute?.[i]) continue
    const b = basis((group.az || 0) + (group.elementFacingBack?.[i] ? 180 : 0), 0)
    const p: Vector = [x, group.elementY?.[i] ?? group.y, group.elementZ?.[i] ?? group.z]
    elements.push({
      ...common(group, m, processing),
      elementIndex: i,
      p,
      acousticP: along(p, b.f, (m.d || 0) / 2),
      b,
      tilt: 0,
      delay: (group.elementDelayMs?.[i] ?? 0) / 1000 + processing.delay,
      pol: Boolean(group.elementPol?.[i]) !== processing.inverted,
      groundReflection: group.subgrid.groundReflection !== false,
    })
  }
  return elements
}

/** Whether a speaker sounds while solo mode is off. */
export const isHeard = (speaker: ArraySpeaker, { project, models, dspProfile }: AcousticScene) =>
  !speaker.mute &&
  !isZoneMuted(project, speaker.zoneId) &&
  !dspProfile?.(speaker.id)?.mute &&
  models.has(speaker.model)

/** The elements of all speakers that sound now, in the order of the speaker list. */
export const activeElements = (scene: AcousticScene): AcousticElement[] =>
  soloElements(scene) ??
  scene.project.spk.filter(speaker => isHeard(speaker, scene)).flatMap(speaker => elementsOf(speaker, scene))

/** Solo ignores the mutes of speakers and zones. It has no effect while no speaker is picked. */
function soloElements(scene: AcousticScene): AcousticElement[] | null {
  const { solo, project, models } = scene
  if (!solo) return null
  if (solo.ganged.size >= 2) {
    return project.spk
      .filter(speaker => solo.ganged.has(speaker.id) && models.has(speaker.model))
      .flatMap(speaker => elementsOf(speaker, scene))
  }
  const { selCabinet, sel } = solo
  const id = selCabinet?.id ?? (sel?.kind === 'spk' ? sel.id : null)
  const speaker = project.spk.find(speaker => speaker.id === id)
  if (!speaker || !models.has(speaker.model)) return null
  const elements = elementsOf(speaker, scene)
  if (!selCabinet) return elements
  const several = solo.multiSelGroupId === speaker.id && solo.multiSelCabinets.size > 0
  const cabinets = several ? solo.multiSelCabinets : new Set([selCabinet.index])
  const isPicked = ({ elementIndex }: AcousticElement) => cabinets.has(elementIndex)
  // Muted cabinets stay picked, but an undo or a shorter array takes some away: then the speaker plays whole.
  const all = elementsOf({ ...speaker, elementMuted: undefined, elementMute: undefined }, scene)
  return all.some(isPicked) ? elements.filter(isPicked) : elements
}

interface Arrival {
  distanceM: number
  arrivalMs: number
  elementIndex: number
}

/** The element whose sound arrives first, the first in the list on equal times; null for an empty list. */
export function earliestArrivalAt(elements: readonly AcousticElement[], pt: Vector): Arrival | null {
  let first: Arrival | null = null
  for (const element of elements) {
    const distanceM = Math.hypot(...sub3(pt, sourceOf(element)))
    const arrivalMs = (distanceM / C) * 1000 + element.delay * 1000
    if (!first || arrivalMs < first.arrivalMs)
      first = { distanceM, arrivalMs, elementIndex: element.elementIndex }
  }
  return first
}

import type { ArraySpeaker, PerCabinet } from '../../model/array-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { delayOf } from '../../model/speaker-delay'
import { SubgridUnit } from '../../model/subwoofers/subgrid-unit'
import { cabinetsOf } from '../../model/venue-limits'

/** A speaker, or one cabinet of a sub group, as callers outside the workspace see it. m, degrees, dB, ms. */
export interface SpeakerSummary {
  name: string
  model: string
  modelLabel: string
  /** null when the catalogue lacks the model. */
  kind: 'array' | 'point' | null
  x: number
  y: number
  z: number
  azimuthDeg: number
  tiltDeg: number
  gainDb: number
  delayMs: number
  polarityInverted: boolean
  muted: boolean
  elementCount: number
  splaysDeg: number[]
  /** Of a flown array, by cabinet. A missing entry means 0 dB, or not muted. */
  elementGainDb: PerCabinet<number>
  elementMuted: PerCabinet<boolean>
  /** Whether the model has a measured polar table. */
  hasPolarH: boolean
  hasPolarV: boolean
}

export function speakerSummary(speaker: ArraySpeaker | SubgridUnit): SpeakerSummary {
  const s = speaker instanceof SubgridUnit ? asSpeaker(speaker) : speaker
  const model = MODELS.get(s.model)
  return {
    name: s.name,
    model: s.model,
    modelLabel: model?.name ?? '(model tidak ditemukan)',
    kind: model?.kind ?? null,
    x: s.x,
    y: s.y,
    z: s.z,
    azimuthDeg: s.az,
    tiltDeg: s.tilt,
    gainDb: s.gain,
    delayMs: delayOf(s),
    polarityInverted: Boolean(s.pol),
    muted: Boolean(s.mute),
    elementCount: cabinetsOf(s, model?.kind !== 'point'),
    splaysDeg: [...(s.splays ?? [])],
    elementGainDb: [...(s.elementGainDb ?? [])],
    elementMuted: [...(s.elementMuted ?? [])],
    hasPolarH: Boolean(model?.polarH),
    hasPolarV: Boolean(model?.polarV),
  }
}

/** What a cabinet doesn't have of its own is its group's. */
const asSpeaker = ({ group, name, x, y, z, delay, pol }: SubgridUnit): ArraySpeaker => ({
  ...group,
  ...{ name, x, y, z, delay, pol, n: 1, splays: [], subgrid: undefined },
})

import { D2R } from '../../../core/geometry/angles'
import type { LoudspeakerModel } from './loudspeakers/loudspeaker-model'
import type { SubAnchor, SubComposerResult, SubGoal } from './subwoofers/sub-composer-result'

// The Array project: the venue and everything placed in it. Metres, degrees, decibels and milliseconds.
//
// x runs across the venue, 0 on the centre line; y is the height over the main floor; z runs from the stage lip
// toward the back of the room, the stage lies at negative z. Azimuth 0 aims along +z and turns toward +x; a
// positive tilt aims up.
//
// A key with a leading underscore belongs to the running program. The saved form drops it, except `_sourceSig`,
// `_micAlignMs`, `_rowOrderVersion` and `_generatedPerRow`. Canvases, textures and timers are kept beside these
// records, never in them.

export interface ArrayProject {
  projectId: string
  /** Set by the import of a design file, at most 120 characters. */
  projectName?: string
  room: Room
  /** The main audience floor. */
  aud: AudiencePlane
  spk: ArraySpeaker[]
  mic: ArrayMic[]
  traces: ArrayTrace[]
  walls: ArrayWall[]
  zones: ArrayZone[]
  /** Audience tiers beside the main floor. */
  areas: AudienceArea[]
  headroom: Headroom
  /**
   * Imported polar tables by model key. Keys come from files: look them up as own entries. Undo steps share these
   * records: replace them, never change them in place. The same goes for `models`.
   */
  polarOverrides?: Record<string, PolarOverride>
  /** Models that an opened design file brought or made different, by key, without their polar tables. */
  models?: Record<string, LoudspeakerModel>
  /** The project's own cabinet, while another one sounds than the design that is open in this window. */
  cabinet?: OwnCabinet
}

/** What the speakers of the project's own model are. */
export interface OwnCabinet {
  /** Names the design. While that is being changed in some window, the model in this very record follows it. */
  design: string
  model: LoudspeakerModel
}

export interface Room {
  /** Width; the room spans x from −w/2 to w/2. */
  w: number
  /** Length of the audience side, from z = 0. */
  l: number
  h: number
  /** Depth of the stage, toward negative z. */
  stage: number
}

/** A listening plane centred on x = 0. */
export interface AudiencePlane {
  w: number
  z0: number
  z1: number
  ear: number
  rake: number
  /** Thickness of the floor drawn under the plane; the project store supplies it. */
  floorThickness?: number
}

/** How high the ears are over a plane's floor at that depth, m. Before the first row nothing rises. */
export const earAt = ({ ear, z0, rake = 0 }: Pick<AudiencePlane, 'ear' | 'z0' | 'rake'>, z: number): number =>
  ear + Math.max(0, z - z0) * Math.tan(rake * D2R)

/** One entry per cabinet. A hole (`null` once saved) stands for the neutral value: 0, or false. */
export type PerCabinet<Value> = (Value | null | undefined)[]

/** A point box, a flown array or, with a `subgrid`, a group of ground-stacked subwoofers. */
export interface ArraySpeaker {
  id: number
  name: string
  zoneId?: number | null
  /** A key of the loudspeaker catalogue, which may lack it. */
  model: string
  /**
   * A point box stands here with the centre of its front face, a flown array hangs here by the top edge of its
   * first cabinet's front face, and a sub group has its anchor here.
   */
  x: number
  y: number
  z: number
  az: number
  /** Of a point box or of the first cabinet of a flown array. Sub groups ignore it. */
  tilt: number
  gain: number
  /** Sub groups ignore this delay and `pol`: theirs are set cabinet by cabinet. */
  delay: number
  /** Polarity inverted. */
  pol: boolean
  mute: boolean
  /** Replaces the model's rear leak at 100 Hz, dB. Only for models that have one. */
  rearLeakAt100Hz?: number | null
  /** The share of `delay` that alignments have set. */
  _micAlignMs?: number

  /** Cabinets of a flown array. */
  n?: number
  /** Entry i is the angle between cabinets i and i + 1, counted from 0 at the top. */
  splays?: number[]
  /** Flown array: added to `gain`. */
  elementGainDb?: PerCabinet<number>
  /** Flown array. A sub group mutes its cabinets with `elementMute`. */
  elementMuted?: PerCabinet<boolean>

  subgrid?: Subgrid
  /** Centres of a sub group's cabinets, row by row from the front (or the bottom), −x to +x within a row. */
  elementX?: number[]
  /** A cabinet without an entry stands at the anchor's `y`. */
  elementY?: PerCabinet<number>
  elementZ?: number[]
  elementDelayMs?: PerCabinet<number>
  elementPol?: PerCabinet<boolean>
  elementMute?: PerCabinet<boolean>
  elementFacingBack?: PerCabinet<boolean>
  /** The common delay last given to the group, ms. It is part of `elementDelayMs`, which may have changed since. */
  groupDelayOffsetMs?: number
}

export type SubGroup = ArraySpeaker & { subgrid: Subgrid }

export const isSubGroup = (speaker: ArraySpeaker): speaker is SubGroup => Boolean(speaker.subgrid)

export const cabinetCount = ({ elementX }: SubGroup) => elementX?.length ?? 0

/** How a sub group's cabinets are laid out. */
export interface Subgrid {
  /** Rows one behind the other ("gradient") or tiers one above the other ("stack"). */
  rows: number
  perRow: number
  spacingX: number
  /** From row to row. */
  spacingZ: number
  /** From tier to tier; the model's height when absent. */
  spacingY?: number
  /** Absent counts as "gradient". */
  layout?: 'gradient' | 'stack'
  /** The floor reflects the group's sound unless this is false. */
  groundReflection?: boolean
  /** The unit in which the inspector shows the spacings; they are stored in metres. */
  distanceUnit?: 'm' | 'ms'
  autoDelayGoal?: SubGoal
  autoDelayAnchor?: SubAnchor
  /** null means the whole band. */
  autoDelayTuneHz?: number | null
  /** The share of the cabinets' delays that alignments have set. */
  _micAlignMs?: number
  /** The column count by which the per-cabinet lists were last laid out. */
  _generatedPerRow?: number
  _generatedRows?: number
  /** 2: the per-cabinet lists begin with the front row. Older projects began with the rear one. */
  _rowOrderVersion?: number
  _lastAutoDelayResult?: SubComposerResult | null
  _lastAutoDelayError?: string | null
  /** What the result follows from. */
  _lastAutoDelayBasis?: string
}

/** A listening point. */
export interface ArrayMic {
  id: number
  name: string
  x: number
  y: number
  z: number
}

/**
 * A box that blocks direct sound, `x`, `y`, `z` its centre. `ry` turns it about the vertical axis by the
 * right-hand rule: a positive angle turns its width from +x toward −z.
 */
export interface ArrayWall {
  id: number
  name: string
  x: number
  y: number
  z: number
  w: number
  h: number
  d: number
  ry: number
}

/** A muted zone mutes all its speakers. */
export interface ArrayZone {
  id: number
  name: string
  color: string
  mute: boolean
}

interface Tier {
  id: number
  name: string
  /** Height of the tier's floor. */
  elev: number
  ear: number
  thickness: number
}

export interface RectangleArea extends Tier {
  shape?: undefined
  w: number
  z0: number
  z1: number
  rake: number
}

/** A flat tier over a simple polygon of [x, z] corners. */
export interface PolygonArea extends Tier {
  shape: 'poly'
  points: [x: number, z: number][]
}

export type AudienceArea = RectangleArea | PolygonArea

/** False for no zone and for one that the project lacks. */
export const isZoneMuted = (project: ArrayProject, zoneId: number | null | undefined) =>
  project.zones.some(zone => zone.id === zoneId && zone.mute)

/** The keys of the headroom estimate's test signals. */
export type TestSignal = 'pink' | 'mnoise' | 'bnoise' | 'sine'

export interface Headroom {
  targetSpl: number
  signal: TestSignal
}

/** A predicted response frozen at a microphone. */
export interface ArrayTrace {
  id: number
  label: string
  micName: string
  pt: [x: number, y: number, z: number]
  /** Coherent level in dB SPL at each of `freqs`, Hz. */
  curve: number[]
  freqs: number[]
  kind: 'predicted'
  /** Milliseconds since 1970. */
  savedAt: number
  color: string
  visible: boolean
  /** dB added where the trace is drawn. It changes nothing in `curve`. */
  offset: number
}

/** A polar table as it is saved: the grid's entries as pairs of key and dB. */
export interface StoredPolarTable {
  freqs: number[]
  angles: number[]
  grid: [key: string, db: number][]
}

export interface PolarOverride {
  H?: StoredPolarTable
  V?: StoredPolarTable
  /** For the project's own cabinet: the `sourceSig` of the model that the tables were imported for. */
  _sourceSig?: string
}

/*
 * Changes, adds and deletes speakers in `P`, translating the callers' option names into the fields
 * of a speaker's record. Options first lose their nulls through `given`, then pass `check`, and
 * only then is anything written; a commit follows, and the summary is read from the changed
 * record. A name may also mean one cabinet of a sub group, which takes a path of its own through
 * `moveCabinet`. Options that do not apply to the speaker come back as warnings, not errors.
 */
import { given } from '../../../../core/given'
import { clamp } from '../../../../core/numbers'
import { type ArraySpeaker, isSubGroup } from '../../model/array-project'
import { setCabinetCount } from '../../model/cabinet-count'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { moveSpeaker } from '../../model/move-speaker'
import { MAX_SPLAY } from '../../model/splay'
import { noteDelayByHand } from '../../model/subwoofers/sub-alignment'
import { fitGridToCabinets } from '../../model/subwoofers/sub-placement'
import { SubgridUnit } from '../../model/subwoofers/subgrid-unit'
import { acousticScene } from '../active-speakers'
import { addSpeakers, createSpeaker } from '../add-speakers'
import { demandCount, demandRoomFor } from '../cabinet-allowance'
import { findSpeaker } from '../find-by-name'
import { aim, isFollowing } from '../follow-audience'
import { commit, P } from '../project-store'
import { chooseObject, selection } from '../selection'
import { givenNumbers } from './given-numbers'
import { type SpeakerSummary, speakerSummary } from './speaker-summary'

/** Metres, degrees, dB and ms. Whatever is left out stays as it is, or takes its usual value. */
interface SpeakerOptions {
  name?: string
  model?: string
  x?: number
  y?: number
  z?: number
  azimuthDeg?: number
  tiltDeg?: number
  gainDb?: number
  delayMs?: number
  polarityInverted?: boolean
  muted?: boolean
  elementCount?: number
  splaysDeg?: number[]
}

/** Aims every speaker straight at the back of the room. */
export function straightenAzimuth(): void {
  for (const speaker of P.spk) speaker.az = 0
  commit()
}

export function setSpeaker(options: SpeakerOptions & { name: string }): {
  speaker: SpeakerSummary
  warnings: string[]
} {
  const speaker = findSpeaker(options.name)
  const wanted = given(options)
  // The edited speaker goes along so that its present cabinets are not counted beside the wanted
  // ones.
  check(wanted, speaker)
  const warnings = speaker instanceof SubgridUnit ? moveCabinet(speaker, wanted) : adjust(speaker, wanted)
  commit()
  return { speaker: speakerSummary(speaker), warnings }
}

/** Before anything is written: a refused call changes nothing. */
function check({ model, splaysDeg, elementCount }: SpeakerOptions, edited?: object): void {
  if (model !== undefined && !MODELS.has(model)) {
    const known = [...MODELS.keys()].join(', ')
    throw new Error(`Model "${model}" tidak dikenal. Model tersedia: ${known}`)
  }
  if (splaysDeg !== undefined && !Array.isArray(splaysDeg)) {
    throw new Error('splaysDeg harus berupa daftar sudut dalam derajat.')
  }
  if (elementCount !== undefined) demandCount(Math.round(elementCount), edited)
}

const NUMBERS = ['x', 'y', 'z', 'azimuthDeg', 'tiltDeg', 'gainDb', 'delayMs'] as const

/** The fields of a speaker's record that the options name. */
function settings(options: SpeakerOptions) {
  const { azimuthDeg, tiltDeg, gainDb, delayMs, ...place } = givenNumbers(options, ...NUMBERS)
  const { model, polarityInverted, muted } = options
  // Fields left out must be absent, not undefined, since the callers copy the result over a
  // record: `{ gainDb: -6 }` gives just `{ gain: -6 }`. For the same reason a missing polarity or
  // mute is not turned into false, which would reset it.
  return given({
    ...place,
    model,
    az: azimuthDeg,
    tilt: tiltDeg,
    gain: gainDb,
    delay: delayMs,
    pol: polarityInverted === undefined ? undefined : Boolean(polarityInverted),
    mute: muted === undefined ? undefined : Boolean(muted),
  })
}

/** Returns warnings. */
function adjust(speaker: ArraySpeaker, options: SpeakerOptions): string[] {
  // The place and the tilt are kept out of `changes`: a move must take a group's cabinets along,
  // and a group's tilt is not changed.
  const { x, y, z, tilt = speaker.tilt, ...changes } = settings(options)
  // Must be asked before the move, which would make an aimed array look like one set by hand.
  const wasFollowing = isFollowing(speaker, P)
  // A point box that becomes an array again gets its former cabinets back.
  demandRoomFor([{ ...speaker, ...changes, n: options.elementCount ?? speaker.n }], speaker)
  moveSpeaker(speaker, { x, y, z })
  Object.assign(speaker, changes)
  if (changes.delay !== undefined) noteDelayByHand(speaker, acousticScene())
  if (!isSubGroup(speaker)) speaker.tilt = tilt
  // By now the new model is in the record. A box with a stored count keeps it; one without becomes
  // an array of one cabinet.
  if (options.model && MODELS.get(options.model)?.kind === 'array' && !speaker.n) {
    speaker.n = 1
    speaker.splays ??= []
  }
  const isGroup = isSubGroup(speaker)
  if (isGroup || MODELS.get(speaker.model)?.kind !== 'array') {
    // The `??` passes over undefined alone, so a delay of 0 or a polarity of false still brings
    // the warning.
    return [
      ...unused(options, OF_LINE_ARRAYS, ONLY_LINE_ARRAYS),
      ...(isGroup && (changes.delay ?? changes.pol) !== undefined ? [unheard(speaker)] : []),
    ]
  }
  // The count comes first, because both the aim and the check on the number of splays work with
  // the new one.
  if (options.elementCount !== undefined) setCabinetCount(speaker, options.elementCount)
  // A tilt or splays in the same call are angles set by hand, and aiming now would overwrite them.
  if (wasFollowing && options.tiltDeg === undefined && !options.splaysDeg) aim(speaker, P)
  return options.splaysDeg ? setSplays(speaker, options.splaysDeg) : []
}

const OF_LINE_ARRAYS = ['elementCount', 'splaysDeg'] as const
const ONLY_LINE_ARRAYS = 'hanya berlaku untuk line array'
/**
 * `y` is not listed, because `moveCabinet` refuses it with an error.
 */
const OF_GROUPS = ['model', 'azimuthDeg', 'tiltDeg', 'gainDb', 'muted', ...OF_LINE_ARRAYS] as const

/** A warning that names those of the options that were given for nothing. */
function unused(options: SpeakerOptions, names: readonly (keyof SpeakerOptions)[], why: string): string[] {
  const given = names.filter(name => options[name] !== undefined)
  return given.length ? [`${given.join(', ')} tidak diterapkan: ${why}.`] : []
}

const unheard = ({ name }: ArraySpeaker) =>
  `Delay dan polaritas grup sub diatur per kabinet (misalnya "${name} #1") — nilai pada grup tidak mengubah suaranya.`

function setSplays(speaker: ArraySpeaker, splaysDeg: readonly unknown[]): string[] {
  // Values that are no number count as 0, so [12, -1, 'x'] becomes [10, 0, 0]. A wrong number of
  // values is stored as it is and only warned about.
  speaker.splays = splaysDeg.map(angle => clamp(Number(angle) || 0, 0, MAX_SPLAY))
  const n = speaker.n || 1
  if (splaysDeg.length === n - 1) return []
  return [
    `splaysDeg dikirim ${splaysDeg.length} nilai, diharapkan ${n - 1} (elementCount-1 = ${n}-1) — ` +
      'tetap diterapkan apa adanya, elemen tanpa nilai memakai 0.',
  ]
}

/** A cabinet has a place on the floor, a delay and a polarity of its own. All else belongs to its group. */
function moveCabinet(unit: SubgridUnit, options: SpeakerOptions): string[] {
  // Thrown before the first write, so an `x` in the same call is not applied either.
  if (options.y !== undefined) {
    throw new Error(
      `Tinggi kabinet "${unit.name}" mengikuti grupnya — ubah y pada grup "${unit.group.name}".`,
    )
  }
  const { x, z, delay, pol } = settings(options)
  // Writing to the unit changes its group's lists: x 4 on the third of the cabinets at −1, 0, 1
  // makes `elementX` [-1, 0, 4].
  Object.assign(unit, given({ x, z, delay, pol }))
  if (delay !== undefined) noteDelayByHand(unit.group, acousticScene())
  // Keeps the grid in line with where the cabinets now stand; in that example the spacing becomes
  // 2.5 m.
  if (x !== undefined || z !== undefined) fitGridToCabinets(unit.group)
  return unused(options, OF_GROUPS, `diatur pada grup "${unit.group.name}", bukan per kabinet`)
}

export function addSpeaker(
  options: SpeakerOptions & { model: string },
): SpeakerSummary & { warnings?: string[] } {
  const wanted = given(options)
  // A missing model is refused like an unknown one.
  check({ ...wanted, model: String(options.model) })
  const { name, elementCount, splaysDeg } = wanted
  const isArray = MODELS.get(options.model)?.kind === 'array'
  // A count reaches the record only for an array, as a whole number of at least 1. Whatever is
  // left out is absent here, so `createSpeaker` can fill in the usual value.
  const speaker = createSpeaker(options.model, {
    ...settings(wanted),
    ...given({
      name,
      splays: splaysDeg?.map(angle => Number(angle) || 0),
      n: isArray && elementCount !== undefined ? Math.max(1, Math.round(elementCount) || 1) : undefined,
    }),
  })
  addSpeakers(speaker)
  const warnings = isArray ? [] : unused(wanted, OF_LINE_ARRAYS, ONLY_LINE_ARRAYS)
  // The `warnings` field is missing altogether when there are none.
  return { ...speakerSummary(speaker), ...(warnings.length > 0 && { warnings }) }
}

/** Deletes every speaker of that name. */
export function deleteSpeaker(target: string | { name: string }): {
  deleted: string
  remainingSpeakers: string[]
} {
  const name = typeof target === 'string' ? target : target.name
  const others = P.spk.filter(speaker => speaker.name !== name)
  // Nothing was filtered out, so no speaker has that name. Cabinets such as "Grup #1" are not
  // entries of `P.spk` and end here too.
  if (others.length === P.spk.length) throw new Error(`Speaker "${name}" tidak ditemukan.`)
  P.spk = others
  const { sel } = selection
  // The selection must not go on pointing to a deleted speaker, so it moves to the audience before
  // the commit.
  if (sel.kind === 'spk' && !others.some(({ id }) => id === sel.id)) chooseObject('aud', null)
  commit()
  return { deleted: name, remainingSpeakers: others.map(speaker => speaker.name) }
}

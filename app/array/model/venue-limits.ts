import { clamp } from '../../../core/numbers'
import { inLanguage, isEnglish, type Wording } from '../../shell/i18n/tr'
import {
  type ArrayProject,
  type ArraySpeaker,
  type AudienceArea,
  isSubGroup,
  type PolygonArea,
} from './array-project'
import { setCabinetCount } from './cabinet-count'
import type { Catalogue } from './loudspeakers/loudspeaker-catalogue'
import { regenerateSubgrid, wholeCounts } from './subwoofers/subgrid-layout'

// What the inspector's fields allow, in metres and degrees. The maps of a far larger venue would never end.

export const ROOM_RANGES = {
  w: { min: 5, max: 200 },
  l: { min: 5, max: 300 },
  h: { min: 3, max: 60 },
  stage: { min: 0, max: 40 },
}

/** Of the main floor and of the areas. */
export const FLOOR_RANGES = {
  w: { min: 2, max: 200 },
  z0: { min: 0, max: 300 },
  z1: { min: 1, max: 300 },
  ear: { min: 0, max: 30 },
  rake: { min: 0, max: 40 },
  elev: { min: -10, max: 60 },
  thickness: { min: 0.1, max: 5 },
  floorThickness: { min: 0.1, max: 5 },
}

export const MOST_CABINETS_IN_ALL = 2000

/** Of each list of a project: a design file with more is refused. */
export const MOST_OBJECTS = { spk: 500, mic: 100, walls: 1000 }
const OBJECT_NAMES = {
  spk: { id: 'speaker', en: 'speakers' },
  mic: { id: 'mikrofon', en: 'microphones' },
  walls: { id: 'dinding', en: 'walls' },
}

/** A size that lies further from 0 than its field's upper limit. */
interface Excess {
  /** What has this size, and which one it is. */
  of: Wording
  size: Wording
  value: number
  max: number
  /** Brings it to the limit. */
  hold(): void
}

type Venue = Pick<ArrayProject, 'room' | 'aud' | 'areas'>

/** Throws a text for the user that names the first size beyond its limit. */
export function demandSizes(venue: Venue): void {
  const [excess] = excessesOf(venue)
  if (!excess) return
  const { of, size, value, max } = excess
  const what = `${inLanguage(of)} ${inLanguage(size)}`
  throw new Error(
    isEnglish()
      ? `${what} (${value}) is beyond the limit of ${max}. Lengths are in metres, angles in degrees.`
      : `${what} (${value}) melebihi batas ${max}. Panjang harus dalam meter, sudut dalam derajat.`,
  )
}

/** The same for the cabinets of all speakers together. */
export function demandCabinets(inAll: number): void {
  if (inAll > MOST_CABINETS_IN_ALL) {
    throw new Error(
      isEnglish()
        ? `${inAll} cabinets are more than the limit of ${MOST_CABINETS_IN_ALL}.`
        : `Jumlah kabinet (${inAll}) melebihi batas ${MOST_CABINETS_IN_ALL}.`,
    )
  }
}

/** The same unless so many more fit into one of the project's lists. */
export function demandPlaces(project: ArrayProject, list: keyof typeof MOST_OBJECTS, more = 1): void {
  const [inAll, most] = [project[list].length + more, MOST_OBJECTS[list]]
  if (inAll <= most) return
  const name = inLanguage(OBJECT_NAMES[list])
  throw new Error(
    isEnglish()
      ? `${inAll} ${name} are more than the limit of ${most}.`
      : `Jumlah ${name} (${inAll}) melebihi batas ${most}.`,
  )
}

function excessesOf({ room, aud, areas }: Venue): Excess[] {
  return [
    ...sizesOf({ id: 'Dimensi ruang', en: 'Room size' }, room, ROOM_RANGES),
    ...sizesOf({ id: 'Ukuran area penonton', en: 'Audience area size' }, aud, FLOOR_RANGES),
    ...areas.flatMap(area => {
      const name = `“${area.name ?? area.id}”`
      const of = { id: `Ukuran area ${name}`, en: `Size of area ${name}` }
      return [...sizesOf(of, area, FLOOR_RANGES), ...outlineOf(of, area)]
    }),
  ].filter(({ value, max }) => Math.abs(value) > max)
}

function sizesOf(
  of: Wording,
  record: object,
  ranges: Record<string, { min: number; max: number }>,
): Excess[] {
  const fields = record as Record<string, unknown>
  return Object.entries(ranges).map(([key, { min, max }]) => {
    const value = Number(fields[key])
    const hold = () => Object.assign(record, { [key]: clamp(value, min, max) })
    return { of, size: { id: key, en: key }, value, max, hold }
  })
}

/** A polygon may be as wide and as deep as a rectangle. */
const OUTLINE_RANGES = [FLOOR_RANGES.w, FLOOR_RANGES.z1]
/** m. An outline is held so far under its limit, which rounding could leave it over. */
const HAIR = 1e-6

/** A polygon shrinks toward the origin and keeps its shape. */
function outlineOf(of: Wording, area: AudienceArea): Excess[] {
  if (area.shape !== 'poly' || !Array.isArray(area.points)) return []
  const corners = area.points.filter(Array.isArray)
  const extent = (axis: number) =>
    corners.reduce((most, corner) => Math.max(most, corner[axis]), -Infinity) -
    corners.reduce((least, corner) => Math.min(least, corner[axis]), Infinity)
  const shrink = (factor: number) => {
    for (const corner of corners) Object.assign(corner, [corner[0] * factor, corner[1] * factor])
  }
  return OUTLINE_RANGES.map(({ max }, axis) => ({
    of,
    size: axis === 0 ? { id: 'lebar', en: 'width' } : { id: 'panjang', en: 'length' },
    value: Math.max(0, extent(axis)),
    max,
    hold: () => shrink(Math.min(1, (max - HAIR) / extent(axis))),
  }))
}

type Corner = PolygonArea['points'][number]

/** The nearest place for a polygon's next corner that leaves it no wider and no deeper than it may be. */
export function cornerWithin(corners: readonly Corner[], wanted: Corner): Corner {
  const [x, z] = OUTLINE_RANGES.map(({ max }, axis) => {
    const places = corners.map(corner => corner[axis])
    return clamp(wanted[axis], Math.max(...places) - (max - HAIR), Math.min(...places) + (max - HAIR))
  })
  return [x, z]
}

/** Also of a speaker as a file holds it. `isFlown` says whether its model hangs in arrays. */
export function cabinetsOf({ subgrid, elementX, n }: Partial<ArraySpeaker>, isFlown: boolean): number {
  const count = (value: unknown) => Math.max(1, Math.round(Number(value)) || 1)
  if (!subgrid) return isFlown ? count(n) : 1
  return Math.max(count(elementX?.length), count(subgrid.rows) * count(subgrid.perRow))
}

export const cabinetsOfEach = (speakers: readonly ArraySpeaker[], models: Catalogue): number[] =>
  speakers.map(speaker => cabinetsOf(speaker, models.get(speaker.model)?.kind === 'array'))

/** Holds a project that was stored beyond the limits to them, in place. Every speaker stays. */
export function heldToLimits(project: ArrayProject, models: Catalogue): ArrayProject {
  const floors = [project.aud, ...project.areas.filter(area => area.shape !== 'poly')]
  const deep = floors.filter(({ z0, z1 }) => z1 > z0)
  for (const { hold } of excessesOf(project)) hold()
  // Both rows at the limit would leave nothing of a floor to see or to click on.
  for (const floor of deep) if (floor.z0 >= floor.z1) floor.z0 = 0
  shortenLongest(project.spk, models)
  return project
}

/** Takes cabinets from the speakers that have the most, until the venue holds no more than it may. */
function shortenLongest(speakers: readonly ArraySpeaker[], models: Catalogue): void {
  const counts = cabinetsOfEach(speakers, models)
  const inAll = (most: number) => counts.reduce((sum, count) => sum + Math.min(count, most), 0)
  if (inAll(Infinity) <= MOST_CABINETS_IN_ALL) return
  let most = 1
  while (inAll(most + 1) <= MOST_CABINETS_IN_ALL) most++
  for (const speaker of speakers.filter((_, i) => counts[i] > most)) {
    if (isSubGroup(speaker)) {
      const { rows, perRow } = wholeCounts(speaker.subgrid)
      const kept = Math.min(perRow, most)
      Object.assign(speaker.subgrid, { perRow: kept, rows: Math.min(rows, Math.floor(most / kept)) })
      regenerateSubgrid(speaker, models)
    } else setCabinetCount(speaker, most)
  }
}

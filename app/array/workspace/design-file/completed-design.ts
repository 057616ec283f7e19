import { isRecord } from '../../../../core/is-record'
import { clamp } from '../../../../core/numbers'
import {
  type ArrayProject,
  type ArraySpeaker,
  type AudienceArea,
  isSubGroup,
  type SubGroup,
} from '../../model/array-project'
import { usualHeadroom } from '../../model/default-project'
import type { Catalogue } from '../../model/loudspeakers/loudspeaker-catalogue'
import { MOST_CABINETS, regenerateSubgrid, wholeCounts } from '../../model/subwoofers/subgrid-layout'
import { completed, largestId, savedForm } from '../stored-project'
import { type CheckedDesign, type Fields, fill, typed } from './file-values'

const LISTS = ['spk', 'mic', 'walls', 'zones', 'areas', 'traces'] as const

/** What stands in for a value that a file lacks, or holds in another type. */
const DEFAULTS = {
  room: { stage: 0 },
  aud: { z0: 0, z1: 0, ear: 1.2, rake: 0 },
  headroom: usualHeadroom(),
  spk: { name: 'Speaker', x: 0, y: 0, z: 0, az: 0, tilt: 0, gain: 0, delay: 0, pol: false, mute: false },
  mic: { name: 'Mikrofon', x: 0, y: 0, z: 0 },
  walls: { name: 'Dinding', x: 0, y: 0, z: 0, w: 1, h: 1, d: 0.3, ry: 0 },
  zones: { name: 'Zona', color: '#868e96', mute: false },
  areas: { name: 'Balkon', ear: 1.2, elev: 0 },
  rectangle: { w: 1, z0: 0, z1: 1, rake: 0 },
  traces: { label: 'Trace', micName: '', color: '#868e96', visible: true, offset: 0, savedAt: 0 },
  subgrid: { rows: 1, perRow: 1, spacingX: 1.2, spacingZ: 1.2 },
}

/**
 * A copy of a file's project that the whole workspace can rely on: numbers are numbers, lists hold records, and every
 * record has its fields and an id of its own.
 */
export function completedDesign(stored: CheckedDesign['project'], models: Catalogue): ArrayProject {
  const project = completed(JSON.parse(savedForm(stored as unknown as ArrayProject), typed))
  for (const part of ['room', 'aud', 'headroom'] as const) fill(project[part], DEFAULTS[part])
  for (const list of LISTS) for (const record of project[list]) fill(record, DEFAULTS[list])
  for (const speaker of project.spk) completeSpeaker(speaker, models)
  project.areas = project.areas.filter(hasOutline)
  project.traces = project.traces.filter(({ curve, freqs, pt }) => [curve, freqs, pt].every(Array.isArray))
  giveIds(project)
  delete project.models
  delete project.cabinet
  if (project.polarOverrides) project.polarOverrides = recordsIn(project.polarOverrides)
  return project
}

/** Per-cabinet lists of yes and no. The others hold numbers. */
const FLAGS = new Set(['elementMuted', 'elementMute', 'elementPol', 'elementFacingBack'])

function completeSpeaker(speaker: ArraySpeaker, models: Catalogue): void {
  const fields = speaker as unknown as Fields
  for (const [name, list] of Object.entries(fields)) {
    if (name !== 'splays' && !name.startsWith('element')) continue
    const type = FLAGS.has(name) ? 'boolean' : 'number'
    // A hole in a per-cabinet list stands for the neutral value.
    const neutral = name === 'splays' ? 0 : null
    if (Array.isArray(list)) fields[name] = list.map(entry => (typeof entry === type ? entry : neutral))
    else delete fields[name]
  }
  if (!isRecord(speaker.subgrid)) delete speaker.subgrid
  if (isSubGroup(speaker)) completeGroup(speaker, models)
  else if (models.get(speaker.model)?.kind === 'array') {
    speaker.n = clamp(Math.round(Number(speaker.n)) || 1, 1, MOST_CABINETS)
    speaker.splays ??= []
  }
}

function completeGroup(group: SubGroup, models: Catalogue): void {
  const { subgrid, elementX = [], elementZ = [] } = group
  fill(subgrid, DEFAULTS.subgrid)
  Object.assign(subgrid, wholeCounts(subgrid))
  const isPlaced = elementX.length === elementZ.length && [...elementX, ...elementZ].every(Number.isFinite)
  if (!elementX.length || !isPlaced) {
    // Cabinets without a place are laid out by the grid, from the group's own place.
    delete group.elementZ
    regenerateSubgrid(group, models)
  }
  const each = <Value>(value: Value) => group.elementX!.map(() => value)
  group.elementY ??= each(group.y)
  group.elementDelayMs ??= each(0)
  group.elementPol ??= each(false)
  group.elementMute ??= each(false)
  group.elementFacingBack ??= each(false)
}

function hasOutline(area: AudienceArea): boolean {
  if (area.shape !== 'poly') {
    fill(area, DEFAULTS.rectangle)
    return true
  }
  const isCorner = (corner: unknown) =>
    Array.isArray(corner) && corner.length === 2 && corner.every(Number.isFinite)
  return Array.isArray(area.points) && area.points.length >= 3 && area.points.every(isCorner)
}

/** Two records of a list with one id could only be selected, moved and deleted together. */
function giveIds(project: ArrayProject): void {
  let next = largestId(project) + 1
  for (const list of LISTS) {
    const taken = new Set<number>()
    for (const record of project[list]) {
      if (!Number.isFinite(record.id) || taken.has(record.id)) record.id = next++
      taken.add(record.id)
    }
  }
}

const recordsIn = <Entry>(map: Record<string, Entry>): Record<string, Entry> =>
  Object.fromEntries(Object.entries(map).filter(([, entry]) => isRecord(entry)))

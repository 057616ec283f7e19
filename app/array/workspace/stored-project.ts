import { isRecord } from '../../../core/is-record'
import type { ArrayProject } from '../model/array-project'
import { usualHeadroom } from '../model/default-project'

/** Underscore keys that belong to the design. Every other one is of the running program and isn't saved. */
const SAVED_MARKERS = new Set(['_sourceSig', '_micAlignMs', '_rowOrderVersion', '_generatedPerRow'])

/** The project as it is stored, kept for undo and written into a design file. */
export function savedForm(project: ArrayProject): string {
  return JSON.stringify(project, function (this: unknown, key: string, value: unknown) {
    // Model keys may begin with an underscore as well.
    const isModelKey = this === project.polarOverrides || this === project.models
    const isRunTime = key.startsWith('_') && !SAVED_MARKERS.has(key) && !isModelKey
    return isRunTime ? undefined : value
  })
}

/** A stored project with everything that older versions lacked, or null when the text holds none. */
export function readStoredProject(text: string | null): ArrayProject | null {
  let stored: unknown
  try {
    stored = JSON.parse(text ?? 'null')
  } catch {
    return null
  }
  return isProject(stored) ? completed(stored) : null
}

// The workspace reads these four everywhere: without them it couldn't start.
const isProject = (value: unknown): value is ArrayProject =>
  isRecord(value) &&
  isRecord(value.room) &&
  isRecord(value.aud) &&
  Array.isArray(value.spk) &&
  Array.isArray(value.mic)

/**
 * Gives a project the lists and values that later versions added, and drops list entries that are no records.
 * Changes the project that it is given.
 */
export function completed(project: ArrayProject): ArrayProject {
  project.spk = records(project.spk)
  project.mic = records(project.mic)
  project.traces = records(project.traces)
  project.walls = records(project.walls)
  project.zones = records(project.zones)
  project.areas = records(project.areas)
  if (!isRecord(project.headroom)) project.headroom = usualHeadroom()
  if (!readsAsNumber(project.aud.floorThickness)) project.aud.floorThickness = 0.35
  for (const area of project.areas) {
    if (!readsAsNumber(area.thickness)) area.thickness = 0.6
  }
  return project
}

const records = <Entry>(list: Entry[] | undefined): Entry[] =>
  Array.isArray(list) ? list.filter(isRecord) : []

const readsAsNumber = (value: unknown) => Number.isFinite(Number(value))

/** The largest id in use. One counter numbers the records of all six lists. */
export function largestId({ spk, mic, walls, zones, areas, traces }: ArrayProject): number {
  const ids = [spk, mic, walls, zones, areas, traces].flat().map(({ id }) => Number(id))
  return Math.max(0, ...ids.filter(Number.isFinite))
}

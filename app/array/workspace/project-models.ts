import type { ArrayProject, PolarOverride, StoredPolarTable } from '../model/array-project'
import {
  type Catalogue,
  MODELS,
  PROJECT_CABINET,
  presetCatalogue,
} from '../model/loudspeakers/loudspeaker-catalogue'
import type { LoudspeakerModel } from '../model/loudspeakers/loudspeaker-model'
import { packPolar, unpackPolar } from '../model/loudspeakers/packed-polar'
import type { PolarTable } from '../model/loudspeakers/polar-table'
import { directivityNote } from '../model/loudspeakers/project-cabinet'
import { designed, openedCabinet } from './played-cabinet'

const BUILT_IN = presetCatalogue()

/** What every project can use, without measured tables. */
export const commonModels = (): Catalogue =>
  designed ? new Map(BUILT_IN).set(PROJECT_CABINET, designed.model) : BUILT_IN

/** Lets a project keep the models of its design file, with their tables, as far as they differ from the common ones. */
export function keepModels(project: ArrayProject, brought: Catalogue): void {
  const common = commonModels()
  const models: [string, LoudspeakerModel][] = []
  const tables: [string, PolarOverride][] = Object.entries(project.polarOverrides ?? {})
  for (const [key, { polarH, polarV, ...model }] of brought) {
    const measured = { H: packPolar(polarH) ?? undefined, V: packPolar(polarV) ?? undefined }
    if (polarH || polarV) tables.push([key, { ...measured, _sourceSig: model.sourceSig }])
    if (key === PROJECT_CABINET) project.cabinet = openedCabinet(model)
    else if (JSON.stringify(model) !== JSON.stringify(common.get(key))) models.push([key, model])
  }
  if (tables.length) project.polarOverrides = Object.fromEntries(tables)
  if (models.length) project.models = Object.fromEntries(models)
}

/** Makes the catalogue that of a project: its own models join the others, and its measured tables hang on them. */
export function showModelsOf(project: ArrayProject): void {
  const { models = {}, cabinet = designed } = project
  const all = new Map([...commonModels(), ...Object.entries(models)])
  if (cabinet) {
    const { model } = cabinet
    all.set(PROJECT_CABINET, { ...model, ...directivityNote(model.hornDirectivity) })
  }
  MODELS.clear()
  for (const [key, model] of all) {
    const tables = tablesFor(key, model, project)
    MODELS.set(key, { ...model, polarH: unpacked(tables?.H), polarV: unpacked(tables?.V) })
  }
}

/** What a project keeps for a model. The tables of its own cabinet hold only for the design they were made for. */
export function tablesFor(
  key: string,
  { sourceSig }: LoudspeakerModel,
  { polarOverrides = {} }: ArrayProject,
): PolarOverride | null {
  const tables = Object.hasOwn(polarOverrides, key) ? polarOverrides[key] : null
  if (key !== PROJECT_CABINET) return tables
  return sourceSig && sourceSig === tables?._sourceSig ? tables : null
}

/** A table may hold a million levels, and every undo asks for it again. */
const known = new WeakMap<StoredPolarTable, PolarTable | null>()

function unpacked(stored: StoredPolarTable | undefined): PolarTable | null {
  if (!stored) return null
  if (!known.has(stored)) known.set(stored, unpackPolar(stored))
  return known.get(stored)!
}

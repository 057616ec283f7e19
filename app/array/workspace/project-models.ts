import { page } from '../../shell/page'
import type { ArrayProject, OwnCabinet, PolarOverride, StoredPolarTable } from '../model/array-project'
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

const BUILT_IN = presetCatalogue()

const newDesignName = () => Math.random().toString(36).slice(2)
/** No two windows have the same one, nor has a window after a reload or for another project. */
let openDesign = newDesignName()

/** The cabinet that is being designed in this window, as it was last simulated. */
let designed: OwnCabinet | undefined

/** The last simulated design. Every window begins with the start design, which nobody has made. */
let last = { sound: '', isStart: true, isMultiway: false }

/** What the solver is asked for as the design stands: its answer may be long in coming. */
const presentDesign = () => `${page.presentRequest?.()} ${page.__mwGeneration}`
/** The design over which a design file has brought a cabinet of its own. */
let openedOver = ''

/** A cabinet without what only tells of it, in one language. */
const soundOf = ({ directivityStatus, ...cabinet }: LoudspeakerModel) => JSON.stringify(cabinet)

/** Whether the groups that multi-way mode begins with, which are no design yet, would take a cabinet's place. */
export const isMereLook = (project: ArrayProject) => !last.isMultiway && playsOwnCabinet(project)

/** Takes the cabinet that has just been simulated. Returns whether someone has changed the design. */
export function takeSimulated(model: LoudspeakerModel, isStart = false, isMultiway = false): boolean {
  const sound = soundOf(model)
  const isChanged = sound !== last.sound && !(isStart && last.isStart) && presentDesign() !== openedOver
  if (isChanged) openedOver = ''
  designed = { design: openDesign, model }
  last = { sound, isStart, isMultiway }
  return isChanged
}

/** For a cabinet project that is being opened or begun: its first result counts as a change, whatever it is. */
export function expectCabinet(): void {
  // A project may begin with those groups.
  last = { sound: '', isStart: false, isMultiway: true }
  openedOver = ''
}

/** For another project that is being opened: what was designed until now, which no longer changes. */
export function finishedDesign(): OwnCabinet | undefined {
  openDesign = newDesignName()
  return designed
}

export const playsOwnCabinet = ({ spk }: ArrayProject) => spk.some(({ model }) => model === PROJECT_CABINET)

/** Whether a project's cabinet is another one than the open design. */
export const hasOtherCabinet = ({ cabinet }: ArrayProject) =>
  Boolean(cabinet && designed && soundOf(cabinet.model) !== soundOf(designed.model))

/** The cabinet that is stored with a project: what its speakers of that model are, if it has any. */
export const cabinetToStore = (project: ArrayProject) =>
  playsOwnCabinet(project) ? (project.cabinet ?? designed) : undefined

/** What another window has stored as a project's cabinet, in place of the `present` one. */
export function cabinetFromElsewhere(
  stored: OwnCabinet | undefined,
  present: OwnCabinet | undefined,
): OwnCabinet | undefined {
  if (stored?.design === openDesign) return undefined
  return present && stored?.design === present.design ? Object.assign(present, stored) : stored
}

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
    if (key === PROJECT_CABINET) {
      project.cabinet = { design: newDesignName(), model }
      openedOver = presentDesign()
    } else if (JSON.stringify(model) !== JSON.stringify(common.get(key))) models.push([key, model])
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

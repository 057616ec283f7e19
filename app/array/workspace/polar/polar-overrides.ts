import type { PolarOverride } from '../../model/array-project'
import type { Axis } from '../../model/loudspeakers/directivity'
import { MODELS, PROJECT_CABINET } from '../../model/loudspeakers/loudspeaker-catalogue'
import { packPolar, unpackPolar } from '../../model/loudspeakers/packed-polar'
import type { PolarTable } from '../../model/loudspeakers/polar-table'
import { P, save } from '../project-store'

// Measured tables hang on the catalogue's models, which live as long as the page. The project keeps its own copies.

/** Gives a model of the catalogue a measured table and keeps it in the project. Takes no undo step. */
export function attachPolar(modelKey: string, axis: Axis, table: PolarTable): void {
  const model = MODELS.get(modelKey)
  if (!model) return
  model[`polar${axis}`] = table
  savePolarOverride(modelKey, axis, table)
}

function savePolarOverride(modelKey: string, axis: Axis, table: PolarTable): void {
  const override = { ...overrideOf(modelKey), [axis]: packPolar(table) }
  if (modelKey === PROJECT_CABINET) override._sourceSig = MODELS.get(modelKey)?.sourceSig
  P.polarOverrides = { ...P.polarOverrides, [modelKey]: override }
  save()
}

/** What the project keeps for a model. The tables of its own cabinet hold only for the design they were made for. */
function overrideOf(modelKey: string): PolarOverride | null {
  const overrides = P.polarOverrides ?? {}
  const override = Object.hasOwn(overrides, modelKey) ? overrides[modelKey] : null
  if (modelKey !== PROJECT_CABINET) return override
  const signature = MODELS.get(modelKey)?.sourceSig
  return signature && signature === override?._sourceSig ? override : null
}

/** Puts the project's tables onto the catalogue, after the project's cabinet has been built anew. */
export function applyStoredPolarOverrides(): void {
  for (const key of Object.keys(P.polarOverrides ?? {})) {
    const model = MODELS.get(key)
    const override = overrideOf(key)
    if (model && override?.H) model.polarH = unpackPolar(override.H)
    if (model && override?.V) model.polarV = unpackPolar(override.V)
  }
}

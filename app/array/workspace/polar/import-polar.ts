import type { Axis } from '../../model/loudspeakers/directivity'
import { MODELS, PROJECT_CABINET } from '../../model/loudspeakers/loudspeaker-catalogue'
import {
  isFrequencyIndependent,
  type PolarPoint,
  polarFromPoints,
} from '../../model/loudspeakers/measured-polar'
import { packPolar } from '../../model/loudspeakers/packed-polar'
import { parseCsvPolar } from '../../model/loudspeakers/polar-csv'
import type { PolarTable } from '../../model/loudspeakers/polar-table'
import { findSpeaker } from '../find-by-name'
import { showModelsOf, tablesFor } from '../project-models'
import { P, save } from '../project-store'
import { redraw } from '../redraw'

const AXES = new Map<string, Axis>([
  ['horizontal', 'H'],
  ['H', 'H'],
  ['vertical', 'V'],
  ['V', 'V'],
])

interface PolarImport {
  speakerName: string
  /** "horizontal" or "vertical", "H" or "V". */
  axis: string
  /** A table as text, in place of `data`. */
  csv?: string
  /** Points that lack a number are left out. */
  data?: { [Name in keyof PolarPoint]?: number | null }[]
}

/** Measures the model of a speaker, and so every speaker of that model. */
export function importArrayPolar({ speakerName, axis, csv, data }: PolarImport) {
  const speaker = findSpeaker(speakerName)
  if (!MODELS.has(speaker.model)) {
    throw new Error(`Model speaker "${speaker.model}" tidak ditemukan di katalog.`)
  }
  const side = AXES.get(axis)
  if (!side) throw new Error('axis harus "horizontal" atau "vertical".')
  const table = typeof csv === 'string' ? parseCsvPolar(csv) : polarFromPoints(data)
  if (!table) {
    throw new Error(
      'import_array_polar butuh `data` (array {angleDeg,splDb} atau {angleDeg,freqHz,splDb}, angle 0 = on-axis, ' +
        'splDb relatif ke on-axis) atau `csv` (string CSV "angle,63,125,...").',
    )
  }
  measure(speaker.model, side, table)
  return {
    speakerName: speaker.name,
    model: speaker.model,
    axis,
    anglesImported: table.angles.length,
    freqPointsImported: table.freqs.length,
    frequencyIndependent: isFrequencyIndependent(table),
  }
}

/** Every speaker of the model sounds by the table from now on. */
export function measure(modelKey: string, axis: Axis, table: PolarTable): void {
  const model = MODELS.get(modelKey)
  if (!model) return
  const tables = { ...tablesFor(modelKey, model, P), [axis]: packPolar(table) }
  if (modelKey === PROJECT_CABINET) tables._sourceSig = model.sourceSig
  P.polarOverrides = { ...P.polarOverrides, [modelKey]: tables }
  showModelsOf(P)
  save()
  redraw.renderInsp()
  redraw.scheduleMap()
}

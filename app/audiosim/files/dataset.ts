import { isRecord } from '../../../core/is-record'
import { storedNumber } from '../../../core/numbers'
import { page } from '../../shell/page'

export type MeasurementType = 'spl' | 'impedance'

export type MeasuredPoint = {
  frequencyHz: number
  /** dB SPL, or ohms. */
  value: number
  /** null where the file gave none. */
  phaseDeg: number | null
}

/** The conditions of a measurement as the user typed them; never filled by assumption. */
export type MeasurementReference = {
  distanceM: number | null
  excitation: string | null
  levelReference: string | null
  axis: string | null
}

/** One imported measurement. One that comes out of a project file may lack any of this. */
export type MeasurementDataset = {
  id: string
  type: MeasurementType
  label: string
  /** Ascending by frequency, no frequency twice. */
  data: MeasuredPoint[]
  reference: MeasurementReference
  designId: string | null
  /** For provenance only. */
  metadata: { sourceFormat: string; sourceFilename: string | null; importedAt: string; rawText: string }
}

/** A project file may name any number, also one that a double can't count on from. */
let nextNumber = 1n

export const nextMeasId = () => `meas-${nextNumber++}`

/** Keeps later imports from taking the id of a dataset that came with a project. */
export function bumpMeasIdCounterPast(id?: string | null): void {
  const digits = /^meas-(\d+)$/.exec(id ?? '')?.[1]
  if (digits && BigInt(digits) >= nextNumber) nextNumber = BigInt(digits) + 1n
}

interface NewDataset {
  type: MeasurementType
  label?: string
  rows: readonly MeasuredPoint[]
  reference?: Partial<MeasurementReference>
  sourceFilename?: string | null
  rawText?: string
}

export function createMeasurementDataset(args: NewDataset): MeasurementDataset {
  const { type, label, rows, reference, sourceFilename, rawText = '' } = args
  return {
    id: nextMeasId(),
    type,
    label: label?.trim() || sourceFilename || 'Measurement',
    data: rows.map(({ frequencyHz, value, phaseDeg }) => ({
      frequencyHz,
      value,
      phaseDeg: phaseDeg ?? null,
    })),
    reference: {
      distanceM: reference?.distanceM ?? null,
      excitation: reference?.excitation || null,
      levelReference: reference?.levelReference || null,
      axis: reference?.axis || null,
    },
    designId: page.__projectId ?? null,
    metadata: {
      sourceFormat: 'csv',
      sourceFilename: sourceFilename || null,
      importedAt: new Date().toISOString(),
      rawText,
    },
  }
}

export const byFrequency = (a: MeasuredPoint, b: MeasuredPoint) => a.frequencyHz - b.frequencyHz

/** A project file may hold a figure as its text. */
function figureOf(stored: unknown): number | null {
  const figure = storedNumber(stored, Number.NaN)
  return Number.isNaN(figure) ? null : figure
}

/** The points that unchecked `data` holds, as a new ascending list. One without frequency or value is left out. */
export function pointsOf(data: unknown): MeasuredPoint[] {
  const points: MeasuredPoint[] = []
  for (const stored of Array.isArray(data) ? data : []) {
    if (!isRecord(stored)) continue
    const frequencyHz = figureOf(stored.frequencyHz)
    const value = figureOf(stored.value)
    if (frequencyHz === null || value === null) continue
    points.push({ frequencyHz, value, phaseDeg: figureOf(stored.phaseDeg) })
  }
  return points.sort(byFrequency)
}

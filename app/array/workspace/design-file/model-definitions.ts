import { isRecord } from '../../../../core/is-record'
import type { Catalogue } from '../../model/loudspeakers/loudspeaker-catalogue'
import type { LoudspeakerModel } from '../../model/loudspeakers/loudspeaker-model'
import { packPolar, unpackPolar } from '../../model/loudspeakers/packed-polar'
import { type Fields, fill, typed } from './file-values'

/** Keys that a file may bring into the catalogue. */
const KEY = /^[\w-]{1,50}$/

/** A model as a design file carries it, its measured tables packed; null for a key that the catalogue lacks. */
export function modelSnapshot(key: string, models: Catalogue): Fields | null {
  const model = models.get(key)
  if (!model) return null
  const { polarH, polarV, ...fields } = model
  const carried = Object.entries(fields).filter(([, value]) => !isRecord(value) && value !== undefined)
  return {
    ...structuredClone(Object.fromEntries(carried)),
    polarH: packPolar(polarH),
    polarV: packPolar(polarV),
  }
}

/**
 * The models that a file's definitions make: over the catalogue's model of that key, if it has one. The tables are the
 * file's alone.
 */
export function modelsFrom(definitions: Fields, models: Catalogue): Catalogue {
  const made = Object.entries(definitions).flatMap(([key, definition]): [string, LoudspeakerModel][] =>
    KEY.test(key) && isRecord(definition) ? [[key, modelFrom(definition, models.get(key))]] : [],
  )
  return new Map(made)
}

/** What every model needs to sound and to be drawn, for a definition that lacks it. */
const PLAIN_BOX: LoudspeakerModel = {
  name: 'Speaker',
  kind: 'point',
  spl: 130,
  bwH: 90,
  fcH: 1000,
  bwV: 60,
  fcV: 1000,
  low: 60,
  w: 0.4,
  d: 0.4,
  kg: 20,
  color: '#868e96',
}

function modelFrom(definition: Fields, known: LoudspeakerModel | undefined): LoudspeakerModel {
  const { polarH, polarV, ...fields } = definition
  const copy = JSON.parse(JSON.stringify(fields), typed)
  if ('splCurve' in copy && !isCurve(copy.splCurve)) copy.splCurve = null
  if ('hornDirectivity' in copy && !isHorn(copy.hornDirectivity)) copy.hornDirectivity = null
  const model: LoudspeakerModel = { ...known, ...copy }
  fill(model, { ...PLAIN_BOX, ...known })
  return { ...model, polarH: unpackPolar(polarH), polarV: unpackPolar(polarV) }
}

// The prediction reads these lists point by point.

const isCurve = (value: unknown) =>
  Array.isArray(value) &&
  value.every(point => Array.isArray(point) && point.length === 2 && point.every(Number.isFinite))

const isHorn = (value: unknown) =>
  isRecord(value) && Array.isArray(value.coverageCurve) && value.coverageCurve.every(isRecord)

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
  const carried = Object.entries(fields).filter(
    ([name, value]) => value !== undefined && (!isRecord(value) || name === 'hornDirectivity'),
  )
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

// The prediction takes logarithms of these lists' frequencies, point by point and in order.

const isCurve = (value: unknown) =>
  Array.isArray(value) &&
  value.every(point => Array.isArray(point) && point.length === 2 && point.every(Number.isFinite)) &&
  isAscending(value.map(([freq]) => freq))

function isHorn(value: unknown): boolean {
  if (!isRecord(value) || !Array.isArray(value.coverageCurve) || !value.coverageCurve.every(isRecord))
    return false
  const { crossoverLow, coverageH, coverageV, fcH_mouth, fcV_mouth, coverageCurve } = value
  const angles = coverageCurve.flatMap(point => [point.coverageH, point.coverageV])
  return (
    (crossoverLow === 0 || isPositive(crossoverLow)) &&
    [coverageH, coverageV, fcH_mouth, fcV_mouth, ...angles].every(isPositive) &&
    isAscending(coverageCurve.map(({ freq }) => freq))
  )
}

const isPositive = (value: unknown): value is number => Number.isFinite(value) && Number(value) > 0

const isAscending = (freqs: unknown[]) =>
  freqs.every((freq, i) => isPositive(freq) && (i === 0 || freq >= Number(freqs[i - 1])))

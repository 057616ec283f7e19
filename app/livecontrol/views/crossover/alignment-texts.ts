// A crossover and its delay as they stand in a row's fields, between the design's records and the wire.
import { isEnglish } from '../../../shell/i18n/tr'
import { failed, needsNumber, type Status } from '../../components/status'
import { wireNumber } from '../../transport/sendable'
import type { WireCrossover, WireDelay } from '../../viz/value-layouts'

export type Alignment = WireCrossover & WireDelay
export type Texts = Record<keyof Alignment, string>

export const NUMBER_LABELS = {
  crossoverLow: 'XO Low (Hz)',
  crossoverHigh: 'XO High (Hz)',
  delayMs: 'Delay/Alignment (ms)',
} as const
export type NumberField = keyof typeof NUMBER_LABELS

export const textsOf = (
  values: Partial<Record<keyof Alignment, number | null>>,
  textOf: (value: number) => string = String,
): Texts => ({
  crossoverLow: textOf(values.crossoverLow ?? 0),
  crossoverHigh: textOf(values.crossoverHigh ?? 0),
  crossoverOrder: textOf(values.crossoverOrder ?? 4),
  delayMs: textOf(values.delayMs ?? 0),
})

/** A field without a number counts as 0 here: good for a drawing, never for a write. */
export const alignmentOf = (texts: Texts): Alignment => ({
  crossoverLow: wireNumber(texts.crossoverLow) ?? 0,
  crossoverHigh: wireNumber(texts.crossoverHigh) ?? 0,
  crossoverOrder: texts.crossoverOrder === '2' ? 2 : 4,
  delayMs: wireNumber(texts.delayMs) ?? 0,
})

/** Whether the device would store both as the same values, in its single precision. */
export function isSameAlignment(one: Texts, other: Texts): boolean {
  const [first, second] = [alignmentOf(one), alignmentOf(other)]
  const fields = Object.keys(first) as (keyof Alignment)[]
  return fields.every(field => Math.fround(first[field]) === Math.fround(second[field]))
}

/** Hz, unless it is 0 for no filter. Who types "1,800" gets 1.8, and the tweeter would play without its high-pass. */
const LOWEST_CORNER = 10

/** @param corner as a number: a text of "1.800" reads like 1800 */
const tooLow = (field: string, corner: number) =>
  isEnglish()
    ? `not sent: ${field} is ${corner}, and must be 0 (no filter) or at least ${LOWEST_CORNER}`
    : `tidak dikirim: ${field} berisi ${corner}, harus 0 (tanpa filter) atau minimal ${LOWEST_CORNER}`

/** Why these values must not be sent, if they mustn't. */
export function faultOf(texts: Texts): Status | undefined {
  for (const field of Object.keys(NUMBER_LABELS) as NumberField[]) {
    const number = wireNumber(texts[field])
    if (number === null) return needsNumber(NUMBER_LABELS[field])
    const isCorner = field !== 'delayMs' && number !== 0
    if (isCorner && number < LOWEST_CORNER) return failed(tooLow(NUMBER_LABELS[field], number))
  }
  return undefined
}

// A parameter's address and the five layouts of its value. Encoders fill in defaults, decoders never do.
import { f32, fieldsOf, flag, u32 } from './bytes'

/** What an encoder takes: any field may be absent or null. */
export type Given<Layout> = { [Field in keyof Layout]?: Layout[Field] | null }

export interface ParamDescriptor {
  paramId: number
  /** 2 is owned by the cabinet, 3 by the system. */
  paramClass: number
  /** 0 is the cabinet, 1 the system. */
  owningDomain: number
}
export const DESCRIPTOR_SIZE = 6

export const encodeDescriptor = ({ paramId, paramClass, owningDomain }: ParamDescriptor) =>
  Uint8Array.of(...u32(paramId), paramClass, owningDomain)

export function decodeDescriptor(bytes: Uint8Array, offset = 0): ParamDescriptor {
  const next = fieldsOf(bytes, DESCRIPTOR_SIZE, offset)
  return { paramId: next.u32(), paramClass: next.u8(), owningDomain: next.u8() }
}

export interface WireEqBand {
  filterType: number
  frequencyHz: number
  gainDb: number
  q: number
  enabled: boolean
}
export const EQ_BAND_SIZE = 14

/** A name or number that the tables lack counts as a peak. */
export const FILTER_TYPE_TO_NUM: Record<string, number> = { 'Low Shelf': 0, Peak: 1, 'High Shelf': 2 }
export const FILTER_TYPE_FROM_NUM = ['Low Shelf', 'Peak', 'High Shelf'] as const

const finiteOr = (value: unknown, harmless: number) => (Number.isFinite(value) ? Number(value) : harmless)

/** Unlike the other layouts, it keeps a 0 and replaces an infinity. */
export const encodeEqBand = (band: Given<WireEqBand>) =>
  Uint8Array.of(
    band.filterType ?? 0,
    ...f32(finiteOr(band.frequencyHz, 1000)),
    ...f32(finiteOr(band.gainDb, 0)),
    ...f32(finiteOr(band.q, 1)),
    flag(band.enabled),
  )

export function decodeEqBand(bytes: Uint8Array, offset = 0): WireEqBand {
  const next = fieldsOf(bytes, EQ_BAND_SIZE, offset)
  return {
    filterType: next.u8(),
    frequencyHz: next.f32(),
    gainDb: next.f32(),
    q: next.f32(),
    enabled: next.flag(),
  }
}

export interface WireCrossover {
  /** High-pass and low-pass corner, Hz; 0 for no filter on that side. */
  crossoverLow: number
  crossoverHigh: number
  /** 2 or 4 */
  crossoverOrder: number
}
export const CROSSOVER_SIZE = 9

export const encodeCrossover = ({ crossoverLow, crossoverHigh, crossoverOrder }: Given<WireCrossover>) =>
  Uint8Array.of(...f32(crossoverLow || 0), ...f32(crossoverHigh || 0), crossoverOrder || 4)

export function decodeCrossover(bytes: Uint8Array, offset = 0): WireCrossover {
  const next = fieldsOf(bytes, CROSSOVER_SIZE, offset)
  return { crossoverLow: next.f32(), crossoverHigh: next.f32(), crossoverOrder: next.u8() }
}

export interface WireDelay {
  delayMs: number
}
export const DELAY_SIZE = 4

export const encodeDelay = ({ delayMs }: Given<WireDelay>) => f32(delayMs || 0)

export const decodeDelay = (bytes: Uint8Array, offset = 0): WireDelay => ({
  delayMs: fieldsOf(bytes, DELAY_SIZE, offset).f32(),
})

export interface WireDynamicsBand {
  freqHz: number
  q: number
  /** The static gain. */
  gainDb: number
  /** The most that the dynamics add to it; negative cuts. */
  rangeDb: number
  thresholdDb: number
  attackMs: number
  releaseMs: number
  bypassed: boolean
}
export const DYNAMICS_BAND_SIZE = 29

export const encodeDynamicsBand = (band: Given<WireDynamicsBand>) =>
  Uint8Array.of(
    ...f32(band.freqHz || 0),
    ...f32(band.q || 1),
    ...f32(band.gainDb || 0),
    ...f32(band.rangeDb || 0),
    ...f32(band.thresholdDb || 0),
    ...f32(band.attackMs || 0),
    ...f32(band.releaseMs || 0),
    flag(band.bypassed),
  )

export function decodeDynamicsBand(bytes: Uint8Array, offset = 0): WireDynamicsBand {
  const next = fieldsOf(bytes, DYNAMICS_BAND_SIZE, offset)
  return {
    freqHz: next.f32(),
    q: next.f32(),
    gainDb: next.f32(),
    rangeDb: next.f32(),
    thresholdDb: next.f32(),
    attackMs: next.f32(),
    releaseMs: next.f32(),
    bypassed: next.flag(),
  }
}

export interface WireLimiter {
  thresholdDb: number
  releaseMs: number
  bypassed: boolean
}
export const LIMITER_SIZE = 9

export const encodeLimiter = ({ thresholdDb, releaseMs, bypassed }: Given<WireLimiter>) =>
  Uint8Array.of(...f32(thresholdDb || 0), ...f32(releaseMs || 0), flag(bypassed))

export function decodeLimiter(bytes: Uint8Array, offset = 0): WireLimiter {
  const next = fieldsOf(bytes, LIMITER_SIZE, offset)
  return { thresholdDb: next.f32(), releaseMs: next.f32(), bypassed: next.flag() }
}

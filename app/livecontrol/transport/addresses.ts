import type { ParamDescriptor } from '../viz/value-layouts'
import type { OwnerDomain } from './transport'

/** Where the cabinet's own families begin. A driver group's or a dynamics band's index is added. */
export const PARAM_RANGE = { CROSSOVER: 0x1000, DELAY: 0x2000, DYNAMICS: 0x3000, LIMITER: 0x4000 } as const

/** A band's index has one byte; a larger one would reach the other domain, the crossovers and the limiter. */
const EQ_BANDS_PER_DOMAIN = 256

export const cabinetParameter = (paramId: number): ParamDescriptor => ({
  paramId,
  paramClass: 2,
  owningDomain: 0,
})

/** The index from 0 of "eq_band_3" or "cabinet_eq_band_3"; null for any other id. */
export function parseEqBandId(paramId: string): number | null {
  const band = Number(/^(?:cabinet_)?eq_band_(\d+)$/.exec(paramId)?.[1])
  return band >= 1 && band <= EQ_BANDS_PER_DOMAIN ? band - 1 : null
}

/** The owner decides the domain, not the id's prefix. */
export function eqBandParameter(paramId: string, ownerDomain: OwnerDomain): ParamDescriptor | null {
  const index = parseEqBandId(paramId)
  if (index === null) return null
  if (ownerDomain === 'CABINET') return cabinetParameter(index)
  return { paramId: EQ_BANDS_PER_DOMAIN + index, paramClass: 3, owningDomain: 1 }
}

import { inServerUnit } from '../../../contract/driver-figures'

// Groups hold a data sheet's units, the design server works in SI. A missing value is 0.

type Measure = number | null | undefined

export const mmsGramsToKg = (grams: Measure): number => inServerUnit('Mms', grams || 0)
export const xmaxMmToM = (mm: Measure): number => inServerUnit('Xmax', mm || 0)
export const sdCm2ToM2 = (cm2: Measure): number => inServerUnit('Sd', cm2 || 0)

// Groups hold a data sheet's units, the design server works in SI. A missing value is 0.

type Measure = number | null | undefined

export const mmsGramsToKg = (grams: Measure): number => (grams || 0) / 1000
export const xmaxMmToM = (mm: Measure): number => (mm || 0) / 1000
export const sdCm2ToM2 = (cm2: Measure): number => (cm2 || 0) / 10_000

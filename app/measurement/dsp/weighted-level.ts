import { powerDb, powerOfDb } from '../../../core/signal/decibels'
import { frequencyWeightingDb, type Weighting } from '../../../core/signal/frequency-weighting'

/** The broadband level of a spectrum under weighting "A" or "C"; any other is flat. */
export function weightedLevelDb(
  magDb: ArrayLike<number>,
  freqs: ArrayLike<number>,
  weighting: string,
): number {
  let sum = 0
  for (let i = 0; i < magDb.length; i++)
    sum += powerOfDb(magDb[i] + frequencyWeightingDb(weighting, freqs[i]))
  return powerDb(sum)
}

export type WeightedLevels = Record<Weighting, number>

/** The same for all three weightings at once, from the bins' powers, with the weights worked out beforehand. */
export function weightedLevelsOver(freqs: Float64Array): (powers: Float64Array) => WeightedLevels {
  const [aWeights, cWeights] = ['A', 'C'].map(weighting =>
    freqs.map(hertz => powerOfDb(frequencyWeightingDb(weighting, hertz))),
  )
  return powers => {
    let a = 0
    let c = 0
    let z = 0
    for (let i = 0; i < powers.length; i++) {
      a += powers[i] * aWeights[i]
      c += powers[i] * cWeights[i]
      z += powers[i]
    }
    return { A: powerDb(a), C: powerDb(c), Z: powerDb(z) }
  }
}

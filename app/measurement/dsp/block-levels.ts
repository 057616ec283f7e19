import { hannWindow } from '../../../core/signal/hann-window'
import { binFrequencies, emptySpectrum, windowedSpectrum } from './transform'
import { type WeightedLevels, weightedLevelsOver } from './weighted-level'

/** The blocks in which the microphones' sound reaches the page. */
export const BLOCK_FRAMES = 2048
/**
 * The samples that a block's levels are taken from, the newest last. With four blocks the squares of the windows add up
 * to a constant, so that over time each sample counts once and no more than any other.
 */
export const LEVEL_WINDOW = 4 * BLOCK_FRAMES
/** Of the Hann window. */
const MEAN_SQUARE = 3 / 8

/** Weighs such windows, dBFS. */
export function blockLevelsAt(sampleRate: number): (samples: Float32Array) => WeightedLevels {
  const window = hannWindow(LEVEL_WINDOW)
  const spectrum = emptySpectrum(LEVEL_WINDOW)
  const powers = new Float64Array(LEVEL_WINDOW / 2)
  const weigh = weightedLevelsOver(binFrequencies(powers.length, sampleRate, LEVEL_WINDOW))
  // Half of the spectrum stands for both.
  const scale = 2 / (MEAN_SQUARE * LEVEL_WINDOW ** 2)
  return samples => {
    const { re, im } = windowedSpectrum(samples, window, spectrum)
    for (let k = 0; k < powers.length; k++) powers[k] = scale * (re[k] * re[k] + im[k] * im[k])
    // 0 Hz has no twin in the other half.
    powers[0] /= 2
    return weigh(powers)
  }
}

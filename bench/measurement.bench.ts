/*
 * Times four steps of the live measurement, each beside the plain loop it has to beat: band
 * energies, weighted levels, the running estimate and the search for a delay. The signals are made
 * once beforehand, and the same estimate is handed in at every update.
 */
import { blockLevelsAt, LEVEL_WINDOW } from '../app/measurement/dsp/block-levels'
import { delayed, noise } from '../app/measurement/dsp/example-signals'
import { findArrival } from '../app/measurement/dsp/gcc-phat'
import { bandEnergyFromSpectrum, octaveBands, powersOf } from '../app/measurement/dsp/octave-bands'
import { emptyEstimate, feedEstimate } from '../app/measurement/dsp/running-estimate'
import { binFrequencies } from '../app/measurement/dsp/transform'
import { weightedLevelDb } from '../app/measurement/dsp/weighted-level'
import { measure } from './measure'

const RATE = 48_000
const freqs = binFrequencies(16_384, RATE, 32_768)
const magDb = noise(16_384).map(sample => 40 * sample - 70)

const bands = octaveBands(48)
// That is 478 × 16,384, or about 7.8 million, comparisons. A band takes its lower edge and leaves
// out its upper one, so a bin on a shared edge is counted once.
measure('reference loop: every bin meets every band', () => {
  const powers = powersOf(magDb)
  return bands.map(({ fLo, fHi }) => {
    let sum = 0
    for (let i = 0; i < powers.length; i++) if (freqs[i] >= fLo && freqs[i] < fHi) sum += powers[i]
    return sum
  })
})
measure('16,384 bins into 478 bands (under 0.5 ms)', () => bandEnergyFromSpectrum(magDb, freqs, bands))

const blockLevels = blockLevelsAt(RATE)
const sound = noise(LEVEL_WINDOW)
measure('reference loop: the weighting of every bin, three times', () =>
  [...'ACZ'].map(w => weightedLevelDb(magDb, freqs, w)),
)
measure('A, C and Z level of a block, its transform included (under 0.5 ms)', () => blockLevels(sound))

const block = { ref: noise(2048), mic: noise(2048, 2) }
const estimate = emptyEstimate(RATE)
const turns = Float64Array.from({ length: 4096 }, (_, i) => Math.cos((2 * Math.PI * i) / 4096))
const window = noise(4096)
measure('reference loop: one block by a plain DFT', () => {
  // A real signal of 4096 samples has 4096 / 2 + 1 = 2049 distinct bins, kept here as pairs of
  // real and imaginary part.
  const spectrum = new Float64Array(2 * 2049)
  for (let k = 0; k < 2049; k++) {
    for (let i = 0; i < 4096; i++) {
      // The table holds one full turn, and the mask wraps the index into it: k = 3 and i = 2000
      // give 6000, which becomes 1904. This works because 4096 is a power of two.
      spectrum[2 * k] += window[i] * turns[(k * i) & 4095]
      // 1024 entries are a quarter turn, which makes the cosine a negative sine, the imaginary
      // part of a forward transform.
      spectrum[2 * k + 1] += window[i] * turns[(k * i + 1024) & 4095]
    }
  }
  return spectrum
})
measure('one update and reading of the estimate (under 1 ms)', () =>
  feedEstimate(estimate, block, { sampleRate: RATE, tauSeconds: 0.25, delayMs: 30 }),
)

const played = noise(4096 + RATE / 2)
/**
 * 1258 samples are 26.2 ms at this rate, inside the ±50 ms searched.
 */
const heard = delayed(played, 1258)
measure('reference loop: half a second correlated at every lag of ±50 ms', () => {
  let strongest = 0
  for (let lag = -2400; lag <= 2400; lag++) {
    let sum = 0
    // The margin of 2400 keeps `i + lag` between 0 and the last sample at the extreme lags.
    for (let i = 2400; i < played.length - 2400; i++) sum += played[i] * heard[i + lag]
    strongest = Math.max(strongest, sum)
  }
  return strongest
})
measure('the search for a delay (under 30 ms)', () => findArrival(played, heard, RATE))

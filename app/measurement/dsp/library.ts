import { biquadResponseAt, cascadeResponseAt, rbjBiquad } from '../../../core/signal/filter-response'
import { aWeightingDb, cWeightingDb } from '../../../core/signal/frequency-weighting'
import { hannWindow } from '../../../core/signal/hann-window'
import { gccPhat } from './gcc-phat'
import { impulseResponseFromH } from './impulse-response'
import { bandAverageFromSpectrum, bandEnergyFromSpectrum, octaveBands } from './octave-bands'
import { speedOfSound } from './speed-of-sound'
import { makeSplTimeWeight, updateSplTimeWeight } from './time-weighting'
import { makeTfState, readTf, updateTf } from './transfer-function'
import { fft, ifft } from './transform'
import { vectorSum } from './vector-sum'
import { weightedLevelDb } from './weighted-level'

/** The workspace's signal arithmetic as the page offers it to the console and to hosts. */
export const LiveMeasDSP = {
  speedOfSound,
  fft,
  ifft,
  hannWindow,
  makeTfState,
  updateTf,
  readTf,
  impulseResponseFromH,
  gccPhat,
  octaveBands,
  bandEnergyFromSpectrum,
  bandAverageFromSpectrum,
  rbjBiquad,
  biquadResponseAt,
  cascadeResponseAt,
  aWeightingDb,
  cWeightingDb,
  weightedLevelDb,
  makeSplTimeWeight,
  updateSplTimeWeight,
  vectorSum,
}

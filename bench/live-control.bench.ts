/*
 * Times the curves that live control computes for a frame of a drag and for an incoming reading,
 * without drawing them. The equaliser, the crossover and the dynamics each get fixed inputs, and
 * the random spectrum is drawn only once, so every round does the same work. One loop over the
 * spectrum's bins serves as the yardstick.
 */
import { defaultEqFixture } from '../app/livecontrol/providers/simulation-provider'
import { tracePoints } from '../app/livecontrol/spectrum/spectrum-points'
import { groupLevelsDb, idealSumDb, levelPoints } from '../app/livecontrol/views/crossover/crossover-response'
import {
  AT_REST,
  bandReductionFillPath,
  DYNAMICS_PLOT,
  followed,
  responsePoints,
} from '../app/livecontrol/views/dynamics/dynamic-eq'
import { eqCurvePoints, eqPlot } from '../app/livecontrol/views/eq/eq-response'
import { measure } from './measure'

const magnitudesDb = Float32Array.from({ length: 2048 }, () => -60 + 30 * Math.random())
const reading = { magnitudesDb, frequencyBinCount: 2048, sampleRate: 48_000, label: null, playing: true }
const eq = Object.values(defaultEqFixture().parameters).map(band => ({ ...band, gain_db: 4 }))
/**
 * Each group spans an octave and begins where the one before ends: 30 to 60, 60 to 120, and so on
 * up to 3840 to 7680.
 */
const groups = Array.from({ length: 8 }, (_, i) => ({
  crossoverLow: 30 * 2 ** i,
  crossoverHigh: 60 * 2 ** i,
  crossoverOrder: 4,
}))
// The widest bells, which weigh every bin.
const times = { attackMs: 15, releaseMs: 150 }
const bands = [100, 500, 2500, 8000].map(freqHz => ({
  ...times,
  freqHz,
  q: 0.2,
  gainDb: 3,
  rangeDb: -6,
  thresholdDb: -50,
  bypassed: false,
}))

measure("reference loop: the power of one reading's bins", () =>
  magnitudesDb.reduce((sum, db) => sum + 10 ** (db / 10), 0),
)
measure('drag frame, EQ of eight bands (under 4 ms)', () => eqCurvePoints(eqPlot(1400), eq))
// The sum is made from the eight levels already at hand, so the frame costs eight responses, one
// sum and nine conversions to points.
measure('drag frame, crossover of eight groups (under 4 ms)', () => {
  const levels = groups.map(group => groupLevelsDb(group))
  return [...levels, idealSumDb(levels)].map(curve => levelPoints(curve))
})

/**
 * `envelopes` is matched to `bands` by index and needs an entry for each. Without an argument
 * every band is at rest, as in the drag; the reading passes envelopes that have followed its
 * spectrum.
 */
function liveResponse(envelopes = bands.map(() => AT_REST)) {
  return [
    responsePoints(bands, envelopes),
    bands.map((band, i) => bandReductionFillPath(band, envelopes[i].gainDb)),
  ]
}
measure('drag frame, dynamics (under 4 ms)', () => [responsePoints(bands), liveResponse()])
measure('a reading: two traces, four levels, the live line (under 3 ms)', () => [
  tracePoints(eqPlot(1400), reading),
  tracePoints(DYNAMICS_PLOT, reading),
  liveResponse(bands.map(band => followed(AT_REST, band, reading, 33))),
])

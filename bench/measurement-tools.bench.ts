/*
 * Times two tools for captured traces: the search for the adjustment that best joins a subwoofer
 * to a top, and the response of a filter chain. Each stands beside a loop of elementary calls that
 * sets the scale.
 */
import { vectorSum } from '../app/measurement/dsp/vector-sum'
import { chainResponse } from '../app/measurement/eq/chain-response'
import { newFilter } from '../app/measurement/eq/settings'
import { exampleTrace, linkwitzRiley } from '../app/measurement/traces/example-trace'
import { bestAdjustment } from '../app/measurement/xover/band-sum'
import { cascadeResponseAt } from '../core/signal/filter-response'
import { measure } from './measure'

const top = exampleTrace({ delayMs: 12 }, linkwitzRiley('highpass'))
const subs = [48_000, 48_000, 44_100].map(rate =>
  exampleTrace({ delayMs: 10 }, linkwitzRiley('lowpass'), rate),
)

// This makes 3 × 402 × 38 = 45,828 calls. The score is returned so that the engine cannot drop the
// work as unused.
measure('reference loop: vectorSum at 38 points for 3 × 402 candidates', () => {
  let score = 0
  for (let candidate = 0; candidate < 3 * 402; candidate++) {
    // Points 5 to 42 are the 38 of the name. The phase turns by `candidate * i` degrees, so the
    // candidates differ.
    for (let i = 5; i < 43; i++) {
      const band = { db: subs[0].magDb[i], deg: subs[0].phaseDeg[i] - candidate * i }
      score += vectorSum([{ db: top.magDb[i], deg: top.phaseDeg[i] }, band]).db
    }
  }
  return score
})
measure('a search of three bands (under 20 ms)', () => subs.map(sub => bestAdjustment(top, sub)))

/**
 * The frequencies run from 30 Hz to about 13.1 kHz, below half the sample rate, with -3 and 3 in
 * turn.
 */
const filters = Array.from({ length: 16 }, (_, i) => newFilter(30 * 1.5 ** i, i % 2 ? 3 : -3))
measure('reference loop: cascadeResponseAt for every point', () =>
  top.freqs.map(hertz => cascadeResponseAt(filters, hertz, 48_000)),
)
measure('16 filters over a captured trace (under 1 ms)', () => chainResponse(filters, top.freqs, 48_000))

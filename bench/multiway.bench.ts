/*
 * Times the simulation of four driver groups and a sweep of one group's delay, called directly and
 * so without any network. Both start from the same groups and options, and the checking of the
 * request is part of each figure.
 */
import { MultiwayRequest, SweepRequest } from '../contract/multiway-request'
import { exampleDesign } from '../server/acoustics/example-design'
import { checkedWithGroups } from '../server/acoustics/multiway/checked-groups'
import { COMPRESSION_DRIVER, exampleSystem, HORN } from '../server/acoustics/multiway/example-groups'
import { simulateMultiway } from '../server/acoustics/multiway/simulate-multiway'
import { sweepDelay } from '../server/acoustics/multiway/sweep-delay'
import { measure } from './measure'

/**
 * Both subwoofer groups spread this base and differ in what follows it. The label 'Rear' is also
 * the target that the sweep names, so the two have to match.
 */
const sub = { box: { type: 'ported', volume: 120, tuningFreq: 38 }, crossoverLow: 30, crossoverHigh: 120 }
const { groups, options } = exampleSystem(
  [
    { ...sub, quantity: 2, array: { layout: 'linear', axis: 'horizontal', spacingMm: 400 } },
    { ...sub, label: 'Rear', polarity: 'inverted', acousticOffset: 700, delayMs: 2 },
    { crossoverLow: 120, crossoverHigh: 1500, delayMs: 1.5, lateralOffset: 80 },
    { driver: COMPRESSION_DRIVER, box: { volume: 1 }, horn: HORN, crossoverLow: 1500, delayMs: 1.2 },
  ],
  exampleDesign().options,
)
/**
 * The delays run from 0 to 4.95 in steps of 0.05.
 */
const sweep = { groups, targetLabel: 'Rear', delayValues: Array.from({ length: 100 }, (_, i) => i / 20) }

/** What no sweep can do without: one turn and four levels for each delay and frequency. */
function turnsAndLevels(): number {
  let sum = 0
  for (const delay of sweep.delayValues) {
    for (let i = 0; i < 400; i++) {
      const [re, im] = [Math.cos(i * delay), Math.sin(i * delay)]
      // The cosine is never below -1, so starting at 2 keeps the sum of squares at 1 or more and
      // the logarithm finite. With 100 delays and 400 turns each, this line takes 160,000
      // logarithms.
      for (let side = 2; side < 6; side++) sum += Math.log10((side + re) ** 2 + im ** 2)
    }
  }
  return sum
}

measure('four groups, whole reply (under 5 ms)', () =>
  simulateMultiway(checkedWithGroups(MultiwayRequest, { groups, options })),
)
measure('reference loop: 100 × 400 turns with four levels each', turnsAndLevels)
measure('sweep of 100 delays over them (under 25 ms)', () =>
  sweepDelay(checkedWithGroups(SweepRequest, sweep)),
)

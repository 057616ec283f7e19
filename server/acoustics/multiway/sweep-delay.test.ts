/*
 * Compares the delay sweep with the full simulation, then checks its levels at the corner, which
 * corner it picks and which axis it names. `sweep` wraps the request for these cases, with A as
 * the target.
 */
import { expect, test } from 'vitest'
import { exampleSystem, type GroupChanges } from './example-groups'
import { simulateMultiway } from './simulate-multiway'
import { sweepDelay } from './sweep-delay'

const sweep = (groups: GroupChanges[], delayValues = [0, 1]) =>
  sweepDelay({ ...exampleSystem(groups), targetLabel: 'A', delayValues })

test("each delay takes the place of the target's own and gives what the simulation does", () => {
  const target = {
    crossoverHigh: 100,
    acousticOffset: 800,
    lateralOffset: 100,
    polarity: 'inverted',
  } as const
  const others = [{ crossoverHigh: 100 }, { crossoverLow: 100, delayMs: 0.4 }, { mute: true }]
  // The target's own 7 ms is not among the values tried, so a sweep that added to it or kept it
  // would differ from the simulations below.
  const { results } = sweep([{ ...target, delayMs: 7 }, ...others], [2.33, 0, -1, 5])
  expect(results.map(entry => entry.delayMs)).toEqual([2.33, 0, -1, 5])
  for (const { delayMs, atCrossover, alignmentWarnings, ...rejections } of results) {
    const simulated = simulateMultiway(exampleSystem([{ ...target, delayMs }, ...others]))
    expect(simulated).toMatchObject({ alignmentWarnings, metrics: rejections })
  }
  // Both counts have to turn up, otherwise the comparison would also pass with warnings that
  // ignore the delay.
  expect(new Set(results.map(entry => entry.alignmentWarnings.length))).toEqual(new Set([0, 1]))
})

test('the levels are those exactly at the corner, where half a period cancels', () => {
  // One period at 1000 Hz lasts 1 ms, so 0.5 ms turns one band by half a period against the other.
  const [aligned, opposed] = sweep([{ crossoverHigh: 1000 }, { crossoverLow: 1000 }], [0, 0.5]).results
  expect(aligned.atCrossover?.front).toBeGreaterThan(90)
  expect(opposed.atCrossover).toMatchObject({ freq: 1000 })
  expect(opposed.atCrossover?.front).toBeLessThan(-100)
})

const MID = { crossoverLow: 100, crossoverHigh: 900 }
// In the first row the target meets neighbours at 100 and 900 Hz and the lower one wins; muting
// the low neighbour in the second row leaves 900.
test.each<[number, GroupChanges[]]>([
  [100, [MID, { crossoverLow: 900 }, { crossoverHigh: 110 }]],
  [900, [MID, { crossoverLow: 900 }, { crossoverHigh: 100, mute: true }]],
  [900, [MID, MID]],
  [100, [{ crossoverLow: 100 }, {}]],
  [0, [{}, MID]],
])('the corner is %d Hz in %j', (corner, groups) => {
  const { crossoverFreqHz, results } = sweep(groups)
  // Without a corner `atCrossover` is null, so 0 stands in for its frequency and matches
  // `crossoverFreqHz`.
  expect([crossoverFreqHz, results[0].atCrossover?.freq ?? 0]).toEqual([corner, corner])
})

// In the last row the sideways offsets of −300 and 300 would cancel if they kept their signs.
test.each<[string, GroupChanges[]]>([
  ['front-back', [{}, {}]],
  ['front-back', [{ lateralOffset: 500, acousticOffset: 300 }, { lateralOffset: 400 }]],
  ['left-right', [{ acousticOffset: 100 }, { lateralOffset: -300 }, { lateralOffset: 300 }]],
])('the axis is %s in %j', (axis, groups) => expect(sweep(groups).primaryAxis).toBe(axis))

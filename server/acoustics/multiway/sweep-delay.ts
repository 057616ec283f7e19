/*
 * Tries a list of delays on one group and gives the rejections, the levels at its crossover and
 * the alignment warnings for each. The bands, crossovers, corner and passband finder are prepared
 * once from the request. Each step then swaps the target for a delayed one and sums again. The
 * steps rely on the order of `heard`, because crossovers and the solved corner sounds refer to
 * bands by their index.
 */
import type * as v from 'valibot'
import type { SweepEntry, SweepRequest, SweepResult } from '../../../contract/multiway-request'
import { mean } from '../../../core/numbers'
import { impossible } from '../plausible'
import { levelAt, levels, roundedHalfUp } from '../results/curves'
import { type Band, bandsOf, delayed, together, undelayedAt, withDelay } from './band'
import { demandDelay, naming } from './checked-groups'
import { alignmentWarnings, type Crossover, crossoversOf } from './crossovers'
import { inEachDirection, type Place } from './directions'
import { passbandFinder, rejections } from './passband'
import { sharedShell, USUAL_BUILD } from './shared-shell'

/** What the simulation would answer with each delay in the target's. Every box is solved once; a delay turns phases. */
export function sweepDelay(request: v.InferOutput<typeof SweepRequest>): SweepResult {
  const { groups, options, targetLabel, delayValues } = request
  const bands = bandsOf(groups, sharedShell(options) ?? USUAL_BUILD)
  // The search covers muted bands too. A muted target isn't in `heard`, so its entries then differ
  // in `delayMs` alone.
  const target = bands.find(band => band.group.label === targetLabel)
  if (!target) {
    const names = bands.map(band => band.name).join(', ')
    throw impossible({
      id: `Tidak ada grup berlabel "${targetLabel}": yang ada ${names}.`,
      en: `No group is labelled "${targetLabel}": the groups are ${names}.`,
    })
  }
  // Every delay is checked before the first is computed, so a refused value ends the request
  // without a partial list.
  for (const delayMs of delayValues) naming(target.name, () => demandDelay(delayMs))

  const heard = bands.filter(band => !band.group.mute)
  const crossovers = crossoversOf(heard)
  const corner = cornerOf(target, heard, crossovers)
  const passbandOf = passbandFinder(heard)
  // A corner of 0 means that the target has no filter, and `atCrossover` is then null in every
  // entry.
  const levelsAtCorner = corner ? levelFinder(heard, corner) : () => null

  const results = delayValues.map((delayMs): SweepEntry => {
    // The comparison is by identity, which works because `filter` keeps the same objects.
    // Rebuilding the bands between `find` and here would leave the target without its new delay.
    const tried = heard.map(band => (band === target ? withDelay(band, delayMs) : band))
    const sound = together(tried.map(band => band.sound))
    const front = levels(sound.front)
    return {
      delayMs,
      ...rejections(sound, front, passbandOf(tried, front)),
      atCrossover: levelsAtCorner(tried),
      alignmentWarnings: alignmentWarnings(crossovers, tried),
    }
  })
  return { primaryAxis: primaryAxis(target, heard), crossoverFreqHz: roundedHalfUp(corner, 1), results }
}

/** The target's lowest corner that meets another band, else its low-pass, else its high-pass; 0 without a filter. */
function cornerOf(target: Band, heard: readonly Band[], crossovers: readonly Crossover[]): number {
  const { crossoverLow, crossoverHigh } = target.group
  // `flatMap` drops the empty arrays, so only crossovers that involve the target leave a number:
  // its low-pass where it is the lower band, its high-pass where it is the upper. With 900 and 100
  // found, the result is 100.
  const meeting = crossovers.flatMap(({ lower, upper }) => {
    if (heard[lower] === target) return crossoverHigh
    return heard[upper] === target ? crossoverLow : []
  })
  // A filter that isn't set is 0 and falls through `||`: a low-pass of 0 with a high-pass of 100
  // gives 100.
  return meeting.length > 0 ? Math.min(...meeting) : crossoverHigh || crossoverLow
}

/** Solves these bands at one frequency, and then gives their four levels there with any delays. */
function levelFinder(bands: readonly Band[], frequency: number) {
  const frequencies = Float64Array.of(frequency)
  const sounds = bands.map(band => undelayedAt(band, frequencies))
  return (delayedBands: readonly Band[]): SweepEntry['atCrossover'] => {
    // `sounds[i]` was solved for the band at the same place in `heard`, so the caller has to pass
    // its bands in that order. Only the delay is taken from the new band.
    const sound = together(delayedBands.map(({ group }, i) => delayed(sounds[i], frequencies, group.delayMs)))
    return {
      freq: roundedHalfUp(frequency, 1),
      ...inEachDirection(direction => roundedHalfUp(levelAt(sound[direction], 0), 1)),
    }
  }
}

/** Distances add up without their signs: a group between two others stands apart from both. */
function primaryAxis(target: Band, heard: readonly Band[]): SweepResult['primaryAxis'] {
  const apart = (axis: keyof Place) => {
    // A band with several places counts by their average, so places at −100 and 100 on an axis put
    // it at 0.
    const centre = ({ places }: Band) => mean(places.map(place => place[axis]))
    return heard.reduce((total, band) => total + Math.abs(centre(band) - centre(target)), 0)
  }
  // A tie goes to front-back, also when all bands share one spot and both sums are 0.
  return apart('side') > apart('depth') ? 'left-right' : 'front-back'
}

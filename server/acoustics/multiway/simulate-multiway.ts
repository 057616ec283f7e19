/*
 * Turns a checked design into the full answer for several driver groups playing together. Each
 * group is solved as a band of its own, then the bands that aren't muted are summed, and the
 * passband, highest levels and rejections come from those. Muted bands still get their report and
 * range warnings and count in `groupCount`. The metrics start from `front`, not from the rounded
 * curves that go into the answer.
 */
import type { MultiwayResult } from '../../../contract/multiway-result'
import { FREQUENCIES, levels, roundedHalfUp, roundedLevels } from '../results/curves'
import { bandsOf, together } from './band'
import { bandReport } from './band-report'
import type { Design } from './checked-groups'
import { alignmentWarnings, crossoversOf, rangeWarnings } from './crossovers'
import { highestLevel } from './highest-level'
import { maximumLevel } from './maximum-level'
import { passbandFinder, rejections } from './passband'
import { sharedShell, sliceResonances, USUAL_BUILD } from './shared-shell'

/** Driver groups in one shell, summed with their phases. Throws a `Refusal` when they can't be computed. */
export function simulateMultiway({ groups, options }: Design): MultiwayResult {
  const shell = sharedShell(options)
  const build = shell ?? USUAL_BUILD
  const bands = bandsOf(groups, build)
  // An index into `heard` is not an index into `bands` once a group is muted. Crossovers are found
  // in `heard` and must be read against it, while `panels[i]` below belongs to `bands`.
  const heard = bands.filter(band => !band.group.mute)
  const sound = together(heard.map(band => band.sound))
  const front = levels(sound.front)
  const passband = passbandFinder(heard)(heard, front)
  const fronts = heard.map(band => band.sound.front)
  const highestAtOneWatt = highestLevel(heard, fronts)
  // A group with a chain needs no volume of its own, and then takes the chain's.
  const volumes = bands.map(({ group, box }) =>
    group.box.volume > 0 ? group.box.volume : box.cabinet.volume,
  )
  // Without a shell this stays empty, and the spread below then adds no `panelResonances` key to a
  // band.
  const panels = shell && sliceResonances(shell, groups, volumes)

  return {
    frequencies: Array.from(FREQUENCIES),
    combinedSPL: roundedLevels(sound.front),
    combinedSPL_rear: roundedLevels(sound.rear),
    combinedSPL_right: roundedLevels(sound.right),
    combinedSPL_left: roundedLevels(sound.left),
    bands: bands.map((band, i) => ({
      ...bandReport(band, build),
      ...(panels && { panelResonances: panels[i] }),
    })),
    alignmentWarnings: [...alignmentWarnings(crossoversOf(heard), heard), ...rangeWarnings(bands)],
    metrics: {
      f3: passband.f3,
      f10: passband.f10,
      combinedPeakSPL_1W: roundedHalfUp(highestAtOneWatt.level, 1),
      ...maximumLevel(heard, passband),
      groupCount: bands.length,
      ...rejections(sound, front, passband),
    },
  }
}

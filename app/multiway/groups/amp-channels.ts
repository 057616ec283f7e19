import type { DriverGroup } from '../../../contract/driver-group'
import { storedNumber, storedSize } from '../../../core/numbers'
import { driverCount } from '../../design/results/driver-totals'

export interface AmpChannel {
  label: string
  /** What the amplifier delivers on this channel, W. */
  ampWatts: number
  /** Drivers in "series" share the channel's power; with any other wiring each gets all of it. */
  wiring: string
  groupLabels: string[]
}

export interface AmpPreset {
  label: string
  channels: AmpChannel[]
}

/** W. An amplifier may have written a smaller one over it. */
export const ownRating = ({ ownPe, driver }: DriverGroup): number => ownPe ?? storedNumber(driver?.Pe)

/** Takes back what an amplifier has written: it was for another number of drivers, or another driver. */
export function restoreOwnRating(group: DriverGroup): void {
  if (group.ownPe) group.driver.Pe = group.ownPe
  group.ownPe = undefined
}

/**
 * The watts per driver of each group that an amplifier feeds, and the labels for which there is no group. A driver takes
 * no more than it is rated for; one without a rating takes what the amplifier gives.
 */
export function shareAmpPower({ channels }: AmpPreset, groups: readonly DriverGroup[]) {
  const shares: { index: number; watts: number }[] = []
  const missing: string[] = []
  for (const { ampWatts, wiring, groupLabels = [] } of channels) {
    const found = groupLabels.map(wanted => groups.findIndex(({ label }) => label === wanted))
    missing.push(...groupLabels.filter((_, i) => found[i] < 0))
    const fed = found.filter(index => index >= 0)
    const drivers = fed.reduce((sum, index) => sum + driverCount(groups[index]), 0)
    if (!drivers) continue
    const given = wiring === 'series' ? ampWatts / drivers : ampWatts
    shares.push(
      ...fed.map(index => ({ index, watts: Math.min(given, storedSize(ownRating(groups[index]), given)) })),
    )
  }
  return { shares, missing }
}

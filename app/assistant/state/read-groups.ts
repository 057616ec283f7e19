// What the assistant has read of the driver groups. Its answer takes a while, and the user may go on typing.
import { driverGroups } from '../../multiway/groups/driver-groups'
import { isMultiWayActive } from '../../multiway/mode'
import { groupRecord } from './group-record'

const present = () => JSON.stringify(isMultiWayActive() && driverGroups.map(groupRecord))

/** Until its first reading there is nothing to hold the groups against. */
let known: string | undefined

export function noteReadGroups(): void {
  known = present()
}

export const hasUserChangedGroups = () => known !== undefined && known !== present()

/** Begins a change of the assistant's own, which is no news to it. The result is called as soon as it is made. */
export function beginOwnChange(): () => void {
  const isNews = hasUserChangedGroups()
  return () => {
    if (!isNews) noteReadGroups()
  }
}

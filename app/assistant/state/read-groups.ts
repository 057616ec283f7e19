// What the assistant has read of the driver groups. Its answer takes a while, and the user may go on typing.
import { isMultiWayActive } from '../../design/form-values'
import { driverGroups } from '../../multiway/groups/driver-groups'
import { groupRecord } from './group-record'

const present = () => JSON.stringify(isMultiWayActive() && driverGroups.map(groupRecord))

/** As it knew them when it wrote its reply. Until its first one there is nothing to hold the groups against. */
let known: string | undefined
/** As it was told last. The calls that stand beside the reading in one reply were written without it. */
let told: string | undefined

export function noteReadGroups(): void {
  told = present()
}

/** Its next reply is written with all that it was told. */
export function noteNextReply(): void {
  known = told
}

export const hasUserChangedGroups = () => known !== undefined && known !== present()

/** Begins a change of the assistant's own, which is no news to it. The result is called as soon as it is made. */
export function beginOwnChange(): () => void {
  const before = present()
  return () => {
    if (known === before) known = present()
    if (told === before) told = present()
  }
}

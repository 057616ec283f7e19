import type { DriverGroup } from '../../../contract/driver-group'

/**
 * Ticks or unticks a part of a group. Unticked it is put aside in the group's record, and ticked again it comes back.
 * One that nobody has changed isn't kept, or a look at it would be unsaved work.
 */
export function switchPart<Part extends 'horn' | 'internal'>(
  group: DriverGroup,
  part: Part,
  on: boolean,
  fresh: NonNullable<DriverGroup[Part]>,
): void {
  const aside = `${part}Aside` as const
  const present = group[part]
  if (on) Object.assign(group, { [part]: group[aside] ?? fresh, [aside]: undefined })
  else if (present) {
    const isChanged = JSON.stringify(present) !== JSON.stringify(fresh)
    Object.assign(group, { [part]: null, [aside]: isChanged ? present : undefined })
  }
}

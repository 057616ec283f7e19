// The controller's outputs stay wired to the drivers that they had, whatever becomes of the design's order.
import type { DriverGroup } from '../../../../contract/driver-group'
import { page } from '../../../shell/page'

export const FORMER_ORDER =
  'The controller keeps its former order of groups. Wire its outputs in the new order, then Disconnect and Connect to send it the present design.'

const groups = (): readonly DriverGroup[] => page.driverGroups ?? []
const placeOf = (id: string) => groups().findIndex(group => group.id === id)

/** Knows the group behind each output by its id. It begins with the design of this moment. */
export function outputOrder() {
  const ids: (string | undefined)[] = groups().map(({ id }) => id)

  /**
   * Gives the output to the design's group of that place, if it may have it: not when that group has another output,
   * nor while this output's own group stands elsewhere. A woofer's corners would destroy a tweeter.
   */
  function claim(output: number): boolean {
    const { id } = groups()[output]
    const owner = ids[output]
    if (owner !== id && (ids.includes(id) || (owner !== undefined && placeOf(owner) >= 0))) return false
    ids[output] = id
    return true
  }

  /** The design's group of that place, when it is the output's own. */
  function groupAt(output: number): DriverGroup | undefined {
    const group = groups().at(output)
    if (group && ids[output] === undefined) claim(output)
    return ids[output] === group?.id ? group : undefined
  }

  /** How the design has gone away from the output's group; empty while they agree. */
  function driftOf(output: number): string {
    const owner = ids[output]
    const place = owner === undefined ? output : placeOf(owner)
    if (place === output) return ''
    return place < 0 ? 'no longer in the design' : `now group ${place + 1} of the design`
  }

  return { claim, groupAt, driftOf }
}

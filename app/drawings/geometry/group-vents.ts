import type { BoxDims } from '../../../contract/box-dims'
import type { DriverGroup } from '../../../contract/driver-group'
import type { Vent } from '../../../contract/geometry-model'
import { storedSize } from '../../../core/numbers'
import { groupPort } from '../../multiway/groups/payload'
import { layOutGroups } from '../../multiway/layout/group-layout'
import { portMarkers } from '../../multiway/layout/marker-places'
import { portOf } from './geometry-model'

/**
 * The ports of the ported groups, each at its marker and of the size that is simulated.
 *
 * @param recommendedCm for each group, the length that the last result recommends
 */
export function groupVents(
  groups: readonly DriverGroup[],
  box: BoxDims,
  recommendedCm: (number | undefined)[] = [],
): Vent[] {
  const copies = groups.map(group => ({ ...group }))
  return layOutGroups(copies, box).flatMap(entry => {
    const { heightMm, lengthMm, ...sizes } = groupPort(entry.grp)
    const diameter = storedSize(heightMm, 0) / 10 || storedSize(sizes.diameter, 7)
    const portLengthMm = storedSize(lengthMm, 10 * (recommendedCm[entry.index] ?? 0)) || null
    return portMarkers(entry, box).map(({ place, fields }) => {
      const count = fields.portUnitKey ? 1 : Math.round(storedSize(sizes.count, 1))
      const isSideways = fields.exitWall === 'side'
      // A marker stands a little way inside the cabinet; its tube leaves through the nearer of baffle and back.
      const portElement = isSideways ? place : { ...place, nz: place.nz > 0.5 ? 1 : 0 }
      const port = portOf({ box, port: { ...sizes, diameter, count }, portElement, portLengthMm })
      return { ...port, id: fields.label ?? port.id, isSideways }
    })
  })
}

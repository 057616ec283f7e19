import type { BoxDims } from '../../../contract/box-dims'
import type { DriverGroup } from '../../../contract/driver-group'
import type { Vent } from '../../../contract/geometry-model'
import type { PortRecommendation } from '../../../contract/simulation'
import { builtPort } from '../../design/built-port'
import { groupPort } from '../../multiway/groups/payload'
import { layOutGroups } from '../../multiway/layout/group-layout'
import { portMarkers } from '../../multiway/layout/marker-places'
import { portOf } from './geometry-model'

/**
 * The ports of the ported groups, each at its marker and of the size that is simulated.
 *
 * @param simulated for each group, the port of the last result
 */
export function groupVents(
  groups: readonly DriverGroup[],
  box: BoxDims,
  simulated: (Partial<PortRecommendation> | undefined)[] = [],
): Vent[] {
  const copies = groups.map(group => ({ ...group }))
  return layOutGroups(copies, box).flatMap(entry => {
    const port = builtPort(groupPort(entry.grp), simulated[entry.index])
    return portMarkers(entry, box).map(({ place, fields }) => {
      const count = fields.portUnitKey ? 1 : port.count
      const isSideways = fields.exitWall === 'side'
      // A marker stands a little way inside the cabinet; its tube leaves through the nearer of baffle and back.
      const element = isSideways ? place : { ...place, nz: place.nz > 0.5 ? 1 : 0 }
      const entry = portOf(box, { ...port, count }, element)
      return { ...entry, id: fields.label ?? entry.id, isSideways }
    })
  })
}

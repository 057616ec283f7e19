import type { DriverGroup } from '../../../contract/driver-group'
import type { DriverPlacement } from '../../../contract/geometry-model'
import { coneRadiusMm } from '../../../core/geometry/cone'
import type { Place } from '../../../core/geometry/interior/element-place'
import { clearAt, HAIR, type ShellSize, shellOf } from '../../../core/geometry/shell/walls'
import { coneArea } from '../../multiway/layout/array-units'
import { layOutGroups } from '../../multiway/layout/group-layout'

/** A driver in the cavity; `r` is its cone's radius, cm. */
type PlacedDriver = Place & Pick<DriverPlacement, 'r' | 'label' | 'group'>

/** Every unit of every group where the designer shows it. The groups stay as they are. */
export const groupDrivers = (groups: readonly DriverGroup[], box: ShellSize): PlacedDriver[] =>
  layOutGroups(
    groups.map(group => ({ ...group })),
    box,
  ).flatMap(({ grp, index, units, ...base }) =>
    (units ?? [base]).map(({ nx, ny, nz }) => ({
      nx,
      ny,
      nz,
      r: coneRadiusMm(coneArea(grp)) / 10,
      label: grp.label,
      group: index,
    })),
  )

/** How far inside a wall a centre is put that lay outside it, mm. */
const JUST_INSIDE = 0.5

/** Places are shares of a plain box's cavity, so in a box that narrows one may lie beyond a wall. */
export function placementsIn(box: ShellSize, drivers: PlacedDriver[]): DriverPlacement[] {
  const { W, H, D, T } = box
  const shell = shellOf(box)
  return drivers.map(({ nx, ny, nz, ...driver }) => {
    const depth = T + nz * (D - 2 * T)
    const clear = shell ? clearAt(shell, depth) : { width: Infinity, height: Infinity }
    const x = within(clear.width / 2, (nx - 0.5) * (W - 2 * T))
    const y = within(clear.height / 2, (ny - 0.5) * (H - 2 * T))
    return { x: x / 10, y: y / 10, z: (D / 2 - depth) / 10, ...driver }
  })
}

const within = (half: number, offCentre: number) =>
  Math.abs(offCentre) > half + HAIR ? Math.sign(offCentre) * Math.max(0, half - JUST_INSIDE) : offCentre

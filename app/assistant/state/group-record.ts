/*
 * Writes a driver group as a record that the model can read and send back through the tools
 * unchanged. Missing values get explicit defaults, and the port is described either as a slot or
 * by its diameter, as groupPort judges it. The finished record is then checked against the tools'
 * own schema, and what that refuses becomes null.
 */
import * as v from 'valibot'
import { Group } from '../../../contract/assistant/group-arguments'
import type { DriverGroup } from '../../../contract/driver-group'
import { segmentsOf } from '../../multiway/groups/driver-groups'
import { groupPort } from '../../multiway/groups/payload'

/** A group as the model reads it, and sends it back. */
export const groupRecord = (group: DriverGroup) =>
  acceptedBack({
    id: group.id,
    label: group.label,
    band: group.band,
    quantity: group.quantity,
    wiring: group.wiring,
    driver: group.driver ?? {},
    boxType: group.boxType,
    volume: group.volume,
    tuningFreq: group.tuningFreq,
    crossoverLow: group.crossoverLow,
    crossoverHigh: group.crossoverHigh,
    crossoverOrder: group.crossoverOrder,
    polarity: group.polarity || 'normal',
    acousticOffset: group.acousticOffset ?? 0,
    lateralOffset: group.lateralOffset ?? 0,
    verticalOffset: group.verticalOffset ?? 0,
    delayMs: group.delayMs ?? 0,
    gainDb: group.gainDb ?? 0,
    mute: group.mute ?? false,
    portLateralOffset: group.portLateralOffset ?? 0,
    portVerticalOffset: group.portVerticalOffset ?? 0,
    portAcousticOffset: group.portAcousticOffset ?? 0,
    portUnits: Array.isArray(group.portUnits) ? group.portUnits : null,
    ...(groupPort(group).shape === 'slot'
      ? { portShape: 'slot', slotPortWMm: group.slotPortWMm, slotPortHMm: group.slotPortHMm }
      : { portDiamCm: group.portDiamCm || 7 }),
    portCount: group.portCount || 1,
    portLengthMm: group.portLengthMm ?? null,
    ductLateralOffset: group.ductLateralOffset ?? 0,
    ductVerticalOffset: group.ductVerticalOffset ?? 0,
    ductAcousticOffset: group.ductAcousticOffset ?? 0,
    hornLateralOffset: group.hornLateralOffset ?? 0,
    hornVerticalOffset: group.hornVerticalOffset ?? 0,
    hornAcousticOffset: group.hornAcousticOffset ?? 0,
    horn: group.horn ?? null,
    // Whatever the box type: a group that is resent without its chain loses it.
    internal: segmentsOf(group).length ? group.internal : null,
  })

/** A copy with null for each value that the tools would refuse. A project file may have brought one. */
function acceptedBack<Reported extends object>(record: Reported): Reported {
  // The record still shares driver, horn, port units and chain with the live group, so nulling
  // without a deep copy would change the design itself.
  const copy = structuredClone(record)
  // There are no issues when the record is valid, and the copy returns as it is. It isn't checked
  // again after the changes, so this relies on the schema accepting null in those fields.
  for (const { path } of v.safeParse(Group, copy).issues ?? []) {
    // The last step of the path holds the innermost object and the key in it. For a wiring of 2
    // these are the copy and "wiring"; for a nested value its neighbours stay untouched. An issue
    // without a path is passed over.
    const last = path?.at(-1)
    if (last) Reflect.set(last.input as object, last.key as PropertyKey, null)
  }
  return copy
}

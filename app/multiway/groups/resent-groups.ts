import { GROUP_DRIVER_FIELDS } from '../../../contract/driver-figures'
import type { DriverGroup, GroupDriver } from '../../../contract/driver-group'
import { isRecord } from '../../../core/is-record'
import { coneArea, realignUnits } from '../layout/array-units'
import { segmentsOf } from './driver-groups'
import { detectDriverPresetMatch, driverFigures } from './driver-record'
import { hornGeometry } from './horn-presets'

/** A group as the assistant sends it: the acoustic fields, and whichever others it cares for. */
export type ResentGroup = Partial<DriverGroup> & Pick<DriverGroup, 'driver'>

export function checkGroupList(groups: unknown): void {
  if (!Array.isArray(groups) || !groups.length) throw new Error('groups harus array dengan minimal 1 elemen')
}

/**
 * Complete records for a list that replaces `former`. What the user has set by hand and the list leaves out is kept
 * from the former group of the same label. A new group's id is empty. Throws a text for the assistant when the list
 * can't be taken.
 */
export function completeGroups(resent: ResentGroup[], former: readonly DriverGroup[]): DriverGroup[] {
  checkGroupList(resent)
  return resent.map((group, index) => {
    if (!isRecord(group?.driver)) {
      const name = `groups[${index}] ("${group?.label || 'tanpa label'}")`
      const required = GROUP_DRIVER_FIELDS.join(', ')
      throw new Error(`${name} tidak punya object "driver" (parameter T/S wajib: ${required})`)
    }
    const before = formerGroup(resent, index, former)
    // A copy, so that namesakes don't move each other's units.
    const complete = structuredClone(completeGroup(group, before ?? {}))
    if (before && (before.quantity !== complete.quantity || coneArea(before) !== coneArea(complete))) {
      realignUnits(complete, coneArea(before))
    }
    return complete
  })
}

/**
 * The one of that label. Of namesakes it is the one with the sent id; without ids the first takes after the first, and so
 * on. A further one takes after the last, as a group of its own.
 */
function formerGroup(resent: ResentGroup[], index: number, former: readonly DriverGroup[]) {
  const { id, label } = resent[index]
  const namesakes = former.filter(group => label && group.label === label)
  const sent = resent.map(group => (group?.label === label ? group.id : undefined))
  const free = namesakes.filter(group => !sent.includes(group.id))
  const isUnknown = (group: ResentGroup) =>
    group.label === label && !namesakes.some(one => one.id === group.id)
  const rank = resent.slice(0, index).filter(isUnknown).length
  const last = namesakes.at(-1)
  return namesakes.find(group => group.id === id) ?? free[rank] ?? (last && { ...last, id: '' })
}

/** Another driver of the catalogue, or another cone, has another basket. */
const isSameDriver = (driver: GroupDriver, before: GroupDriver | undefined) =>
  driver.Sd === before?.Sd &&
  [null, detectDriverPresetMatch(before)].includes(detectDriverPresetMatch(driver))

const hasSameFigures = (driver: GroupDriver, before: GroupDriver | undefined) =>
  GROUP_DRIVER_FIELDS.every(field => driver[field] === before?.[field])

const text = (value: unknown) => (typeof value === 'string' ? value : '')

/** Anything else in a list would keep the saved project from opening. */
const records = <Entry>(list: Entry[] | null | undefined) =>
  Array.isArray(list) ? list.filter(entry => isRecord(entry)) : undefined

/** So would a list or a record where one value belongs. As text it is kept, and the simulation refuses it. */
function flattened<Fields extends object>(record: Fields): Fields {
  const plain = (value: unknown) => (value && typeof value === 'object' ? JSON.stringify(value) : value)
  return Object.fromEntries(Object.entries(record).map(([field, value]) => [field, plain(value)])) as Fields
}

function completeGroup(resent: ResentGroup, before: Partial<DriverGroup>): DriverGroup {
  const { driver, horn, array, portUnits, chamberId, id, ...values } = resent
  const group: Partial<DriverGroup> = flattened(values)
  const kept = <Field extends keyof DriverGroup>(field: Field, isUsable = true) =>
    (isUsable ? group[field] : undefined) ?? before[field]
  const isFacing = ['front', 'left', 'right'].includes(text(group.facing)) || Number.isFinite(group.facing)
  const segments = records(segmentsOf(resent))
  const formerChain = segmentsOf(before).length ? before.internal : before.internalAside
  const units = records(array?.units)
  return {
    id: text(id) || before.id || '',
    chamberId: text(chamberId) || before.chamberId || null,
    label: String(group.label || 'Group'),
    band: group.band || 'low',
    quantity: group.quantity || 1,
    wiring: group.wiring || 'parallel',
    driver: flattened(driverFigures(driver)),
    driverModelName: detectDriverPresetMatch(driver),
    boxType: group.boxType || 'sealed',
    volume: group.volume || 20,
    tuningFreq: group.tuningFreq || null,
    portDiamCm: kept('portDiamCm') ?? 7,
    portCount: kept('portCount') ?? 1,
    portShape: kept('portShape', group.portShape === 'slot' || group.portShape === 'round') || 'round',
    slotPortWMm: kept('slotPortWMm') ?? null,
    slotPortHMm: kept('slotPortHMm') ?? null,
    // Left out by mistake, it would leave a tweeter without.
    crossoverLow: kept('crossoverLow') || null,
    crossoverHigh: group.crossoverHigh || null,
    crossoverOrder: group.crossoverOrder || 4,
    polarity: group.polarity === 'inverted' ? 'inverted' : 'normal',
    acousticOffset: group.acousticOffset || 0,
    lateralOffset: group.lateralOffset || 0,
    ...(before.isCentred && { isCentred: true }),
    ...(hasSameFigures(driver, before.driver) && { ownPe: before.ownPe }),
    verticalOffset: group.verticalOffset || 0,
    delayMs: group.delayMs || 0,
    gainDb: kept('gainDb', Number.isFinite(group.gainDb)) ?? 0,
    mute: kept('mute', typeof group.mute === 'boolean') ?? false,
    facing: kept('facing', isFacing) ?? 'front',
    portLateralOffset: kept('portLateralOffset') ?? 0,
    portVerticalOffset: kept('portVerticalOffset') ?? 0,
    portAcousticOffset: kept('portAcousticOffset') ?? 0,
    portUnits: records(portUnits) ?? before.portUnits ?? null,
    portLengthMm: kept('portLengthMm') ?? null,
    ductLateralOffset: kept('ductLateralOffset') ?? 0,
    ductVerticalOffset: kept('ductVerticalOffset') ?? 0,
    ductAcousticOffset: kept('ductAcousticOffset') ?? 0,
    hornLateralOffset: kept('hornLateralOffset') ?? 0,
    hornVerticalOffset: kept('hornVerticalOffset') ?? 0,
    hornAcousticOffset: kept('hornAcousticOffset') ?? 0,
    horn: horn ? hornGeometry(horn) : null,
    internal: segments?.length ? { segments } : null,
    // As if the user had unticked them.
    hornAside: horn ? undefined : (before.horn ?? before.hornAside),
    internalAside: segments?.length ? undefined : formerChain,
    array: units ? { units } : before.array || null,
    basketIn: group.basketIn ?? (isSameDriver(driver, before.driver) ? before.basketIn : null) ?? null,
  }
}

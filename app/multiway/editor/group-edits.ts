import { GROUP_DRIVER_FIELDS } from '../../../contract/driver-figures'
import type { DriverGroup } from '../../../contract/driver-group'
import { sumOf, wholeCount } from '../../../core/numbers'
import { takesShare } from '../../../core/takes-share'
import { PRESETS } from '../../design/driver-presets'
import { tr } from '../../shell/i18n/tr'
import { page, publish } from '../../shell/page'
import { toast } from '../../shell/page-helpers'
import { LIVE_LINKED_CROSSOVER_FIELDS } from '../device-crossovers'
import { restoreOwnRating } from '../groups/amp-channels'
import { driverGroups, newDriverGroup } from '../groups/driver-groups'
import { detectDriverPresetMatch, driverFigures } from '../groups/driver-record'
import { chamberShares } from '../interior/chamber-shares'
import { type GroupChamber, groupChambers } from '../interior/geometry-volumes'
import { coneArea, realignUnits } from '../layout/array-units'
import { changeGroupCount } from '../mode'
import { removeBand } from '../results/stored-result'
import { markMultiwayResultsStale } from '../simulation'
import { showCorners } from './corner-fields'
import { type Entered, rebuildCards, storedValue } from './field-edit'

const FIRST_LABELS = ['LF', 'MF', 'HF']
/** Hz at which the first and the second group hand over to the next. */
const DEFAULT_CROSSOVER_HIGH_BY_INDEX = [500, 5000]

/** The new group takes over where the last one ends. A corner of 0 is no end, and would be a horn without a high-pass. */
export function appendDriverGroup(fields: Partial<DriverGroup> = {}): void {
  const n = driverGroups.length
  driverGroups.push({
    ...newDriverGroup(FIRST_LABELS[n] ?? `Group ${n + 1}`),
    crossoverLow: driverGroups[n - 1]?.crossoverHigh || DEFAULT_CROSSOVER_HIGH_BY_INDEX[n - 1] || null,
    crossoverHigh: DEFAULT_CROSSOVER_HIGH_BY_INDEX[n] ?? null,
    ...fields,
  })
}

export function addDriverGroup(): void {
  changeGroupCount(appendDriverGroup)
  rebuildCards()
}

export function removeDriverGroup(index: number): void {
  if (driverGroups[index]) {
    changeGroupCount(() => driverGroups.splice(index, 1))
    removeBand(index)
    page.__liveControlGroupRemoved?.()
  }
  rebuildCards()
}

const COUNTS = ['quantity', 'portCount']

/**
 * @param path a field of the group, or "driver." and a field of its driver
 * @returns when a connected device follows this field: whether it has taken the value
 */
export function updateDriverGroupField(
  index: number,
  path: string,
  value: Entered,
  isNumber = false,
): Promise<boolean> | undefined {
  const group = driverGroups[index]
  if (!group) return undefined
  const formerConeArea = coneArea(group)
  const [field, driverField] = path.split('.')
  if (field === 'driver' && driverField) {
    group.driver = Object.assign(group.driver ?? {}, { [driverField]: storedValue(value, isNumber) })
    // Perhaps it is another driver now.
    if (group.driverModelName) group.driverModelName = null
    if (driverField === 'Pe') group.ownPe = undefined
  } else {
    const stored = storedValue(value, isNumber)
    Object.assign(group, { [path]: COUNTS.includes(path) ? wholeCount(stored) : stored })
  }
  if (path === 'lateralOffset') group.isCentred = group.lateralOffset === 0
  if (path === 'quantity' || path === 'driver.Sd') realignUnits(group, formerConeArea)
  if ((path === 'quantity' || driverField) && group.ownPe !== undefined) {
    restoreOwnRating(group)
    rebuildCards()
  }
  markMultiwayResultsStale()
  if (!LIVE_LINKED_CROSSOVER_FIELDS.includes(path)) return undefined
  showCorners(index)
  return page.__liveControlSyncGroupCrossover?.(index)
}

function groupAt(index: number): DriverGroup {
  const group = driverGroups[index]
  if (!group) throw new Error(`Grup index ${index} tidak ditemukan`)
  return group
}

/** Takes a catalogue driver's figures. Box, crossover and position stay. */
export function loadGroupDriverPreset(index: number, key: string): string {
  const group = groupAt(index)
  if (!Object.hasOwn(PRESETS, key)) throw new Error(tr('mw_preset_unknown') + key)
  const formerConeArea = coneArea(group)
  group.driver = { ...group.driver, ...driverFigures(PRESETS[key]) }
  group.driverModelName = key
  group.ownPe = undefined
  // The catalogue has no baskets.
  group.basketIn = null
  realignUnits(group, formerConeArea)
  rebuildCards()
  return `Preset ${key.replaceAll('_', ' ').toUpperCase()} dimuat ke grup "${group.label}"`
}

/** Names the drivers that were never looked up. A name that an edit has cleared stays cleared. */
function autoDetectDriverGroupPresets(): void {
  for (const group of driverGroups) {
    if (group.driverModelName === undefined) group.driverModelName = detectDriverPresetMatch(group.driver)
  }
}

function shareOut({ litres, groups }: GroupChamber): void {
  const shares = chamberShares(litres, groups)
  for (const [i, group] of groups.entries()) group.volume = shares[i]
}

/** @param litres of the whole chamber: the groups in it share them */
export function applyGeometryVolumeToGroup(index: number, litres: number): string {
  const group = groupAt(index)
  if (!Number.isFinite(litres) || litres <= 0) throw new Error('volumeL harus angka positif')
  if (!takesShare(group)) {
    throw new Error(`"${group.label}" adalah tweeter: tidak memakai udara chamber, volumenya tetap`)
  }
  const { groups } = groupChambers().find(chamber => chamber.groups.includes(group)) ?? { groups: [group] }
  shareOut({ litres, groups })
  rebuildCards()
  return groups
    .map(({ label, volume }) => `Volume grup "${label}" diset ke ${volume}L dari geometri divider.`)
    .join(' ')
}

/** A chamber whose dividers leave no room is skipped. */
function applyAllGeometryVolumes(): void {
  const chambers = groupChambers()
  if (!chambers.length) {
    toast(tr('mw_no_geometry_volume'))
    return
  }
  const usable = chambers.filter(({ litres }) => litres > 0)
  for (const chamber of usable) shareOut(chamber)
  rebuildCards()
  toast(`✓ Volume geometri diterapkan ke ${sumOf(usable, ({ groups }) => groups.length)} grup.`)
}

const published = publish({
  DEFAULT_CROSSOVER_HIGH_BY_INDEX,
  DRIVER_PRESET_MATCH_FIELDS: GROUP_DRIVER_FIELDS,
  addDriverGroup,
  removeDriverGroup,
  updateDriverGroupField,
  loadGroupDriverPreset,
  detectDriverPresetMatch,
  autoDetectDriverGroupPresets,
  applyGeometryVolumeToGroup,
  applyAllGeometryVolumes,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

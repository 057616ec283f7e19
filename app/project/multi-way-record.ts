import { textOfGroups } from '../multiway/groups/compared-groups'
import { areFirstGroups, modeMemory } from '../multiway/mode'
import { page } from '../shell/page'
import type { Interior } from './carried-interior'
import type { ProjectFile } from './project-file'

type MultiWayRecord = ProjectFile['multiWay']

export function multiWayRecord(
  enabled: boolean,
  { singleModeSnapshot, multiModeSnapshot, autoDividers }: Interior,
): MultiWayRecord {
  const isUntouched = areFirstGroups()
  // The two that the mode begins with are no work.
  const isMereLook = !enabled && isUntouched && page.driverGroups?.length === 2
  return {
    enabled,
    // Also while the mode is off: switching it off must not delete the groups.
    groups: (!isMereLook && page.driverGroups) || [],
    ...(isUntouched && !isMereLook && { isUntouched }),
    dismissedAutoDividers: [...(page.__dismissedAutoDividers ?? [])],
    ...(enabled && singleModeSnapshot && { singleModeSnapshot }),
    ...(!enabled && multiModeSnapshot?.length && { multiModeSnapshot }),
    ...(autoDividers.length > 0 && { autoDividers }),
  }
}

export function restoreMultiWay(record: MultiWayRecord): void {
  const groups = record?.groups ?? []
  const enabled = record?.enabled ?? false
  page.resetMultiwaySimState?.()
  page.driverGroups = groups
  page.autoDetectDriverGroupPresets?.()
  page.__dismissedAutoDividers = new Set(record?.dismissedAutoDividers)
  page.identifyGroups?.(groups)
  for (const group of groups) group.chamberId ??= null
  modeMemory.firstGroups = record?.isUntouched ? textOfGroups(groups) : ''
  modeMemory.firstDrivers = ''
  page.tickMultiWay?.(enabled)
  // The mode counts as applied already: nothing of the opened project is stripped, nothing of the former comes back.
  page.__mwPrevActive = enabled
  page.__mwJustEnteredMultiway = false
  page.__singleModeSnapshot = (enabled && record?.singleModeSnapshot) || null
  page.__multiModeSnapshot = (!enabled && record?.multiModeSnapshot) || null
}

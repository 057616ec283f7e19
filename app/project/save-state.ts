import type { DesignElement } from '../../contract/design-element'
import { page, publish } from '../shell/page'
import { g } from '../shell/page-helpers'
import { openConversation } from './conversation'
import { projectId } from './identity'
import { isMultiWay } from './multi-way-switch'
import { neighbours } from './neighbours'
import { PROJECT_FIELDS, PROJECT_FORMAT_VERSION, type ProjectFile } from './project-file'
import { openedFile } from './restore-state'

/** Group markers and automatic dividers are made anew from the driver groups. */
const isGenerated = ({ type, mwAutoDivider }: DesignElement) => type === 'group_driver' || mwAutoDivider

function multiWayState(): ProjectFile['multiWay'] {
  const { driverGroups, __dismissedAutoDividers = [] } = neighbours
  if (!driverGroups && openedFile.multiWay) return openedFile.multiWay
  return {
    enabled: isMultiWay(),
    // Also while the mode is off: switching it off must not delete the groups.
    groups: driverGroups ?? [],
    dismissedAutoDividers: [...__dismissedAutoDividers],
  }
}

/**
 * The open design as a project file. Its records are the live ones: write them as text or copy them deeply. Records
 * whose subsystem isn't loaded stay as the opened file had them.
 */
export function serializeProjectState(): ProjectFile {
  const { DS, chambersConfig } = page
  return {
    meta: {
      name: 'Quorsel Studio Project',
      created: new Date().toISOString(),
      formatVersion: PROJECT_FORMAT_VERSION,
      projectId,
    },
    fields: Object.fromEntries(PROJECT_FIELDS.map(id => [id, g(id)])),
    networkSegments: neighbours.networkSegments ?? [],
    networkFrontSegments: neighbours.networkFrontSegments ?? [],
    designerElements: DS
      ? DS.elements.filter(element => !isGenerated(element))
      : (openedFile.designerElements ?? []),
    multiWay: multiWayState(),
    chambers: chambersConfig ?? openedFile.chambers ?? {},
    measurements: { formatVersion: 1, datasets: page.measurements ?? [] },
    chatHistory: openConversation(),
  }
}

const published = publish({ serializeProjectState })
type Published = typeof published
declare module '../shell/page' {
  interface Page extends Published {}
}

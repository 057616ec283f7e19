import { publish } from '../shell/page'
import { g } from '../shell/page-helpers'
import { openConversation } from './conversation'
import { projectId } from './identity'
import { isMultiWay } from './multi-way-switch'
import { neighbours } from './neighbours'
import { type DesignElement, PROJECT_FIELDS, PROJECT_FORMAT_VERSION, type ProjectFile } from './project-file'

/** Group markers and automatic dividers are made anew from the driver groups. */
const isGenerated = ({ type, mwAutoDivider }: DesignElement) => type === 'group_driver' || mwAutoDivider

/** The open design as a project file. Its records are the live ones: write them as text or copy them deeply. */
export function serializeProjectState(): ProjectFile {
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
    designerElements: neighbours.DS?.elements.filter(element => !isGenerated(element)) ?? [],
    multiWay: {
      enabled: isMultiWay(),
      // Also while the mode is off: switching it off must not delete the groups.
      groups: neighbours.driverGroups ?? [],
      dismissedAutoDividers: [...(neighbours.__dismissedAutoDividers ?? [])],
    },
    chambers: neighbours.chambersConfig ?? {},
    measurements: { formatVersion: 1, datasets: neighbours.measurements ?? [] },
    chatHistory: openConversation(),
  }
}

declare module '../shell/page' {
  interface Page {
    serializeProjectState: typeof serializeProjectState
  }
}
publish({ serializeProjectState })

import type { DesignElement } from '../../contract/design-element'
import { isMultiWayActive } from '../design/form-values'
import { textOfGroups } from '../multiway/groups/compared-groups'
import { page, publish } from '../shell/page'
import { carriedInterior, type Interior } from './carried-interior'
import { openConversation } from './conversation'
import { readFields } from './form-fields'
import { projectId } from './identity'
import { multiWayRecord } from './multi-way-record'
import { PROJECT_FORMAT_VERSION, type ProjectFile } from './project-file'
import { openedFile } from './restore-state'

/** Driver markers are made anew from the driver groups; automatic dividers are kept with those. */
const designedInterior = (all: DesignElement[]): Interior => ({
  elements: all.filter(({ type, mwAutoDivider }) => type !== 'group_driver' && !mwAutoDivider),
  singleModeSnapshot: page.__singleModeSnapshot,
  multiModeSnapshot: page.__multiModeSnapshot,
  autoDividers: all.filter(({ mwAutoDivider }) => mwAutoDivider),
})

/**
 * The open design as a project file. Its records are the live ones: write them as text or copy them deeply. Records
 * whose subsystem isn't loaded stay as the opened file had them.
 */
export function serializeProjectState(): ProjectFile {
  const { DS, chambersConfig } = page
  const isMultiWay = isMultiWayActive()
  const interior = DS ? designedInterior(DS.elements) : carriedInterior(openedFile, isMultiWay)
  return {
    meta: {
      name: 'Quorsel Studio Project',
      created: new Date().toISOString(),
      formatVersion: PROJECT_FORMAT_VERSION,
      projectId,
    },
    fields: readFields(),
    networkSegments: page.networkSegments ?? [],
    networkFrontSegments: page.networkFrontSegments ?? [],
    designerElements: interior.elements,
    multiWay: multiWayRecord(isMultiWay, interior),
    chambers: chambersConfig ?? openedFile.chambers ?? {},
    measurements: { formatVersion: 1, datasets: page.measurements ?? [] },
    chatHistory: openConversation(),
  }
}

/**
 * The cabinet in a project as text, to compare two. The markers of driver groups follow from those and take their ports'
 * lengths from the simulation.
 */
export function cabinetIn({
  meta,
  chatHistory,
  designerElements,
  multiWay,
  ...records
}: ProjectFile): string {
  const placed = designerElements?.filter(({ groupMarker }) => !groupMarker)
  const present = { ...multiWay, groups: textOfGroups(multiWay?.groups ?? []) }
  return JSON.stringify({ ...records, multiWay: present, designerElements: placed })
}

const published = publish({ serializeProjectState })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

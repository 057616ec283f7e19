import type { DriverGroup } from '../../contract/driver-group'
import { page } from '../shell/page'
import { writeFields } from './form-fields'
import { adoptProjectId } from './identity'
import { setMultiWay } from './multi-way-switch'
import { neighbours, replace } from './neighbours'
import type { ProjectFile } from './project-file'
import { mendElements } from './stored-elements'

/** The project that was opened last, as its file had it. */
export let openedFile: Partial<ProjectFile> = {}

/** Makes a checked project the open design, records first. Then everyone who shows or derives something follows. */
export function restoreState(file: ProjectFile): void {
  openedFile = file
  writeFields(file.fields)
  neighbours.resetReverseBaseline?.()
  replace('networkSegments', file.networkSegments ?? [])
  replace('networkFrontSegments', file.networkFrontSegments ?? [])
  restoreDesigner(file)
  adoptProjectId(file.meta?.projectId)
  restoreMultiWay(file.multiWay)
  restoreMeasurements(file.measurements)

  neighbours.onBoxTypeChange?.()
  neighbours.onBoxShapeChange?.()
  neighbours.onPortShapeChange?.()
  neighbours.toggleMultiWayMode?.()
  page.updateElementPanel?.()
  page.refreshChamberVolumeState?.()
}

/** A file without a list of elements leaves the designer's own. */
export function restoreDesigner({ designerElements: elements, chambers }: Partial<ProjectFile>): void {
  const { DS } = page
  if (!DS) return
  page.chambersConfig = chambers ?? { 'chamber-a': 'sealed' }
  if (!elements) return
  mendElements(elements)
  DS.elements = elements
  DS.selected = null
  DS.isolateIds.clear()
  page._elIdCounter = 1 + elements.reduce((highest, { id }) => Math.max(highest, id), 0)
}

function restoreMultiWay(multiWay: ProjectFile['multiWay']): void {
  const groups = multiWay?.groups ?? []
  const enabled = multiWay?.enabled ?? false
  neighbours.resetMultiwaySimState?.()
  replace('driverGroups', groups)
  neighbours.autoDetectDriverGroupPresets?.()
  replace('__dismissedAutoDividers', new Set(multiWay?.dismissedAutoDividers))
  identifyGroups(groups)
  setMultiWay(enabled)
  // The mode counts as applied already, so that the next toggle doesn't bring back the former project's elements.
  replace('__mwPrevActive', enabled)
  replace('__singleModeSnapshot', null)
}

/** Every group keeps its id or gets one that no other group has: the designer's markers hang on it. */
function identifyGroups(groups: DriverGroup[]): void {
  const numbers = groups.map(({ id }) => Number(/^grp-(\d{1,15})$/.exec(String(id))?.[1] ?? 0))
  replace('_groupIdCounter', Math.max(neighbours._groupIdCounter ?? 1, 1 + Math.max(0, ...numbers)))
  const taken = new Set<unknown>()
  for (const group of groups) {
    const isIdentified = typeof group.id === 'string' && group.id !== '' && !taken.has(group.id)
    if (!isIdentified) group.id = neighbours.nextGroupId?.() ?? group.id
    taken.add(group.id)
    group.chamberId ??= null
  }
}

function restoreMeasurements(measurements: ProjectFile['measurements']): void {
  const datasets = measurements?.datasets ?? []
  if (page.measurements) page.measurements = datasets
  for (const { id } of datasets) page.MeasurementsAPI?.bumpMeasIdCounterPast(id)
  page.renderMeasurementList?.()
  page.renderMeasurementChartControls?.()
}

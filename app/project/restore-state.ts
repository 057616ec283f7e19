import { page } from '../shell/page'
import { restoreFields } from './form-fields'
import { adoptProjectId } from './identity'
import { restoreMultiWay } from './multi-way-record'
import type { ProjectFile } from './project-file'
import { mendElements } from './stored-elements'

/** The project that was opened last, as its file had it. */
export let openedFile: Partial<ProjectFile> = {}

/** Makes a checked project the open design, records first. Then everyone who shows or derives something follows. */
export function restoreState(file: ProjectFile): void {
  openedFile = file
  page.Array3D?.expectCabinet()
  restoreFields(file.fields)
  page.resetReverseBaseline?.()
  page.networkSegments = file.networkSegments ?? []
  page.networkFrontSegments = file.networkFrontSegments ?? []
  restoreDesigner(file)
  adoptProjectId(file.meta?.projectId)
  restoreMultiWay(file.multiWay)
  restoreMeasurements(file.measurements)

  page.onBoxTypeChange?.()
  page.onBoxShapeChange?.()
  page.onPortShapeChange?.()
  page.toggleMultiWayMode?.()
  page.updateElementPanel?.()
  page.refreshChamberVolumeState?.()
}

/** A file without a list of elements leaves the designer's own. */
export function restoreDesigner({
  designerElements: elements,
  chambers,
  multiWay,
}: Partial<ProjectFile>): void {
  const { DS } = page
  if (!DS) return
  page.chambersConfig = chambers ?? { 'chamber-a': 'sealed' }
  if (elements) {
    // The multi-way design adopts its dividers by their keys.
    DS.elements = [...elements, ...(multiWay?.autoDividers ?? [])]
    DS.selected = null
    DS.isolateIds.clear()
    page.stopPlacing?.()
  }
  const putAside = [multiWay?.singleModeSnapshot, multiWay?.multiModeSnapshot]
  const all = [...DS.elements, ...putAside.flatMap(parts => parts ?? [])]
  mendElements(all)
  page.noteBox?.()
  page.forgetDrivers?.()
  const nextId = 1 + all.reduce((highest, { id }) => Math.max(highest, id), 0)
  page._elIdCounter = elements ? nextId : Math.max(nextId, page._elIdCounter ?? 1)
}

function restoreMeasurements(measurements: ProjectFile['measurements']): void {
  const datasets = measurements?.datasets ?? []
  page.measurements = datasets
  for (const { id } of datasets) page.MeasurementsAPI?.bumpMeasIdCounterPast(id)
  page.renderMeasurementList?.()
  page.renderMeasurementChartControls?.()
}

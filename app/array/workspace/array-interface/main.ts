import { coarsePointer } from '../../../display/coarse-pointer'
import { publish } from '../../../shell/page'
import { ensureMap } from '../maps/coverage-maps'
import { expectCabinet } from '../played-cabinet'
import { importArrayPolar } from '../polar/import-polar'
import { refreshQuorselModel } from '../project-cabinet'
import { beginEdit, canUndo, keepCabinet, undoLastChange } from '../project-store'
import { closeArray3D, popOutArray3D } from '../scene/floating-window'
import { centerView } from '../scene/named-views'
import { sceneReport } from '../scene-report'
import { toggleMultiSelTouchMode } from '../select'
import { selection } from '../selection'
import { subDesigner } from '../sub-designer/members'
import { viewportCanvas } from '../viewport-canvas'
import { setElement, setElementDelay } from './cabinets'
import { setCoverage } from './coverage'
import { addMic, deleteMic, setMic } from './microphones'
import { getAudioSimSources, predictAt, predictAtFreqs } from './predictions'
import { addSpeaker, deleteSpeaker, setSpeaker, straightenAzimuth } from './speakers'
import { getRawProject, getState, getTraces } from './state'
import { setAudience, setRoom } from './venue'

/**
 * What the rest of the window, the assistant and the console may ask of the Array workspace. Speakers and microphones
 * go by their names. A refused call throws a text for the user and changes nothing.
 */
const Array3D = {
  ensureMap,
  getAudioSimSources,
  getTraces,
  undo: undoLastChange,
  canUndo,
  beginEdit,
  toggleMultiSelTouchMode,
  isMultiSelTouchMode: () => selection.multiSelTouchMode,
  debugMeshHeatmap: () => sceneReport.meshHeatmap(),
  debugCoarsePointer: () => coarsePointer,
  debugSpeakerMeshes: () => sceneReport.speakerMeshes(),
  refreshQuorselModel,
  expectCabinet,
  keepCabinet,
  popOut: popOutArray3D,
  close: closeArray3D,
  centerView,
  getState,
  predictAt,
  predictAtFreqs,
  straightenAzimuth,
  getRawProject,
  setSpeaker,
  setElement,
  setElementDelay,
  addSpeaker,
  deleteSpeaker,
  setRoom,
  setAudience,
  setMic,
  addMic,
  deleteMic,
  setCoverage,
  importPolar: importArrayPolar,
  ...subDesigner,
}

// Without a 3-D renderer there is no venue to work in, and callers find the workspace not ready.
const published = viewportCanvas && publish({ Array3D })
declare module '../../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

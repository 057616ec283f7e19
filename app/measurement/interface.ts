// What the workspace offers on the page: to its static markup, the capture hosts, the console and the tests.
import { publish } from '../shell/page'
import {
  addAlarmRule,
  applyAlarmStandard,
  removeAlarmRule,
  setAlarmActive,
  setAlarmRuleField,
} from './alarms/alarm-store'
import { measChangeGeneratorType, measToggleGenerator } from './audio/generator'
import { acceptNativePcm } from './audio/host-capture'
import { LiveMeasDSP } from './dsp/library'
import {
  measEqAddFilter,
  measEqExportCsv,
  measEqResetAll,
  measEqSaveAsTrace,
  removeEqFilter,
  updateEqFilter,
} from './eq/chain'
import { measEqDeletePreset, measEqLoadPreset, measEqSavePreset } from './eq/presets'
import { qFromOctave } from './eq/settings'
import { currentEqTraceId, eqSetGlobal } from './eq/target'
import {
  measFinishMicRename,
  measRenameMic,
  measToggleAllArmed,
  measToggleMicArmed,
} from './inputs/capture-rows'
import { measRefreshInputs } from './inputs/device-list'
import { nativeMicError, nativeMicStarted } from './inputs/host-reports'
import {
  measSelectMicDevice,
  measSetMicInputChannel,
  measSetNativeRefChannel,
  measToggleMicMute,
} from './inputs/mic-input'
import { measAddMic, measRemoveMic } from './inputs/mic-slots'
import { measSelectRefDevice, measSetRefInputChannel } from './inputs/ref-input'
import { measClearMicCalibration, measSetMicCalOffset } from './levels/calibration'
import { measResetSplCards, measSetSplCardMetric, measSetSplCardMic, measSetSplWarn } from './levels/cards'
import { measResetSplPeak } from './levels/meter'
import {
  measCalibrateMicToUi,
  measCloseSettings,
  measOpenSettings,
  measSetSettingsTab,
  renderMeasSettingsMics,
} from './levels/settings-dialog'
import { measResetPeakHold } from './rta/analyser'
import { measSetRtaChartStyle, measSetRtaTraceVisible, setRtaView } from './rta/panels'
import { M } from './state'
import { measCaptureFindDelay, measFindAllDelay, measFindDelay, tfSetDelay, tfStepDelay } from './tf/delay'
import { setTfIrView } from './tf/impulse-graph'
import {
  alignSetInclude,
  alignSetReference,
  measAlignCopySummary,
  measAlignSetMicPosition,
} from './traces/align-table'
import { measCompareTraces } from './traces/registry'
import { toggleTfOverlay } from './traces/trace-list'
import {
  importPredictedTrace,
  measCaptureAllTraces,
  measCaptureTrace,
  measClearAllTraces,
  measExportTraces,
  measImportTracesFile,
  measSetTraceMicPos,
  removeTrace,
  renameTrace,
} from './traces/trace-store'
import { setArrayMode } from './workspace/mode'
import { measToggleSidebar } from './workspace/sidebar'
import { setMeasTab } from './workspace/tabs'
import {
  measXoverAuto,
  toggleXoverSelect,
  xoverAutoBand,
  xoverReset,
  xoverResetAll,
  xoverSaveAsTrace,
  xoverSetDelay,
  xoverSetPolarity,
  xoverSetReference,
  xoverStep,
} from './xover/adjustments'

/** The state itself, with these operations as further members. */
const Meas = Object.assign(M, {
  _acceptNativePcm: acceptNativePcm,
  _nativeMicStarted: nativeMicStarted,
  _nativeMicError: nativeMicError,

  renameMic: measRenameMic,
  finishMicRename: measFinishMicRename,
  toggleMicArmed: measToggleMicArmed,
  setMicInputChannel: measSetMicInputChannel,
  setNativeRefChannel: measSetNativeRefChannel,
  setRefInputChannel: measSetRefInputChannel,

  setRtaTraceVisible: measSetRtaTraceVisible,
  setRtaChartStyle: measSetRtaChartStyle,
  captureFindDelay: measCaptureFindDelay,
  tfStepDelay,
  tfSetDelay,

  setSplCardMetric: measSetSplCardMetric,
  setSplCardMic: measSetSplCardMic,
  setSplWarn: measSetSplWarn,
  setMicCalOffset: measSetMicCalOffset,
  clearMicCalibration: measClearMicCalibration,
  calibrateMicTo: measCalibrateMicToUi,
  renderSettingsMics: renderMeasSettingsMics,
  openSettings: measOpenSettings,
  closeSettings: measCloseSettings,
  setSettingsTab: measSetSettingsTab,

  addAlarmRule,
  removeAlarmRule,
  setAlarmRuleField,
  setAlarmActive,
  applyAlarmStandard,

  renameTrace,
  removeTrace,
  toggleTfOverlay,
  alignSetInclude,
  alignSetReference,
  measSetTraceMicPos,
  importPredictedTrace,
  measCompareTraces,

  toggleXoverSelect,
  xoverSetReference,
  xoverStep,
  xoverSetDelay,
  xoverSetPolarity,
  xoverReset,
  xoverResetAll,
  xoverAutoBand,
  xoverSaveAsTrace,

  currentEqTraceId,
  eqSetGlobal,
  updateEqFilter,
  removeEqFilter,
  qFromOctave,
  measEqSavePreset,
  measEqLoadPreset,
  measEqDeletePreset,
  measEqSaveAsTrace,
})

/**
 * The keys are the names that callers outside the modules use. Most are shorthand, so renaming an
 * imported function renames it on the page too, and a caller that names it in markup is not caught
 * by the type checker. Meas is the same object as M, because Object.assign returns its target:
 * what is read through Meas is the live state, and an operation added there under the name of a
 * state field would overwrite that field. measSetPeakDecay and measResetPeakHold are one function
 * under two names, so a change to it reaches both.
 */
const published = publish({
  LiveMeasDSP,
  Meas,

  setArrayMode,
  setMeasTab,
  measToggleSidebar,

  measRefreshInputs,
  measSelectRefDevice,
  measAddMic,
  measRemoveMic,
  measSelectMicDevice,
  measToggleMicMute,
  measToggleAllArmed,
  measToggleGenerator,
  measChangeGeneratorType,

  setRtaView,
  measResetPeakHold,
  measSetPeakDecay: measResetPeakHold,
  measResetSplPeak,
  measResetSplCards,
  setTfIrView,
  measFindDelay,
  measFindAllDelay,
  measCaptureFindDelay,

  measCaptureTrace,
  measCaptureAllTraces,
  measExportTraces,
  measImportTracesFile,
  measClearAllTraces,
  measAlignCopySummary,
  measAlignSetMicPosition,
  measXoverAuto,
  measEqAddFilter,
  measEqResetAll,
  measEqExportCsv,
})
/**
 * This adds to the types of the page module and produces no code at run time; publish does the
 * work there. Declarations of one interface merge, so these members join whatever else Page
 * declares. If the same name came in from two sides with types that don't agree, the compiler
 * would refuse it. The path must lead to the same module as the import of publish above, or the
 * members would not land in the Page that others import.
 */
declare module '../shell/page' {
  // The members are derived from what was handed to publish, so an entry added or dropped above
  // changes the type by itself and no second list has to be kept in step. The body is empty
  // because everything comes through `extends`. It has to be an interface, since a type alias
  // can't be merged. Meas carries its own operations and the state with it, so those are typed as
  // members of Meas and not of Page.
  interface Page extends MembersOf<typeof published> {}
}

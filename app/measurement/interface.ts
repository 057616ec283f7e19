// What the workspace offers on the page: to its static markup, the capture hosts, the console and the tests.
import { publish } from '../shell/page'
import { measChangeGeneratorType, measToggleGenerator } from './audio/generator'
import { acceptNativePcm } from './audio/host-graph'
import { LiveMeasDSP } from './dsp/library'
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
import { setArrayMode } from './workspace/mode'
import { measToggleSidebar } from './workspace/sidebar'
import { setMeasTab } from './workspace/tabs'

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
})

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
})
type Published = typeof published
declare module '../shell/page' {
  interface Page extends Published {}
}

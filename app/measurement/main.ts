// The live measurement workspace: which view is redrawn after which change, and what is wired at start-up.
// Nothing here asks for a microphone or makes an audio engine; that waits for the user.
import './measurement.css'
import { listen } from '../shell/input/fields'
import './inputs/inputs.css'
import './levels/levels.css'
import './rta/rta.css'
import './alarms/alarms.css'
import './traces/traces.css'
import './xover/xover.css'
import './eq/eq.css'
import './interface'
import { onContentReady } from '../shell/start-up'
import { afterFirstPicture } from '../shell/timing/first-picture'
import { initAlarms } from './alarms/alarm-store'
import { initAlarmControls, renderAlarmRules } from './alarms/alarm-tab'
import { initGeneratorLevel } from './audio/generator'
import { phoneHost } from './audio/hosts'
import { announce, onChange } from './changes'
import { initEqControls, renderEqTarget, renderEqTraceSelect } from './eq/eq-controls'
import { initEqCanvasInteraction } from './eq/markers'
import { initGraphAxisZoom } from './graph/axis-zoom'
import { renderCaptureMicRows } from './inputs/capture-rows'
import { measRefreshInputs } from './inputs/device-list'
import { listenToDesktopHost } from './inputs/host-reports'
import { renderInputStatus } from './inputs/input-status'
import { renderMicList, renderMicSelects } from './inputs/mic-list'
import { initRefControls, renderRefChannelSelect, renderRefSelect } from './inputs/ref-input'
import { renderSplCards } from './levels/cards'
import { showMeterUnits } from './levels/meter'
import { initSettingsDialog, renderMeasSettingsMics } from './levels/settings-dialog'
import { initRtaPanels } from './rta/panels'
import { initDelayControls } from './tf/delay'
import { initAlignControls, renderAlignTable } from './traces/align-table'
import { followKeptTraces } from './traces/kept-traces'
import { measCompareTraces, renderTraceRegistry, renewComparison } from './traces/registry'
import { renderTraceList } from './traces/trace-list'
import { keepGraphsFitted } from './workspace/graph-heights'
import { initArrayHeaderAutoHide } from './workspace/header-auto-hide'
import { initXoverControls, renderXover } from './xover/band-rows'

/**
 * These depend on calibration as well as on the inputs: the unit changes between dBFS and dB SPL,
 * and the numbers move by the offset.
 */
const levelViews = [showMeterUnits, renderSplCards, renderMeasSettingsMics]
const refViews = [renderRefSelect, renderRefChannelSelect]

onChange(
  'inputs',
  renderMicList,
  renderMicSelects,
  renderInputStatus,
  renderCaptureMicRows,
  ...refViews,
  ...levelViews,
)

onChange('captureRows', renderCaptureMicRows)
// A new offset leaves the microphone lists and the REF pickers as they are, so only the level
// views are redrawn.
onChange('calibration', ...levelViews)
onChange('alarms', renderAlarmRules)
// The crossover is drawn from here and from its own change below, so an edit there doesn't redraw
// the trace lists.
onChange('traces', renderTraceList, renderAlignTable, renderTraceRegistry, renderXover, renderEqTraceSelect)
onChange('xover', renderXover)
onChange('eq', renderEqTarget)

// These two run as the module loads, not in the callback below. The views are registered before
// them, so a change that they announce already has its listeners.
listenToDesktopHost()
initAlarms()

// The controls are wired first, and the lists are drawn after that. What looks up elements in here
// needs the page's content to be there.
onContentReady(() => {
  initRtaPanels()
  keepGraphsFitted()
  initRefControls()
  initGeneratorLevel()
  initDelayControls()
  initSettingsDialog()
  initAlarmControls()
  initAlignControls()
  initXoverControls()
  initEqControls()
  initEqCanvasInteraction()
  initGraphAxisZoom()
  initArrayHeaderAutoHide()
  listen('meas-traceCompare-run', 'click', measCompareTraces)
  for (const list of ['pred', 'meas']) listen(`meas-traceCompare-${list}`, 'change', renewComparison)
  // Cards without a microphone of their own follow the meter's.
  listen('meas-spl-micSel', 'change', renderSplCards)

  // Both announcements go through the registrations above, so a view added there for inputs or
  // traces is also drawn at the start and after a change of language.
  const renderLists = () => {
    announce('inputs')
    announce('traces')
  }
  renderLists()
  // Texts that were drawn by code don't change with the page's language by themselves. Only the
  // `lang` attribute of the root element is watched, so the drawing can't set this off again by
  // changing elements below it.
  new MutationObserver(renderLists).observe(document.documentElement, { attributeFilter: ['lang'] })
  afterFirstPicture(followKeptTraces)
  // Elsewhere the start-up doesn't refresh the list of inputs.
  if (phoneHost.isPresent()) measRefreshInputs()
})

// The live measurement workspace: which view is redrawn after which change, and what is wired at start-up.
// Nothing here asks for a microphone or makes an audio engine; that waits for the user.
import './measurement.css'
import './inputs/inputs.css'
import './levels/levels.css'
import './rta/rta.css'
import { onContentReady } from '../shell/start-up'
import { initGeneratorLevel } from './audio/generator'
import { phoneHost } from './audio/hosts'
import { announce, onChange } from './changes'
import { listen } from './form'
import { renderCaptureMicRows } from './inputs/capture-rows'
import { measRefreshInputs } from './inputs/device-list'
import { listenToDesktopHost } from './inputs/host-reports'
import { renderInputStatus } from './inputs/input-status'
import { renderMicList, renderMicSelects } from './inputs/mic-list'
import { initRefControls, renderRefChannelSelect, renderRefSelect } from './inputs/ref-input'
import './interface'
import { renderSplCards } from './levels/cards'
import { showMeterUnits } from './levels/meter'
import { initSettingsDialog, renderMeasSettingsMics } from './levels/settings-dialog'
import { initRtaPanels } from './rta/panels'
import { initDelayControls } from './tf/delay'
import { keepGraphsFitted } from './workspace/graph-heights'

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
onChange('calibration', ...levelViews)

listenToDesktopHost()

onContentReady(() => {
  initRtaPanels()
  keepGraphsFitted()
  initRefControls()
  initGeneratorLevel()
  initDelayControls()
  initSettingsDialog()
  // Cards without a microphone of their own follow the meter's.
  listen('meas-spl-micSel', 'change', renderSplCards)

  const renderLists = () => announce('inputs')
  renderLists()
  new MutationObserver(renderLists).observe(document.documentElement, { attributeFilter: ['lang'] })
  if (phoneHost.isPresent()) measRefreshInputs()
})

// Levels and graphs advance with this loop; capture and the estimate don't depend on it.
import { sampleRuleLeqs } from '../alarms/alarm-store'
import { tickAlarmRows } from '../alarms/alarm-tab'
import { drawEq } from '../eq/eq-graphs'
import { isShown } from '../form'
import { updateCaptureMeters } from '../inputs/capture-rows'
import { sampleCardLeqs, updateSplCards } from '../levels/cards'
import { updateSplMeter } from '../levels/meter'
import { beginFrame } from '../once-per-frame'
import { drawRta } from '../rta/analyser'
import { M, type MeasTab, PANELS } from '../state'
import { drawTf } from '../tf/tf-graph'
import { drawXover } from '../xover/xover-graph'

/** At the display's own rate the drawing would starve the page's controls. */
const UI_FRAME_INTERVAL_MS = 1000 / 30
/** Two frames of a 60 Hz display are as often a little less than the interval as a little more. */
const SLACK_MS = 1

const DRAW: Partial<Record<MeasTab, () => void>> = {
  rta() {
    PANELS.forEach(drawRta)
    PANELS.forEach(updateSplCards)
  },
  tf: drawTf,
  xover: drawXover,
  eq: drawEq,
}

let lastUiFrameMs = 0

/** Runs, also behind other views, until the Array view goes back to its design mode. */
export function tickLoop(frameTime = performance.now()): void {
  M._rafId = isShown('meas-root') ? requestAnimationFrame(tickLoop) : null
  if (M._rafId === null || frameTime - lastUiFrameMs < UI_FRAME_INTERVAL_MS - SLACK_MS) return
  lastUiFrameMs = frameTime
  beginFrame()
  updateSplMeter()
  sampleCardLeqs()
  sampleRuleLeqs()
  updateCaptureMeters()
  DRAW[M.activeTab]?.()
  if (M.settingsTab === 'alarm' && isShown('measSettingsModal')) tickAlarmRows()
}

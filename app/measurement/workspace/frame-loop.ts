// The drawing. What is drawn advances with the audio, in `block-loop.ts`.
import { tickAlarmRows } from '../alarms/alarm-tab'
import { watchClock } from '../audio/engine'
import { drawEq } from '../eq/eq-graphs'
import { isShown } from '../form'
import { updateCaptureMeters } from '../inputs/capture-rows'
import { updateSplCards } from '../levels/cards'
import { updateSplMeter } from '../levels/meter'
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

/** Runs while the workspace can be seen. Each return to it starts the loop anew. */
export function tickLoop(frameTime = performance.now()): void {
  const isVisible = document.getElementById('meas-root')?.getClientRects().length
  M._rafId = isVisible ? requestAnimationFrame(tickLoop) : null
  if (M._rafId === null || frameTime - lastUiFrameMs < UI_FRAME_INTERVAL_MS - SLACK_MS) return
  lastUiFrameMs = frameTime
  watchClock()
  updateSplMeter()
  updateCaptureMeters()
  DRAW[M.activeTab]?.()
  if (M.settingsTab === 'alarm' && isShown('measSettingsModal')) tickAlarmRows()
}

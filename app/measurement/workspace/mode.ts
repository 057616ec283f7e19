/*
 * Switches the Array view between design and measurement. The class it sets on the body is what
 * the header's auto-hide reads to tell whether the user measures. Entering measurement also wakes
 * the audio engine, then starts the first input and the frame loop.
 */
import { foldTopBar } from '../../shell/frame/top-bar'
import { page } from '../../shell/page'
import { show } from '../../shell/page-helpers'
import { wakeEngine } from '../audio/engine'
import { announce } from '../changes'
import { setPressed } from '../form'
import { startFirstInput } from '../inputs/first-input'
import { showEngineFailure } from '../inputs/input-status'
import { M } from '../state'
import { tickLoop } from './frame-loop'

function startMeasuring(): void {
  try {
    wakeEngine()
  } catch (error) {
    showEngineFailure(error)
  }
  // Runs even after the engine has failed, since the error is caught and shown above.
  startFirstInput()
  // The Array may have saved predictions meanwhile.
  announce('traces')
  // Null means that no loop is running; a second one would double the work.
  if (M._rafId === null) tickLoop()
}

/** Switches the Array view. Leaving the measurement releases nothing: inputs stay open, the generator sounds on. */
export function setArrayMode(mode: 'design' | 'meas'): void {
  const isMeasuring = mode === 'meas'
  show('a3d-root', !isMeasuring)
  show('meas-root', isMeasuring)
  document.body.classList.toggle('array-mode-meas', isMeasuring)
  foldTopBar(false)
  setPressed('a3d-modeDesign', !isMeasuring)
  setPressed('a3d-modeMeas', isMeasuring)
  if (isMeasuring) startMeasuring()
  requestAnimationFrame(() => {
    if (!isMeasuring) page.__a3dSyncBoardHeight?.()
    window.dispatchEvent(new Event('resize'))
  })
}

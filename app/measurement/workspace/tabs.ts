/*
 * Opens a measurement tab, unless it needs two channels and the input can't give them. The choice
 * goes into the shared state first, then into buttons, panels and cards, and the traces are
 * announced last.
 */
import { tr } from '../../shell/i18n/tr'
import { show } from '../../shell/page-helpers'
import { announce } from '../changes'
import { showInputStatus } from '../inputs/input-status'
import { hasHostCapture } from '../mic-slot'
import { isRefInternal, M, type MeasTab } from '../state'

/** A host's lone microphone can't be measured against a REF from another device. */
function lacksStereo(): boolean {
  const slot = M.mics.find(hasHostCapture)
  return slot !== undefined && slot.nativeChannels < 2 && !isRefInternal()
}

export function setMeasTab(tab: MeasTab): void {
  // Returns before `activeTab` is written, so the earlier tab stays open.
  if ((tab === 'tf' || tab === 'align') && lacksStereo()) {
    showInputStatus(tr('tf_align_needs_stereo'), 'warn')
    return
  }
  M.activeTab = tab
  for (const button of document.querySelectorAll<HTMLElement>('.meas-tab')) {
    button.ariaPressed = String(button.dataset.tab === tab)
  }
  for (const panel of document.querySelectorAll<HTMLElement>('.meas-panel')) {
    // `toggle` returns whether the class is now set, so one call settles both.
    panel.hidden = !panel.classList.toggle('meas-panel-active', panel.id === `meas-panel-${tab}`)
  }
  for (const card of ['meas-splMeter', 'meas-genPanel', 'meas-capturePanel']) show(card, tab !== 'eq')
  show('meas-eqFilterPanel', tab === 'eq')

  announce('traces')
}

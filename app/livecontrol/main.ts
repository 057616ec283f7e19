/*
 * Brings the live control page together: it loads the stylesheet, runs the device link module for
 * its own publishing, and publishes the functions for connecting, drawing the views, the DSP
 * clipboard and the spectrum. The profile card is wired through a callback.
 */
import './livecontrol.css'
import './device-link'
import { publish } from '../shell/page'
import { onContentReady } from '../shell/start-up'
import { readDspClipboard, subscribeDspClipboard, writeDspClipboard } from './components/dsp-clipboard'
import { downloadDspSettings, loadDspSettings } from './components/dsp-settings-file'
import { vizLiveConnect, vizLiveDisconnect } from './connection'
import { renderSystemSync, saveSyncFields, wireProfileCard } from './profile-card'
import { createAudioSpectrumBus } from './spectrum/private-bus'
import { createAudioSimBridgeBus } from './spectrum/spectrum-bus'
import { spectrumToPoints } from './spectrum/spectrum-points'
import { wireSharedTestSignal } from './test-signal'
import { renderCrossoverAlignmentView } from './views/crossover/crossover-view'
import { renderDynamicsLimiterView } from './views/dynamics/dynamics-view'
import { mountEqEditor } from './views/eq/eq-editor'
import { renderCabinetEqView, renderEqView } from './views/eq/eq-views'

// The wiring looks its elements up by id, so it is handed over instead of being called while the
// modules load.
onContentReady(wireProfileCard)

const published = publish({
  vizLiveConnect,
  vizLiveDisconnect,
  wireSharedTestSignal,
  renderSystemSync,
  saveSyncFields,
  mountEqEditor,
  renderEqView,
  renderCabinetEqView,
  renderCrossoverAlignmentView,
  renderDynamicsLimiterView,
  writeDspClipboard,
  readDspClipboard,
  subscribeDspClipboard,
  downloadDspSettings,
  loadDspSettings,
  createAudioSimBridgeBus,
  createAudioSpectrumBus,
  spectrumToPoints,
})
/**
 * Merges with the declaration in the device link module; neither replaces the other.
 */
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

/*
 * Mounts the same equalizer editor over two kinds of parameter source. The cabinet view shows a
 * placeholder card while the current values are read through the live provider, then puts the
 * editor in its place, limited to the cabinet's band ids. The other view mounts the editor at
 * once, over the store's provider or a simulated one. Both return a function that undoes the
 * mount.
 */
import { html } from 'lit-html'
import { linkBadge } from '../../components/link-doubt'
import { mountCard, viewHead } from '../../components/view-card'
import { CABINET_BAND_IDS, createCabinetProvider } from '../../providers/cabinet-provider'
import type { LiveProvider } from '../../providers/live-provider'
import type { ParameterProvider } from '../../providers/parameter-provider'
import { createSimulationProvider, defaultEqFixture } from '../../providers/simulation-provider'
import type { SpectrumBus } from '../../spectrum/spectrum-bus'
import { mountEqEditor } from './eq-editor'

const CABINET_NOTE =
  "Writes here go to the real device's Cabinet domain, which is Factory-protected. A field-user connection cannot write these parameters: the device itself refuses them, not this view."

/** The six bands of the connected cabinet. The editor comes once they have been read. Returns the unmount. */
export function renderCabinetEqView(
  container: Element,
  deviceId: string,
  liveProvider: LiveProvider,
  spectrumBus?: SpectrumBus | null,
): () => void {
  const header = () => viewHead(`Cabinet EQ — ${deviceId}`, linkBadge(), CABINET_NOTE)
  const { provider, readBands } = createCabinetProvider(liveProvider)
  const waiting = mountCard(container, 'eq-editor')
  waiting.show(html`${header()}<p class="empty">Loading current values from device…</p>`)
  let unmount = waiting.unmount

  // The catch stands before the then, so a failed read is logged and the editor still opens
  // instead of the loading text staying up.
  readBands()
    .catch(error => console.error('[Cabinet EQ] initial read failed:', error))
    .then(() => {
      // The view may have been left during the read; without this check an editor would appear in
      // a container already given up.
      if (waiting.isMounted())
        unmount = mountEqEditor(container, provider, header, CABINET_BAND_IDS, { spectrumBus })
    })
  // The variable is looked up at the call: the card's unmount during the read, the editor's
  // afterwards.
  return () => unmount()
}

/** Eight bands that reach no device, with a test signal of their own. Returns the unmount. */
export function renderEqView(
  container: Element,
  deviceId: string,
  parameterStore?: { getProviderFor(deviceId: string): ParameterProvider },
): () => void {
  const provider = parameterStore?.getProviderFor(deviceId) ?? createSimulationProvider(defaultEqFixture())
  const badge = html`<span class="chip tinted lc-badge warn">◇ SIMULATION — preview only, not sent to any VIZ</span>`
  return mountEqEditor(container, provider, viewHead(`Parametric EQ — ${deviceId}`, badge))
}

/*
 * Builds the row of buttons that act on the EQ as a whole. Copy, paste, save, load and reset hand
 * the bands to the settings functions and end in `say`, which shows the resulting text. The two
 * pass filter buttons instead write a single band and then select it. Copy and save first wait for
 * writes under way, because they take the values from the provider.
 */
import { html } from 'lit-html'
import { isEnglish } from '../../../shell/i18n/tr'
import { messageOf } from '../../../shell/message-of'
import { downloadDspSettings, loadDspSettings } from '../../components/dsp-settings-file'
import { type EqBands, NO_PASS_FILTER } from './eq-bands'
import {
  copyEqSettings,
  EQ_KIND,
  loadEqSettings,
  pasteEqSettings,
  resetToFlat,
  settingsOf,
} from './eq-settings'

interface ToolbarEditor {
  bands: EqBands
  /** Sets the status line and repaints. */
  say(message: string): void
  select(id: string): void
}

/** The file would lack them, and Load refuses such a one. */
const notSaved = (unread: string) =>
  isEnglish()
    ? `Not saved: the controller's EQ band ${unread} could not be read. Disconnect and Connect to read it again.`
    : `Tidak disimpan: band EQ ${unread} dari kontroler tidak terbaca. Tekan Disconnect lalu Connect untuk membacanya lagi.`

export function eqToolbar({ bands, say, select }: ToolbarEditor) {
  const fail = (error: unknown) => say(messageOf(error) || 'Could not load EQ settings.')
  const load = () => loadDspSettings(EQ_KIND, settings => loadEqSettings(bands, settings).then(say), fail)

  async function copy(): Promise<void> {
    await bands.allWritten()
    say(copyEqSettings(bands))
  }

  async function save(): Promise<void> {
    await bands.allWritten()
    // Collects the places of bands without a value, counted from 1 as in the table: if the second
    // and fifth are missing, the message names "2, 5".
    const unread = bands.values().flatMap((value, index) => (value ? [] : [index + 1]))
    if (unread.length) return say(notSaved(unread.join(', ')))
    downloadDspSettings(EQ_KIND, settingsOf(bands), `Parametric EQ ${bands.deviceId() ?? ''}`)
    say('EQ settings saved as a JSON file.')
  }

  function passFilterButton(type: 'HPF' | 'LPF', id: string, defaultHz: number, tooltip: string) {
    const activate = () => {
      const band = bands.get(id)
      if (!band) return
      // A band that already is this filter keeps its frequency: a high-pass moved to 120 Hz stays
      // there, while a peak at 1000 Hz becomes a high-pass at the default of 80.
      const freq_hz = band.type === type ? band.freq_hz : defaultHz
      // Selecting comes after the write, since it repaints from what the provider holds by then.
      bands.write(id, { type, freq_hz, enabled: true }).then(() => select(id), fail)
    }
    const isOffered = bands.offers(type)
    return html`<button id="eq-add-${type.toLowerCase()}" ?disabled=${!isOffered}
      title=${isOffered ? tooltip : NO_PASS_FILTER} @click=${activate}>+ ${type}</button>`
  }

  // A complete reset yields an empty text and so clears the status line; an incomplete one tells
  // how many bands were applied.
  return html`<div class="bar">
    <button id="eq-copy-settings" @click=${copy}>Copy settings</button>
    <button id="eq-paste-settings" @click=${() => pasteEqSettings(bands).then(say, fail)}>Paste settings</button>
    <button id="eq-save-file" @click=${save}>Save to disk</button>
    <button id="eq-load-file" @click=${load}>Load from disk</button>
    <button id="eq-reset-flat" title="Set every band's gain to 0 dB (frequency/Q/type unchanged)"
      @click=${() => resetToFlat(bands).then(say, fail)}>Reset to Flat</button>
    ${passFilterButton('HPF', bands.ids[0], 80, 'Turn band 1 into a High-Pass Filter, draggable on the graph')}
    ${passFilterButton('LPF', bands.ids.at(-1)!, 14_000, 'Turn the last band into a Low-Pass Filter, draggable on the graph')}
  </div>`
}

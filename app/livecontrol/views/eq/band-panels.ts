// The table of all bands, and the fields of the selected one.
import { html, nothing } from 'lit-html'
import { keyed } from 'lit-html/directives/keyed.js'
import { live } from 'lit-html/directives/live.js'
import { toTenth } from '../../../../core/numbers'
import { fieldOf } from '../../../shell/input/fields'
import { storedText } from '../../../shell/input/stored-text'
import { heldFigure, signedDb } from '../../components/figures'
import { colourAt } from '../../components/plot'
import { colourDot } from '../../components/view-card'
import { type EqBandValue, isPassFilter } from '../../transport/transport'
import { type EqBands, FILTER_TYPES, NO_PASS_FILTER, NUMBER_LABELS, type NumberField } from './eq-bands'

/**
 * What the table and the fields need from their editor. Both only draw and call back: no value is
 * changed here, so a new one shows once the editor repaints.
 */
interface PanelEditor {
  bands: EqBands
  select(id: string): void
  updateBand(id: string, patch: Partial<EqBandValue>): void
  updateNumber(id: string, field: NumberField, value: number): void
}

/**
 * From 1000 Hz up the text is in kHz, with a decimal only where the value isn't a whole number of
 * kHz: 2000 gives "2 kHz", 2500 gives "2.5 kHz" and 1001 gives "1.0 kHz".
 */
const frequencyText = (hertz: number) =>
  hertz >= 1000 ? `${(hertz / 1000).toFixed(hertz % 1000 === 0 ? 0 : 1)} kHz` : `${toTenth(hertz)} Hz`

export function bandTable({ bands, select, updateBand }: PanelEditor, selected: string) {
  const row = (band: EqBandValue | undefined, index: number) => {
    const id = bands.ids[index]
    // A click on the row's checkbox bubbles up to the row as well. It is passed over here, so that
    // switching a band on or off doesn't also select it; Enter pressed in the checkbox is ignored
    // likewise.
    const choose = (event: Event) => event.target instanceof HTMLInputElement || select(id)
    // A band not loaded yet keeps its row, with one note across the five value columns, so the
    // numbering and colours of the others don't shift. A band without an `enabled` flag counts as
    // enabled.
    const cells = band
      ? html`<td>${band.type}</td>
          <td class="num">${frequencyText(band.freq_hz)}</td>
          <td class="num">${signedDb(band.gain_db)}</td>
          <td class="num">${band.q.toFixed(1)}</td>
          <td><input type="checkbox" aria-label="Band ${index + 1} enabled" .checked=${live(band.enabled !== false)}
            @change=${(event: Event) => updateBand(id, { enabled: fieldOf(event).checked })}></td>`
      : html`<td colspan="5" class="note">Loading…</td>`
    return html`<tr data-band=${id} class=${id === selected ? 'selected' : ''} tabindex="0" @click=${choose}
      @keydown=${(event: KeyboardEvent) => event.key === 'Enter' && choose(event)}>
      <td>${colourDot(colourAt(index))}${index + 1}</td>${cells}</tr>`
  }
  return html`<div class="scroll-x"><table class="lc-table eq-bands">
    <thead><tr>
      <th>#</th><th>Type</th><th class="num">Frequency</th><th class="num">Gain</th><th class="num">Q</th><th>Enabled</th>
    </tr></thead>
    <tbody>${bands.values().map(row)}</tbody>
  </table></div>`
}

function bandFields({ bands, updateBand, updateNumber }: PanelEditor, id: string, band: EqBandValue) {
  // Looking the text up in the list turns the plain string of the DOM back into a known filter
  // type.
  const chooseType = (event: Event) =>
    updateBand(id, { type: FILTER_TYPES.find(type => type === fieldOf(event).value) })
  const typeOption = (type: string) =>
    html`<option value=${type} .selected=${live(type === band.type)} ?disabled=${!bands.offers(type)}
      title=${bands.offers(type) ? nothing : NO_PASS_FILTER}>${type}</option>`
  // The limits guide the browser's control but don't stop a typed value outside them from arriving
  // in `updateNumber`. Without `step` the attribute is left off altogether, as for the frequency.
  const numberField = (field: NumberField, min: number, max: number, step?: number) =>
    html`<label class="field">${NUMBER_LABELS[field]}
      <input type="number" name=${field} min=${min} max=${max} step=${step ?? nothing}
        ${storedText(heldFigure(band[field]))}
        @change=${(event: Event) => updateNumber(id, field, fieldOf(event).valueAsNumber)}></label>`
  return html`<div class="fields-2">
    <label class="field">Type <select name="type" @change=${chooseType}>${FILTER_TYPES.map(typeOption)}</select></label>
    ${numberField('freq_hz', 20, 20_000)}
    ${isPassFilter(band.type) ? nothing : numberField('gain_db', -24, 24, 0.1)}
    ${numberField('q', 0.1, 10, 0.1)}
  </div>`
}

/**
 * Keyed by the band's id, so that selecting another band builds new inputs. Reused ones could
 * carry text typed for the previous band over to the next.
 */
export function bandDetail(editor: PanelEditor, id: string) {
  const index = editor.bands.ids.indexOf(id)
  const band = editor.bands.get(id)
  return html`<h4>${colourDot(colourAt(index))}Band ${index + 1}</h4>
    ${band ? keyed(id, bandFields(editor, id, band)) : html`<p class="note">Loading…</p>`}`
}

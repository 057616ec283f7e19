import { html } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { fieldOf } from '../../../shell/input/fields'

/** A choice among texts, each by its value. */
export const dropDown = <Value extends string>(
  label: string,
  accessibleLabel: string,
  texts: Readonly<Record<Value, string>>,
  chosen: Value | undefined,
  choose: (value: Value) => void,
) => html`
  <label class="field">
    <span>${label}</span>
    <select
      aria-label=${accessibleLabel}
      @change=${(event: Event) => choose(fieldOf(event).value as Value)}
    >
      ${Object.entries<string>(texts).map(
        ([value, text]) => html`<option value=${value} .selected=${live(value === chosen)}>${text}</option>`,
      )}
    </select>
  </label>
`

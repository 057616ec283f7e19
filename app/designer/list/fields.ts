import { html, nothing } from 'lit-html'
import { ifDefined } from 'lit-html/directives/if-defined.js'
import { live } from 'lit-html/directives/live.js'
import { ref } from 'lit-html/directives/ref.js'
import { showStored } from '../../shell/input/field-entry'
import { page } from '../../shell/page'

interface NumberField {
  /** What a screen reader calls it. */
  name: string
  /** Without one the field is empty. */
  value: number | undefined
  onChange(text: string): void
  title?: string
  min?: number
}

/** The field stays the same element through every rebuild, so focus and typing survive. */
export function numberField({ name, value, onChange, title, min }: NumberField) {
  const show = (field?: Element) => {
    if (field instanceof HTMLInputElement) showStored(field, Number.isFinite(value) ? String(value) : '')
  }
  const handIn = ({ target: field }: Event & { target: HTMLInputElement }) => {
    onChange(field.value)
    // What was refused must not stay in the field as if it were stored.
    page.updateElementPanel?.()
  }
  return html`<input type="number" step="1" min=${ifDefined(min)} title=${ifDefined(title)} aria-label=${name}
    placeholder=${value === undefined ? '–' : nothing} ${ref(show)} @change=${handIn} />`
}

/** Whole millimetres. */
export const mmField = (field: NumberField) =>
  numberField({ ...field, value: field.value === undefined ? undefined : Math.round(field.value) })

/** A list of `options`, each a value and its text. */
export function choice(
  title: string,
  options: [string, string][],
  value: string,
  onChange: (value: string) => void,
) {
  return html`<select title=${title} @change=${({ target }: Event & { target: HTMLSelectElement }) => onChange(target.value)}>
    ${options.map(([key, text]) => html`<option value=${key} .selected=${live(key === value)}>${text}</option>`)}
  </select>`
}

export const smallButton = (text: string, title: string | undefined, onPress: () => void, look = '') =>
  html`<button class="btn-small ${look}" title=${ifDefined(title)} @click=${() => onPress()}>${text}</button>`

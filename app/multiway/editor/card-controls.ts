import { html, nothing } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { showStored } from '../../shell/input/field-entry'
import { fieldOf } from '../../shell/input/fields'
import { storedText } from '../../shell/input/stored-text'
import { type Entered, rebuildCards } from './field-edit'

interface Look {
  title?: string
  /** Takes two columns. */
  wide?: boolean
}

interface FieldOptions extends Look {
  /** In place of the record's own value. */
  shown?(): string | number | null
  /** The card consists of other controls afterwards. */
  reshapes?: boolean
  placeholder?: string
  disabled?: boolean
  /** These serve the stepper; any value that is typed is taken. */
  min?: number
  max?: number
  step?: number
}

/** Texts by the value that they stand for. */
type Options = Record<string, string>
export type Write = (field: string, value: Entered, isNumber: boolean) => void

export const inCapitals = (...values: string[]): Options =>
  Object.fromEntries(values.map(value => [value, value.toUpperCase()]))

const labelled = (label: string, { title, wide }: Look, control: unknown) =>
  html`<label class="field ${wide ? 'mw-wide' : ''}" title=${title ?? nothing}><span>${label}</span>${control}</label>`

/** A value that isn't among the options shows as the first of them. */
export function choice(
  label: string,
  options: Options,
  value: unknown,
  choose: (key: string) => void,
  look: Look = {},
) {
  const chosen = Object.hasOwn(options, String(value)) ? String(value) : Object.keys(options)[0]
  const entries = Object.entries(options).map(
    ([key, text]) => html`<option value=${key} ?selected=${key === chosen}>${text}</option>`,
  )
  const onChange = (event: Event) => choose(fieldOf(event).value)
  return labelled(label, look, html`<select ${storedText(chosen)} @change=${onChange}>${entries}</select>`)
}

export function checkBox(text: string, checked: boolean, set: (on: boolean) => void) {
  const onChange = (event: Event) => set(fieldOf(event).checked)
  return html`<label class="check"><input type="checkbox" .checked=${live(checked)} @change=${onChange} />${text}</label>`
}

/** What was half typed in a group that goes would still reach the device. With a segment only its own entry goes. */
export const removeButton = (title: string, remove: () => void) =>
  html`<button type="button" class="btn-danger mw-remove" title=${title} data-abandons-entry=".segment, .mw-group-card"
    @click=${remove}>✕</button>`

/** Controls that each show one field of `record` and pass its edits to `write`. */
export function controlsFor<Fields extends object>(record: Fields, write: Write) {
  type Field = keyof Fields & string
  const shownIn = (field: Field, { shown }: FieldOptions) =>
    shown ? shown() : (record[field] as string | number | null)

  const input =
    (type: 'number' | 'text') =>
    (label: string, field: Field, options: FieldOptions = {}) => {
      const { min, max, step = 'any', placeholder, disabled } = options
      const take = (event: Event) => {
        write(field, fieldOf(event).value, type === 'number')
        showStored(fieldOf(event), shownIn(field, options))
      }
      const control = html`<input
      type=${type}
      name=${field}
      min=${min ?? nothing}
      max=${max ?? nothing}
      step=${type === 'number' ? step : nothing}
      placeholder=${placeholder ?? nothing}
      ?disabled=${disabled}
      ${storedText(shownIn(field, options))}
      @change=${take}
    />`
      return labelled(label, options, control)
    }

  const select = (label: string, field: Field, entries: Options, options: FieldOptions = {}) => {
    const choose = (key: string) => {
      write(field, key, Number.isFinite(Number(key)))
      if (options.reshapes) rebuildCards()
    }
    return choice(label, entries, shownIn(field, options), choose, options)
  }

  return { number: input('number'), text: input('text'), select }
}

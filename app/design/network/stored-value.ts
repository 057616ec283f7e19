import { nothing } from 'lit-html'
import { Directive, directive, type ElementPart } from 'lit-html/directive.js'

/**
 * Shows what is stored for a field, but leaves the field alone while somebody is typing in it:
 *
 *     html`<input type="number" ${storedValue(duct.length)}>`
 */
export const storedValue = directive(
  class extends Directive {
    render(_value: string | number | undefined) {
      return nothing
    }

    override update({ element }: ElementPart, [value]: [string | number | undefined]) {
      const field = element as HTMLInputElement | HTMLSelectElement
      if (field !== document.activeElement) field.value = String(value ?? '')
      return nothing
    }
  },
)

import { nothing } from 'lit-html'
import { Directive, directive, type ElementPart } from 'lit-html/directive.js'

type Field = HTMLInputElement | HTMLSelectElement

/** Sums such as 0.1 + 0.2 end in digits that would fill the field. */
const withoutNoise = (value: number) => String(Number(value.toPrecision(12)))

/**
 * Shows what is stored in a field, but leaves the field alone from the first key until its edit is finished:
 *
 *     html`<input type="number" ${storedText(wall.h)}>`
 */
export const storedText = directive(
  class extends Directive {
    #field: Field | undefined
    #isTypedIn = false

    render(_stored: string | number | null | undefined) {
      return nothing
    }

    override update(part: ElementPart, [stored]: [string | number | null | undefined]) {
      this.#field ??= this.#watch(part.element as Field)
      const text = typeof stored === 'number' ? withoutNoise(stored) : (stored ?? '')
      if (!this.#isTypedIn && this.#field.value !== text) this.#field.value = text
      return nothing
    }

    #watch(field: Field): Field {
      const typing = (isTypedIn: boolean) => () => {
        this.#isTypedIn = isTypedIn
      }
      // Before the field's own listeners, which redraw it. A text that was put back blurs without a change.
      field.addEventListener('input', typing(true), { capture: true })
      field.addEventListener('change', typing(false), { capture: true })
      field.addEventListener('blur', typing(false), { capture: true })
      return field
    }
  },
)

import { nothing } from 'lit-html'
import { Directive, directive, type ElementPart } from 'lit-html/directive.js'
import { showStored } from './field-entry'

/**
 * Shows what is stored in a field, but leaves the field alone from the first key until its edit is finished:
 *
 *     html`<input type="number" ${storedText(wall.h)}>`
 */
export const storedText = directive(
  class extends Directive {
    render(_stored: string | number | null | undefined) {
      return nothing
    }

    override update({ element }: ElementPart, [stored]: [string | number | null | undefined]) {
      showStored(element as HTMLInputElement | HTMLSelectElement, stored)
      return nothing
    }
  },
)

/*
 * Builds a text input for a name. The record takes the new text before the lists are redrawn and
 * the caller's own step runs; saving comes last.
 */
import { html } from 'lit-html'
import { fieldOf } from '../../../shell/input/fields'
import { storedText } from '../../../shell/input/stored-text'
import { save } from '../project-store'
import { redraw } from '../redraw'

/** Renames an object with every key that is pressed. */
export function nameField(record: { name: string }, label: string, on?: () => void) {
  const rename = (event: Event) => {
    record.name = fieldOf(event).value
    redraw.renderLists()
    on?.()
    save()
  }
  return html`<input type="text" aria-label=${label} ${storedText(record.name)} @input=${rename} />`
}

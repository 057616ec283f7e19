/*
 * Ties a checkbox to a flag of any record and reports each change.
 */
import { html } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { fieldOf } from '../../../shell/input/fields'
import { changed } from '../project-store'

type Flags<Key extends string> = { [key in Key]?: boolean | null }

/** A yes or no of a record. */
export function chk<Key extends string>(obj: Flags<Key>, key: Key, label: string) {
  const take = (event: Event) => {
    obj[key] = fieldOf(event).checked
    changed()
  }
  // A null or missing flag shows unticked; `live` compares with the box's actual state.
  return html`<label class="check">
    <input type="checkbox" .checked=${live(Boolean(obj[key]))} @change=${take} />${label}
  </label>`
}

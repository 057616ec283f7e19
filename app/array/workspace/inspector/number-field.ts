import { html, nothing } from 'lit-html'
import { clamp } from '../../../../core/numbers'
import { showStored } from '../../../shell/input/field-entry'
import { fieldOf } from '../../../shell/input/fields'
import { storedText } from '../../../shell/input/stored-text'
import { changed } from '../project-store'

interface NumberOptions {
  /** The label above the field, for fields side by side. */
  inline?: boolean
  min?: number
  max?: number
  title?: string
  /** After every number that was taken, in place of the commit step. */
  on?: () => void
  /** When the edit is finished: Enter, or the field is left. */
  onDone?: () => void
  /** The commit step draws the room again. */
  room?: boolean
}

type Numbers<Key extends string> = { [key in Key]?: number | null }

/**
 * A number of a record, written with every key that is pressed. What is out of range is stored at its bound, which the
 * field shows once the edit is finished.
 */
export function num<Key extends string>(
  obj: Numbers<Key>,
  key: Key,
  label: string,
  step: number,
  options: NumberOptions = {},
) {
  const { inline, min, max, title, on, onDone, room } = options
  const take = (event: Event) => {
    const typed = fieldOf(event).valueAsNumber
    if (!Number.isFinite(typed)) return
    obj[key] = clamp(typed, min ?? -1e9, max ?? 1e9)
    if (on) on()
    else changed(room)
  }
  const finish = (event: Event) => {
    showStored(fieldOf(event), obj[key])
    onDone?.()
  }
  const field = html`<input
    type="number"
    step=${step}
    min=${min ?? nothing}
    max=${max ?? nothing}
    ${storedText(obj[key])}
    @input=${take}
    @change=${finish}
  />`
  return html`<label class=${inline ? 'field' : 'a3d-row'} title=${title ?? nothing}><span>${label}</span>${field}</label>`
}

/** Up to three numbers of a record side by side. */
export const row3 = <Key extends string>(
  obj: Numbers<Key>,
  keys: readonly Key[],
  labels: readonly string[],
  step: number,
  onFn?: () => void,
  onDone?: () => void,
) =>
  html`<div class="fields-3">
    ${keys.map((key, i) => num(obj, key, labels[i], step, { inline: true, on: onFn, onDone }))}
  </div>`

/** Where something stands, m. */
export const place = (obj: Numbers<'x' | 'y' | 'z'>, onFn?: () => void, onDone?: () => void) =>
  row3(obj, ['x', 'y', 'z'], ['X kiri-kanan', 'Y tinggi', 'Z jarak'], 0.1, onFn, onDone)

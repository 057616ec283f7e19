/**
 * Which signs a number field takes: a comma for the decimal point, too, and the dashes that documents have for a minus.
 * Browsers drop every other sign, and make another number of what is left.
 */

import { typedNumber, withPlainSigns } from './typed-number'

export const isNumberField = (target: unknown): target is HTMLInputElement =>
  target instanceof HTMLInputElement && target.type === 'number'

/** Whatever stands around these two signs is no number. */
const NO_NUMBER = '--'

/** What a field takes for a text, or for a single sign that someone typed. */
function taken(text: string): string {
  const sign = withPlainSigns(text)
  return /^[.+-]$/.test(sign) ? sign : String(typedNumber(text) ?? NO_NUMBER)
}

/** Safari reports what the page inserts as if it were typed. */
let isInserting = false

/** The browser would drop a second point, and 1.234,5 would become 1.2345. */
function insert(field: HTMLInputElement, text: string): void {
  const isSecondPoint =
    text.includes('.') && field.value.includes('.') && !String(getSelection()).includes('.')
  isInserting = true
  document.execCommand('insertText', false, text)
  if (isSecondPoint && field.value && field.value !== text)
    document.execCommand('insertText', false, NO_NUMBER)
  isInserting = false
}

/** An arrow's step reads like typed text, but takes the place of the whole number. */
const isStep = ({ inputType, data }: InputEvent) =>
  inputType === 'insertText' && /^-?\d+(\.\d+)?$/.test(data ?? '')

/** Else 2 would be left of "2k", and 35 of "3,5". */
export function insertNumber(field: HTMLInputElement, event: InputEvent): void {
  const text = event.data ?? event.dataTransfer?.getData('text/plain')
  if (isInserting || !text || !event.cancelable || isStep(event) || /^[+-]$/.test(text)) return
  event.preventDefault()
  // Nobody sees a blank after a number.
  if (text.trim()) insert(field, taken(text))
}

/** What a keyboard composes can't be kept out, so what the browser left of it is replaced. */
function onCompositionEnd({ target: field, data }: CompositionEvent): void {
  if (!isNumberField(field) || !data) return
  for (const _ of data.replace(/[^\de.+-]/gi, '')) getSelection()?.modify('extend', 'backward', 'character')
  insert(field, taken(data))
}

/** In place of a letter, which the browser doesn't show: what is in the field won't be taken. */
export function markSlip({ target: field, data }: InputEvent): void {
  if (!isNumberField(field)) return
  if (data === NO_NUMBER) field.ariaInvalid = 'true'
  else if (!field.validity.badInput) field.ariaInvalid = null
}

document.addEventListener('compositionend', onCompositionEnd, true)

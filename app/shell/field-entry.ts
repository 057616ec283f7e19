/**
 * How fields are typed in, the same in the whole window. A number field takes a comma for the decimal point, and what
 * is no number reaches no listener: the field shows again what is stored. So it does when it was emptied, unless its
 * placeholder says what empty means. Until an entry is finished, nothing else writes into its field. A look at another
 * window finishes none.
 *
 * Escape drops the entry of a number. So does a button with `data-abandons-entry`, whose press would finish it; with a
 * selector there, only one in the same element.
 */

import { typedNumber, withPlainSigns } from './typed-number'

/** The field that is being typed in, from the first key until its entry is finished. */
let entry:
  | {
      field: Element
      stored: string
      /** The latest text that its listeners have taken. */
      heard?: string
      /** What the field would show since the last key, if nobody were typing there. */
      withheld?: string
      isAbandoned?: boolean
      isUnheard?: boolean
      /** Enter was pressed. What comes next is another entry, in whichever field. */
      isEntered?: boolean
    }
  | undefined

const isNumberField = (target: unknown): target is HTMLInputElement =>
  target instanceof HTMLInputElement && target.type === 'number'

/** What has always been empty, or was emptied by the program, may be. */
const isEmptied = (field: HTMLInputElement) =>
  !field.value && !field.placeholder && entry?.field === field && entry.stored !== ''

/** Half a number reads like an empty field. */
const isNoNumber = (target: unknown): target is HTMLInputElement =>
  isNumberField(target) && (target.validity.badInput || isEmptied(target))

/** Sums such as 0.1 + 0.2 end in digits that would fill the field. */
const textOf = (stored: string | number | null | undefined) =>
  typeof stored === 'number' ? String(Number(stored.toPrecision(12))) : (stored ?? '')

/**
 * Shows what is stored. While someone is typing there, it is kept for the end of a slip, unless it is only what that
 * entry itself has stored so far.
 */
export function showStored(
  field: HTMLInputElement | HTMLSelectElement,
  stored: string | number | null | undefined,
): void {
  const text = textOf(stored)
  if (entry?.field !== field) {
    if (field.value !== text || isNoNumber(field)) field.value = text
    return
  }
  entry.withheld = text
  if (Number(text) !== Number(entry.heard)) entry.stored = text
}

/** One that ends with the text it began with is no change to the browser, though another may be stored by now. */
function endWithoutChange(): void {
  if (entry?.withheld !== undefined) (entry.field as HTMLInputElement).value = entry.withheld
  entry = undefined
}

function showStoredAgain(field: HTMLInputElement): void {
  field.value = entry?.field === field ? entry.stored : ''
  // Some fields store every key; they have stored the slip's first digits.
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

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

/** The browser would drop every sign that it doesn't know, and make 2 of "2k" and 35 of "3,5". */
function insertNumber(field: HTMLInputElement, event: InputEvent): void {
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

/** The browser takes back the last typing of the whole page, in whichever field that was. */
const isUndoElsewhere = ({ inputType, target }: InputEvent) =>
  inputType.startsWith('history') && target !== document.activeElement

function onBeforeInput(event: InputEvent): void {
  const { target: field } = event
  if (isUndoElsewhere(event)) event.preventDefault()
  // Enter enters no text.
  else if (field instanceof HTMLInputElement && event.inputType !== 'insertLineBreak') {
    if (entry?.field !== field || entry.isAbandoned || entry.isEntered) entry = { field, stored: field.value }
    if (isNumberField(field)) insertNumber(field, event)
  }
}

/** In place of a letter, which the browser doesn't show: what is in the field won't be taken. */
function markSlip({ target: field, data }: InputEvent): void {
  if (!isNumberField(field)) return
  if (data === NO_NUMBER) field.ariaInvalid = 'true'
  else if (!field.validity.badInput) field.ariaInvalid = null
}

function onInput(event: Event): void {
  markSlip(event as InputEvent)
  if (entry && event.target === entry.field) entry.withheld = undefined
  const isHalfComposed = (event as InputEvent).isComposing && isNumberField(event.target)
  if (isHalfComposed || isNoNumber(event.target)) event.stopImmediatePropagation()
  else if (entry && event.target === entry.field) entry.heard = (entry.field as HTMLInputElement).value
}

/** The browser ends every entry when its window loses the focus, and half a number may reach a device. */
const isLookAway = ({ target, isTrusted }: Event) =>
  isTrusted && !document.hasFocus() && target === document.activeElement

/** It reports a change only once, so what it told during a look away is told again at the entry's end. */
function reportUnheard(): void {
  if (entry?.isUnheard && !entry.isAbandoned)
    entry.field.dispatchEvent(new Event('change', { bubbles: true }))
}

function onChange(event: Event): void {
  const { target: field } = event
  const isOfEntry = entry?.field === field
  if (entry && isOfEntry && isLookAway(event)) {
    entry.isUnheard = true
    event.stopImmediatePropagation()
    return
  }
  if (isNoNumber(field)) {
    event.stopImmediatePropagation()
    showStoredAgain(field)
  } else if (isOfEntry && entry?.isAbandoned) event.stopImmediatePropagation()
  if (isOfEntry) entry = undefined
}

function onFocusOut(event: Event): void {
  const { target: field } = event
  if (isLookAway(event)) return
  // A slip in an empty field is no change to the browser.
  if (isNoNumber(field)) showStoredAgain(field)
  else reportUnheard()
  if (entry?.field === field) endWithoutChange()
}

/** On a busy page the next entry has begun by then. */
function finishEntered(): void {
  if (!entry?.isEntered) return
  reportUnheard()
  if (isNumberField(entry?.field) && !isNoNumber(entry.field)) endWithoutChange()
}

function abandonEntry(): void {
  if (!entry) return
  if (isNumberField(entry.field)) showStoredAgain(entry.field)
  entry.isAbandoned = true
}

function onKeyDown({ key }: KeyboardEvent): void {
  endWheel()
  if (key === 'Enter' && entry) {
    entry.isEntered = true
    // After the browser's own report, if there is one.
    setTimeout(finishEntered)
  }
  if (key === 'Escape' && isNumberField(entry?.field)) abandonEntry()
}

/** Before the press moves the focus, which would finish the entry. */
function onPointerDown({ target, pointerType }: PointerEvent): void {
  endWheel()
  if (!entry || !(target instanceof Element)) return
  const button = target.closest('[data-abandons-entry]')
  const scope = button?.getAttribute('data-abandons-entry')
  if (button && (!scope || button.closest(scope)?.contains(entry.field))) abandonEntry()
  // Some drawings leave the focus where it is. A finger may only be scrolling past.
  else if (pointerType === 'mouse' && target.closest('canvas, svg')) (entry.field as HTMLElement).blur()
}

let wheeled: HTMLInputElement | undefined

/** Over the focused number field, a browser takes the wheel as steps of its value, which nobody may notice. */
function onWheel({ target: field }: Event): void {
  endWheel()
  if (!isNumberField(field) || field.readOnly) return
  wheeled = field
  // Cancelling the event would stop the page from scrolling as well.
  field.readOnly = true
  setTimeout(endWheel)
}

/** At the next key or press at the latest: on a busy page that comes before any timer. */
function endWheel(): void {
  wheeled?.removeAttribute('readonly')
  wheeled = undefined
}

// Heard on the way down, before every listener of the field.
document.addEventListener('beforeinput', onBeforeInput, true)
document.addEventListener('compositionend', onCompositionEnd, true)
document.addEventListener('input', onInput, true)
document.addEventListener('change', onChange, true)
document.addEventListener('focusout', onFocusOut, true)
document.addEventListener('keydown', onKeyDown, true)
document.addEventListener('pointerdown', onPointerDown, true)
document.addEventListener('wheel', onWheel, { capture: true, passive: true })

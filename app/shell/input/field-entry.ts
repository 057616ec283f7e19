/**
 * When an entry into a field begins and ends, the same in the whole window. What is no number reaches no listener: the
 * field shows again what is stored. So it does when it was emptied, unless its placeholder says what empty means. Until
 * an entry is finished, nothing else writes into its field. A look at another window finishes none.
 *
 * Escape drops the entry of a number. So does a button with `data-abandons-entry`, whose press would finish it; with a
 * selector there, only one in the same element.
 */

import { insertNumber, isNumberField, markSlip } from './number-signs'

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

/** What has always been empty, or was emptied by the program, may be. */
const isEmptied = (field: HTMLInputElement) =>
  !field.value && !field.placeholder && entry?.field === field && entry.stored !== ''

/** Whether the field holds what someone hasn't finished typing: perhaps half a number. */
export const isHalfTyped = (field: HTMLInputElement | null) =>
  entry !== undefined && entry.field === field && entry.heard === field.value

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
  if (key === 'Enter' && entry) {
    entry.isEntered = true
    // After the browser's own report, if there is one.
    setTimeout(finishEntered)
  }
  if (key === 'Escape' && isNumberField(entry?.field)) abandonEntry()
}

/** Before the press moves the focus, which would finish the entry. */
function onPointerDown({ target, pointerType }: PointerEvent): void {
  if (!entry || !(target instanceof Element)) return
  const button = target.closest('[data-abandons-entry]')
  const scope = button?.getAttribute('data-abandons-entry')
  if (button && (!scope || button.closest(scope)?.contains(entry.field))) abandonEntry()
  // Some drawings leave the focus where it is. A finger may only be scrolling past.
  else if (pointerType === 'mouse' && target.closest('canvas, svg')) (entry.field as HTMLElement).blur()
}

// Heard on the way down, before every listener of the field.
document.addEventListener('beforeinput', onBeforeInput, true)
document.addEventListener('input', onInput, true)
document.addEventListener('change', onChange, true)
document.addEventListener('focusout', onFocusOut, true)
document.addEventListener('keydown', onKeyDown, true)
document.addEventListener('pointerdown', onPointerDown, true)

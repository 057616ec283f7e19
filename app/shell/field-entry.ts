/**
 * How fields are typed in, the same in the whole window. A number field takes a comma for the decimal point, and what
 * is no number reaches no listener: the field shows again what is stored. Until an entry is finished, nothing else
 * writes into its field. A look at another window finishes none.
 *
 * Escape drops the entry of a number. So does a button with `data-abandons-entry`, whose press would finish it; with a
 * selector there, only one in the same element.
 */

/** The field that is being typed in, from the first key until its entry is finished. */
let entry: { field: Element; stored: string; isAbandoned?: boolean; isUnheard?: boolean } | undefined

const isNumberField = (target: unknown): target is HTMLInputElement =>
  target instanceof HTMLInputElement && target.type === 'number'

/** Its value reads like that of an empty field. */
const isNoNumber = (target: unknown): target is HTMLInputElement =>
  isNumberField(target) && target.validity.badInput

/** Shows what is stored, or keeps it for the end of a slip while someone is typing. */
export function showStored(field: HTMLInputElement | HTMLSelectElement, stored: string): void {
  if (entry?.field === field) entry.stored = stored
  else if (field.value !== stored || isNoNumber(field)) field.value = stored
}

function showStoredAgain(field: HTMLInputElement): void {
  field.value = entry?.field === field ? entry.stored : ''
  // Some fields store every key; they have stored the slip's first digits.
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

const NUMBER = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i

/** The browser would drop what it doesn't know, and make 35 of "3,5" and 12 of "1 or 2". */
function insertNumber(event: InputEvent): void {
  const text = event.data ?? event.dataTransfer?.getData('text/plain')
  if (!text || !event.cancelable) return
  const isPoint = text === ',' || text === '.'
  const number = text.trim().replace(',', '.')
  if (text.length === 1 ? !isPoint : number === text && NUMBER.test(number)) return
  event.preventDefault()
  if (isPoint) insertPoint()
  else if (NUMBER.test(number)) document.execCommand('insertText', false, number)
}

/** The browser drops a second point, and 1.234,5 would become 1.2345. Two signs in its place make it no number. */
function insertPoint(): void {
  let isTaken = false
  const take = () => {
    isTaken = true
  }
  // On the window, since a lone point is no number yet and is heard no further.
  window.addEventListener('input', take, true)
  document.execCommand('insertText', false, '.')
  window.removeEventListener('input', take, true)
  if (!isTaken) document.execCommand('insertText', false, '--')
}

function onBeforeInput(event: InputEvent): void {
  const { target: field } = event
  if (!(field instanceof HTMLInputElement)) return
  if (entry?.field !== field || entry.isAbandoned) entry = { field, stored: field.value }
  if (isNumberField(field)) insertNumber(event)
}

function onInput(event: Event): void {
  if (isNoNumber(event.target)) event.stopImmediatePropagation()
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
  if (entry?.field === field) entry = undefined
}

function abandonEntry(): void {
  if (!entry) return
  if (isNumberField(entry.field)) showStoredAgain(entry.field)
  entry.isAbandoned = true
}

function onKeyDown({ key }: KeyboardEvent): void {
  // After the browser's own report, if there is one.
  if (key === 'Enter') setTimeout(reportUnheard)
  if (key === 'Escape' && isNumberField(entry?.field)) abandonEntry()
}

/** Before the press moves the focus, which would finish the entry. */
function onPointerDown({ target }: Event): void {
  const button = target instanceof Element && target.closest('[data-abandons-entry]')
  if (!entry || !button) return
  const scope = button.getAttribute('data-abandons-entry')
  if (!scope || button.closest(scope)?.contains(entry.field)) abandonEntry()
}

/** Over the focused number field, a browser takes the wheel as steps of its value, which nobody may notice. */
function onWheel({ target: field }: Event): void {
  if (!isNumberField(field) || field.readOnly) return
  // Cancelling the event would stop the page from scrolling as well.
  field.readOnly = true
  setTimeout(() => field.removeAttribute('readonly'))
}

// Heard on the way down, before every listener of the field.
document.addEventListener('beforeinput', onBeforeInput, true)
document.addEventListener('input', onInput, true)
document.addEventListener('change', onChange, true)
document.addEventListener('focusout', onFocusOut, true)
document.addEventListener('keydown', onKeyDown, true)
document.addEventListener('pointerdown', onPointerDown, true)
document.addEventListener('wheel', onWheel, { capture: true, passive: true })

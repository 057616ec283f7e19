import { isNumberField } from './number-signs'

/** While the wheel turns over it. */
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

document.addEventListener('keydown', endWheel, true)
document.addEventListener('pointerdown', endWheel, true)
document.addEventListener('wheel', onWheel, { capture: true, passive: true })

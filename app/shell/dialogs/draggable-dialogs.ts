import { clamp } from '../../../core/numbers'
import { publish } from '../page'

/** So much of a dialog always stays inside the window, px. */
const MARGIN = 24
const OWN_PRESS = 'button, a, input, select, textarea'

/** The offset is kept on the box, so it survives a redraw of the dialog's content and its next opening. */
const offsetOf = (box: HTMLElement) => ({
  x: Number(box.dataset.dragX ?? 0),
  y: Number(box.dataset.dragY ?? 0),
})

function moveTo(box: HTMLElement, x: number, y: number): void {
  const offset = offsetOf(box)
  const shown = box.getBoundingClientRect()
  const left = shown.left - offset.x
  const top = shown.top - offset.y
  const dragX = clamp(x, MARGIN - left - shown.width, window.innerWidth - MARGIN - left)
  const dragY = clamp(y, MARGIN - top - shown.height, window.innerHeight - MARGIN - top)
  box.dataset.dragX = String(dragX)
  box.dataset.dragY = String(dragY)
  box.style.transform = `translate(${dragX}px, ${dragY}px)`
}

/** In a smaller window the offset could leave nothing of a dialog to be seen, or to be closed by. */
function centreAll(): void {
  for (const box of document.querySelectorAll<HTMLElement>('.modal-box[data-drag-x]')) {
    delete box.dataset.dragX
    delete box.dataset.dragY
    box.style.transform = ''
  }
}

/** Every dialog, present or future, moves by its head. */
export function initDraggableModals(): void {
  let dragged: { box: HTMLElement; x: number; y: number } | undefined

  document.addEventListener('mousedown', event => {
    const pressed = event.target instanceof Element ? event.target : null
    const box = pressed?.closest('.modal-head')?.closest<HTMLElement>('.modal-box')
    if (!box || pressed?.closest(OWN_PRESS)) return
    const offset = offsetOf(box)
    dragged = { box, x: offset.x - event.clientX, y: offset.y - event.clientY }
    document.body.classList.add('modal-dragging')
    event.preventDefault()
  })
  document.addEventListener('mousemove', event => {
    if (dragged) moveTo(dragged.box, dragged.x + event.clientX, dragged.y + event.clientY)
  })
  window.addEventListener('resize', centreAll)
  document.addEventListener('mouseup', () => {
    dragged = undefined
    document.body.classList.remove('modal-dragging')
  })
}

const published = publish({ initDraggableModals })
declare module '../page' {
  interface Page extends MembersOf<typeof published> {}
}

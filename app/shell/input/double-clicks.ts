/**
 * The second click of a double click deletes nothing. Where the first one has deleted something, the rest does nothing
 * at all: another thing has moved under the pointer.
 */
let hasDeleted = false

const deletes = (target: EventTarget | null) => {
  const button = target instanceof Element && target.closest('button')
  return button && (button.matches('.btn-danger') || button.textContent.trim() === '✕')
}

function onClick(event: MouseEvent): void {
  // Pressed by a key, a button counts no clicks.
  if (event.detail < 2) hasDeleted = Boolean(deletes(event.target))
  else if (hasDeleted || deletes(event.target)) {
    event.stopImmediatePropagation()
    event.preventDefault()
  }
}

window.addEventListener('click', onClick, true)
window.addEventListener('dblclick', onClick, true)

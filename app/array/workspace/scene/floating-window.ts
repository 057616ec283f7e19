import { redraw } from '../redraw'

const floating = document.getElementById('floatArrayWin')
const head = document.getElementById('floatArrayHead')
const body = document.getElementById('floatArrayBody')
const card = document.getElementById('a3d-vpCard')

/** Where the viewport card belongs while it floats. */
let floatArrayOrigin: { parent: Element; next: Element | null } | null = null

/** Moves the viewport card itself, with its controls and its canvas, into the floating window. */
export function popOutArray3D(): void {
  if (floatArrayOrigin || !floating || !body || !card?.parentElement) return
  floatArrayOrigin = { parent: card.parentElement, next: card.nextElementSibling }
  body.append(card)
  const width = Math.min(900, innerWidth - 32)
  const height = Math.min(560, innerHeight - 32)
  Object.assign(floating.style, {
    width: `${width}px`,
    height: `${height}px`,
    left: `${Math.max(8, (innerWidth - width) / 2)}px`,
    top: `${Math.max(8, (innerHeight - height) / 2)}px`,
  })
  floating.hidden = false
  redraw.requestRender()
}

/** Puts the card back in its place. */
export function closeArray3D(): void {
  if (!floatArrayOrigin || !floating || !card) return
  const { parent, next } = floatArrayOrigin
  parent.insertBefore(card, next?.parentElement === parent ? next : null)
  floatArrayOrigin = null
  floating.hidden = true
  redraw.requestRender()
}

document.getElementById('a3d-popOutBtn')?.addEventListener('click', popOutArray3D)
document.getElementById('floatArrayCloseBtn')?.addEventListener('click', closeArray3D)

/** The window moves by its head, which never leaves the page at the top or on the left. */
head?.addEventListener('pointerdown', press => {
  if (press.button || !floating || (press.target as Element).closest('button')) return
  press.preventDefault()
  head.setPointerCapture(press.pointerId)
  const { left, top } = floating.getBoundingClientRect()
  head.onpointermove = move => {
    floating.style.left = `${Math.max(0, move.clientX - press.clientX + left)}px`
    floating.style.top = `${Math.max(0, move.clientY - press.clientY + top)}px`
  }
  head.onlostpointercapture = () => {
    head.onpointermove = null
  }
})

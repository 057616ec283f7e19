import { redraw } from '../redraw'

const floating = document.getElementById('floatArrayWin')
const head = document.getElementById('floatArrayHead')
const body = document.getElementById('floatArrayBody')
const card = document.getElementById('a3d-vpCard')

/** So much of the head must stay in the window to take hold of it, px. */
const HEAD_REACH = 40

/** Where the viewport card belongs while it floats. */
let floatArrayOrigin: { parent: Element; next: Element | null } | null = null

/** Moves the viewport card itself, with its controls and its canvas, into the floating window. */
export function popOutArray3D(): void {
  if (floatArrayOrigin || !floating || !body || !card?.parentElement) return
  floatArrayOrigin = { parent: card.parentElement, next: card.nextElementSibling }
  body.append(card)
  floating.hidden = false
  place(floating)
  redraw.requestRender()
}

/** In the middle, as large as the browser's window allows. */
function place(floating: HTMLElement): void {
  const width = Math.min(900, innerWidth - 32)
  const height = Math.min(560, innerHeight - 32)
  Object.assign(floating.style, {
    width: `${width}px`,
    height: `${height}px`,
    left: `${Math.max(8, (innerWidth - width) / 2)}px`,
    top: `${Math.max(8, (innerHeight - height) / 2)}px`,
  })
}

// A browser window that has become too small would leave the head, and with it the way back, out of reach.
window.addEventListener('resize', () => {
  if (!floating || floating.hidden) return
  const { left, top, width } = floating.getBoundingClientRect()
  if (width > innerWidth || left > innerWidth - HEAD_REACH || top > innerHeight - HEAD_REACH) place(floating)
})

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

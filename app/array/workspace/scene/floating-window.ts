import { moveByHead, openFloating } from '../../../shell/dialogs/floating-window'
import { redraw } from '../redraw'

const element = document.getElementById('floatArrayWin')
const floating = element && { element, widest: 900, highest: 560 }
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
  openFloating(floating)
  redraw.requestRender()
}

/** Puts the card back in its place. */
export function closeArray3D(): void {
  if (!floatArrayOrigin || !floating || !card) return
  const { parent, next } = floatArrayOrigin
  parent.insertBefore(card, next?.parentElement === parent ? next : null)
  floatArrayOrigin = null
  floating.element.hidden = true
  redraw.requestRender()
}

document.getElementById('a3d-popOutBtn')?.addEventListener('click', popOutArray3D)
document.getElementById('floatArrayCloseBtn')?.addEventListener('click', closeArray3D)

if (floating && head) moveByHead(floating, head)

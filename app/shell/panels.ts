/*
 * Collapses and restores the side rails of the main layout and the side panels of the Array board.
 * The class on the container is the only record of what is hidden, so each toggle's result sets
 * the button, and the views are told to resize afterwards.
 */
import { tr } from './i18n/tr'
import { neighbours } from './neighbours'
import { publish } from './page'

export type Side = 'left' | 'right'

/** The arrow points where the panel will go. */
const arrow = (side: Side, hidden: boolean) => ((side === 'left') === hidden ? '▶' : '◀')

/** Collapses or restores a rail. */
export function togglePanel(side: Side): void {
  const root = document.getElementById('appRoot')
  if (!root) return
  const hidden = root.classList.toggle(side === 'left' ? 'left-hidden' : 'right-hidden')
  const button = document.getElementById(side === 'left' ? 'toggleLeftPanelBtn' : 'toggleRightPanelBtn')
  // A hidden left rail gives true === true, so ▶; a hidden right one gives false === true, so ◀.
  if (button) button.textContent = arrow(side, hidden)
  setTimeout(() => {
    neighbours.redrawAllViews?.()
    neighbours.resize3D?.()
    neighbours.resizeExploded3D?.()
  }, 80)
}

const ARRAY_PANELS = {
  left: { button: 'a3dToggleVenueBtn', text: 'venue_devices' },
  right: { button: 'a3dToggleInspBtn', text: 'speaker_settings' },
}

/** Hides or shows a side panel of the Array board. */
export function a3dTogglePanel(side: Side): void {
  const board = document.getElementById('a3d-board')
  if (!board) return
  const hidden = board.classList.toggle(`a3d-${side}-hidden`)
  document.getElementById('a3d-boardScroll')?.classList.toggle(`a3d-${side}-is-hidden`, hidden)
  const panel = ARRAY_PANELS[side]
  const button = document.getElementById(panel.button)
  if (button) {
    button.setAttribute('aria-pressed', String(hidden))
    button.textContent = arrow(side, hidden)
    // The title offers the next action: once the left panel is hidden, the key is
    // toggle_show_venue_devices.
    button.title = tr(`toggle_${hidden ? 'show' : 'hide'}_${panel.text}`)
  }
  requestAnimationFrame(() => {
    neighbours.Array3D?.resize?.()
    // The window itself hasn't changed size, so its resize listeners would hear nothing without
    // this event.
    window.dispatchEvent(new Event('resize'))
  })
}

declare module './page' {
  interface Page {
    togglePanel: typeof togglePanel
    a3dTogglePanel: typeof a3dTogglePanel
  }
}
publish({ togglePanel, a3dTogglePanel })

import { tr } from '../i18n/tr'
import { publish } from '../page'
import { arrowOf, type Side } from './rails'

const PANELS = {
  left: { button: 'a3dToggleVenueBtn', text: 'venue_devices' },
  right: { button: 'a3dToggleInspBtn', text: 'speaker_settings' },
}

/** Hides or shows a side panel of the Array board. */
function a3dTogglePanel(side: Side): void {
  const board = document.getElementById('a3d-board')
  if (!board) return
  const hidden = board.classList.toggle(`a3d-${side}-hidden`)
  document.getElementById('a3d-boardScroll')?.classList.toggle(`a3d-${side}-is-hidden`, hidden)
  const button = document.getElementById(PANELS[side].button)
  if (button) {
    button.setAttribute('aria-pressed', String(hidden))
    button.textContent = arrowOf(side, hidden)
    button.title = tr(`toggle_${hidden ? 'show' : 'hide'}_${PANELS[side].text}`)
  }
  requestAnimationFrame(() => window.dispatchEvent(new Event('resize')))
}

const toolbar = document.getElementById('a3d-toolbarModal')

function showToolbar(shown: boolean): void {
  if (!toolbar) return
  toolbar.hidden = !shown
  document.body.classList.toggle('modal-open', shown)
}

const openArrayToolbar = () => showToolbar(true)
const closeArrayToolbar = () => showToolbar(false)

/** A phone, upright or on its side, has no room beside the design settings. */
const phone = matchMedia('(max-width: 700px), (max-width: 960px) and (max-height: 500px)')

/** Where they cover the whole venue, they close after a button that does something there. */
toolbar?.addEventListener('click', ({ target, currentTarget }) => {
  const isHidden = phone.matches && (target as Element).closest('[data-acts-below]')
  if (target === currentTarget || isHidden) closeArrayToolbar()
})

const published = publish({ a3dTogglePanel, openArrayToolbar, closeArrayToolbar })
declare module '../page' {
  interface Page extends MembersOf<typeof published> {}
}

import { foldTopBar, measureTopBar } from '../frame/top-bar'
import { t } from '../page-helpers'

/** The phone build: the Array workspace alone, in the hands of a phone's host. Known before the first paint. */
export const isPhoneBuild = document.documentElement.classList.contains('quorsel-lite-array')

/** How long the header stays after it was last shown, ms. */
const HEADER_STAYS = 2000

export function startPhoneBuild(): void {
  document.title = 'Quorsel Zade · Array'
  t('brandName', 'QUORSEL ZADE')
  t('brandVersion', 'Speaker Array Designer')
  setTimeout(coarsenMapGrid, 300)
  hideHeaderByItself()
}

/** A grid 0.6 m apart has fewer than half the points of one 0.4 m apart. Any other choice is the user's own. */
function coarsenMapGrid(): void {
  const grid = document.getElementById('a3d-res') as HTMLSelectElement | null
  if (grid?.value !== '0.4') return
  grid.value = '0.6'
  grid.dispatchEvent(new Event('change', { bubbles: true }))
}

function hideHeaderByItself(): void {
  const reveal = document.createElement('button')
  reveal.className = 'reveal-header'
  reveal.hidden = true
  reveal.ariaLabel = 'Tampilkan header'
  reveal.innerHTML =
    '<svg class="icon" viewBox="0 0 24 24" aria-hidden="true"><path d="M4 6.5h16M4 12h16M4 17.5h16" /></svg>'
  document.body.append(reveal)

  let timer: ReturnType<typeof setTimeout> | undefined
  const show = (shown: boolean) => {
    foldTopBar(!shown)
    reveal.hidden = shown
    clearTimeout(timer)
    if (shown) timer = setTimeout(show, HEADER_STAYS, false)
  }
  reveal.addEventListener('click', () => show(true))
  requestAnimationFrame(() => {
    measureTopBar()
    show(true)
  })
}

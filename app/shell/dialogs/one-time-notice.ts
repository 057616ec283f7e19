import { html, render } from 'lit-html'
import { unsafeHTML } from 'lit-html/directives/unsafe-html.js'
import { tr } from '../i18n/tr'
import { publish } from '../page'
import { readStored, store } from '../storage/local-storage'

const caveatsShownThisSession = new Set<string>()

/**
 * Shows a notice at most once per page life, and never again once the user has ticked its box.
 * @param titleMarkup markup of our own dictionary, never of a file or a reply; so is `bodyMarkup`
 */
export function showCaveatOnce(id: string, titleMarkup: string, bodyMarkup: string): void {
  const flag = `caveatDismissed_${id}`
  if (caveatsShownThisSession.has(id) || readStored(flag) === '1') return
  caveatsShownThisSession.add(id)

  const overlay = document.createElement('div')
  overlay.className = 'modal-overlay'
  const close = () => {
    if (overlay.querySelector<HTMLInputElement>('input')?.checked) store(flag, '1')
    overlay.remove()
  }
  overlay.addEventListener('click', event => {
    if (event.target === overlay) close()
  })
  render(
    html`<div class="modal-box" role="dialog" aria-modal="true">
      <header class="modal-head">
        <h2>${unsafeHTML(titleMarkup)}</h2>
        <button class="modal-close" @click=${close}>✕</button>
      </header>
      <div class="modal-body">
        <div>${unsafeHTML(bodyMarkup)}</div>
        <div class="bar">
          <label class="check grow"><input type="checkbox" /><span>${tr('caveat_dontshow')}</span></label>
          <button class="btn-accent" @click=${close}>${tr('caveat_understood')}</button>
        </div>
      </div>
    </div>`,
    overlay,
  )
  document.body.append(overlay)
}

const published = publish({ showCaveatOnce })
declare module '../page' {
  interface Page extends MembersOf<typeof published> {}
}

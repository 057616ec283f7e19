// While the design server is away, each view begins with a line that says what this means there.
import { inLanguage } from '../i18n/tr'
import { toast } from '../page-helpers'
import './outage-lines.css'
import { html, render } from 'lit-html'
import { isPhoneBuild } from '../boot/phone-build'
import { checkServer } from '../server/design-server'
import { isServerAway, watchOutage } from '../server/outage'
import { CONSEQUENCES, NO_ANSWER, TRY_AGAIN } from './outage-texts'

async function tryAgain(): Promise<void> {
  await checkServer()
  if (isServerAway()) toast(`✗ ${inLanguage(NO_ANSWER)}`)
}

function showOutage(): void {
  for (const line of document.querySelectorAll('.outage')) line.remove()
  if (!isServerAway()) return
  for (const [view, consequence] of Object.entries(CONSEQUENCES)) {
    const line = Object.assign(document.createElement('div'), {
      className: 'banner warn outage',
      role: 'status',
    })
    render(
      html`<span><b>${inLanguage(NO_ANSWER)}</b> ${inLanguage(consequence)}</span>
        <button type="button" @click=${tryAgain}>${inLanguage(TRY_AGAIN)}</button>`,
      line,
    )
    document.getElementById(`view-${view}`)?.prepend(line)
  }
}

// A phone has no design server to miss.
if (!isPhoneBuild) {
  watchOutage(showOutage)
  new MutationObserver(showOutage).observe(document.documentElement, { attributeFilter: ['lang'] })
  // Some views ask nothing of the server, and would never learn that it has gone.
  for (const button of document.querySelectorAll('.nav-btn')) button.addEventListener('click', checkServer)
  // Whoever comes back from another window may have started it there.
  window.addEventListener('focus', () => isServerAway() && checkServer())
}

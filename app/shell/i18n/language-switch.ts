import { page, publish } from '../page'
import { onContentReady } from '../start-up'
import { store } from '../storage/local-storage'
import './nav-icon.css'
import { I18N } from './dictionary'
import { NAV_ICON } from './nav-icon'
import { isEnglish, tr } from './tr'

/** Writes the dictionary into every element that carries a key. Its texts are our own and may hold markup. */
function applyI18n(): void {
  for (const element of document.querySelectorAll<HTMLElement>('[data-i18n]')) {
    element.innerHTML = tr(element.dataset.i18n ?? '')
  }
  for (const element of document.querySelectorAll<HTMLElement>('[data-i18n-title]')) {
    element.title = tr(element.dataset.i18nTitle ?? '')
  }
  const view = document.querySelector<HTMLElement>('.nav-btn.active')?.dataset.view
  const title = document.getElementById('currentViewName')
  if (view && title) title.textContent = tr(`view_title_${view}`)
}

function updateLangButtonLabel(): void {
  const button = document.getElementById('langToggleBtn')
  if (button) button.textContent = isEnglish() ? '🇬🇧 EN' : '🇮🇩 ID'
}

function toggleLanguage(): void {
  const language = isEnglish() ? 'id' : 'en'
  document.documentElement.lang = language
  store('quorsel_lang', language)
  applyI18n()
  updateLangButtonLabel()
  // The notes beside the design came with its result, in the former language.
  page.runFullSimulation?.()
}

const published = publish({ I18N, NAV_ICON, tr, applyI18n, toggleLanguage, updateLangButtonLabel })
declare module '../page' {
  interface Page extends MembersOf<typeof published> {}
}

onContentReady(() => {
  applyI18n()
  updateLangButtonLabel()
})

/*
 * Opens and closes the settings dialog and switches its tabs. Each opening asks for the key status
 * again and fills in the step limit in force, while typing in that field stores the limit at once,
 * without a save step.
 */
import { fieldOf } from '../input/fields'
import { publish } from '../page'
import { refreshSettingsStatus } from './ai-key'
import { getAiMaxRounds, storeAiMaxRounds } from './ai-step-limit'

const dialog = () => document.getElementById('settingsModal')

function openSettings(tab?: unknown): void {
  const settings = dialog()
  if (!settings) return
  settings.hidden = false
  refreshSettingsStatus()
  const limit = document.getElementById('settingsAiMaxRounds') as HTMLInputElement | null
  // With nothing usable stored this shows the default, 12.
  if (limit) limit.value = String(getAiMaxRounds())
  // The FILE menu's entry hands over itself, not a tab.
  setAppSettingsTab(typeof tab === 'string' ? tab : 'umum')
}

function closeSettings(): void {
  const settings = dialog()
  if (settings) settings.hidden = true
}

function setAppSettingsTab(tab: string): void {
  for (const item of dialog()?.querySelectorAll<HTMLElement>('.meas-settings-navItem') ?? []) {
    item.setAttribute('aria-pressed', String(item.dataset.tab === tab))
  }
  for (const panel of dialog()?.querySelectorAll<HTMLElement>('.meas-settings-panel') ?? []) {
    // A name that matches no panel hides them all.
    panel.hidden = panel.id !== `appSettingsPanel-${tab}`
  }
}

document.getElementById('settingsAiMaxRounds')?.addEventListener('input', event => {
  // An emptied field is stored as well, and the limit then reads as 12.
  storeAiMaxRounds(fieldOf(event).value)
})

const published = publish({ openSettings, closeSettings, setAppSettingsTab })
declare module '../page' {
  interface Page extends MembersOf<typeof published> {}
}

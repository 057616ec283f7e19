/*
 * Shows in the settings dialog whether the design server holds an AI key, and sends it a new key
 * or the order to delete the old one. Saving and clearing change nothing in the status themselves:
 * after a success they ask the server again through the refresh, so the label follows the server's
 * answer.
 */
import { tr } from '../i18n/tr'
import { publish } from '../page'
import { t, toast } from '../page-helpers'
import { ask, post, type Reply } from '../server/design-server'

interface ServerSettings {
  deepseekConfigured: boolean
  /** Where the AI provider hands out keys. */
  aiKeyConsole?: string
}

export async function refreshSettingsStatus(): Promise<void> {
  try {
    const { deepseekConfigured, aiKeyConsole } = await ask<ServerSettings>('/settings')
    const status = document.getElementById('settingsApiKeyStatus')
    if (status) status.style.color = deepseekConfigured ? 'var(--green)' : 'var(--t2)'
    t('settingsApiKeyStatus', tr(deepseekConfigured ? 'apikey_configured' : 'apikey_not_configured'))
    const link = document.querySelector<HTMLAnchorElement>('#settingsAiKeyConsole')
    if (link && aiKeyConsole) link.href = aiKeyConsole
  } catch {
    // Only the text changes here; the colour stays as the last answer left it.
    t('settingsApiKeyStatus', tr('status_check_failed_no_response'))
  }
}

/** Hands the key to the design server, which alone keeps it. */
async function saveApiKey(): Promise<void> {
  const field = document.querySelector<HTMLInputElement>('#settingsApiKeyInput')
  const apiKey = field?.value.trim() ?? ''
  // Counted after trimming: 7 characters are refused, 8 pass. A missing field reads as empty and
  // ends here too.
  if (apiKey.length < 8) return toast('API key terlalu pendek')
  try {
    const { success, error } = await post<Reply>('/settings/api-key', { apiKey })
    // `ask` reads the record whatever the HTTP status, so a refusal with a record arrives here and
    // not in the catch.
    if (!success) return toast(error || 'Gagal menyimpan')
    // Emptied only after success, so that a failed attempt leaves the typed key for another try.
    if (field) field.value = ''
    toast('✓ API key tersimpan')
    refreshSettingsStatus()
  } catch {
    toast(tr('save_failed_no_response'))
  }
}

async function clearApiKey(): Promise<void> {
  try {
    const { success, error } = await ask<Reply>('/settings/api-key', { method: 'DELETE' })
    if (!success) return toast(error || tr('delete_failed_no_response'))
    toast('API key dihapus — kembali ke mode offline')
    refreshSettingsStatus()
  } catch {
    toast(tr('delete_failed_no_response'))
  }
}

const published = publish({ refreshSettingsStatus, saveApiKey, clearApiKey })
declare module '../page' {
  interface Page extends MembersOf<typeof published> {}
}

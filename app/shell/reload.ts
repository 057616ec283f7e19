import { tr } from './i18n/tr'
import { publish } from './page'

/** Starts the window anew, which frees whatever a long session has piled up. */
function refreshApp(): void {
  if (confirm(tr('confirm_refresh_app'))) location.reload()
}

const published = publish({ refreshApp })
type Published = typeof published
declare module './page' {
  interface Page extends Published {}
}

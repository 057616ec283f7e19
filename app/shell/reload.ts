import { tr } from './i18n/tr'
import { publish } from './page'

let isAgreed = false

/** The user has agreed already to lose what isn't saved. */
export const isReloadAgreed = () => isAgreed

export function reloadAsAgreed(): void {
  isAgreed = true
  location.reload()
}

/** Starts the window anew, which frees whatever a long session has piled up. */
function refreshApp(): void {
  if (confirm(tr('confirm_refresh_app'))) reloadAsAgreed()
}

const published = publish({ refreshApp })
declare module './page' {
  interface Page extends MembersOf<typeof published> {}
}

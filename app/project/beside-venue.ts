import { isEnglish } from '../shell/i18n/tr'

/** Nothing of a project shows in the venue, so there a notice says more. */
export const besideVenue = (notice: string, more: { id: string; en: string }): string =>
  document.body.classList.contains('array-view-active')
    ? `${notice} — ${isEnglish() ? more.en : more.id}`
    : notice

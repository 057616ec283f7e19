import { inLanguage, type Wording } from '../shell/i18n/tr'

/** Nothing of a project shows in the venue, so there a notice says more. */
export const besideVenue = (notice: string, more: Wording): string =>
  document.body.classList.contains('array-view-active') ? `${notice} — ${inLanguage(more)}` : notice

import { I18N } from './dictionary'

/** The language of the page; Indonesian where there is no page. */
export const isEnglish = () => typeof document !== 'undefined' && document.documentElement.lang === 'en'

/** One text in both languages. */
export interface Wording {
  id: string
  en: string
}

export const inLanguage = ({ id, en }: Wording) => (isEnglish() ? en : id)

/** The text of `key` in the active language, else in Indonesian, else the key itself: never an empty text. */
export function tr(key: string): string {
  return (isEnglish() && I18N.en[key]) || I18N.id[key] || key
}

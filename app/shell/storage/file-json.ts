import { isEnglish } from '../i18n/tr'

/** The record in a file that the user has picked. The browser's own word on a damaged one says nothing to them. */
export function jsonOf(fileText: string) {
  try {
    return JSON.parse(fileText)
  } catch (cause) {
    const text = isEnglish() ? "the file is damaged or isn't JSON" : 'file rusak atau bukan JSON'
    throw new Error(text, { cause })
  }
}

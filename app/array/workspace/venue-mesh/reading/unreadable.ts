import { inLanguage, type Wording } from '../../../../shell/i18n/tr'

/** Why a model can't be shown, in words for the user. What else a reader throws says nothing to them. */
export class Unreadable extends Error {
  constructor(reason: Wording | string, options?: ErrorOptions) {
    super(typeof reason === 'string' ? reason : inLanguage(reason), options)
  }
}

export const DAMAGED = {
  id: 'File model ini rusak atau tidak lengkap -- ekspor ulang dari program 3D Anda, lalu coba lagi.',
  en: 'This model file is damaged or incomplete -- export it again from your 3D program, then try again.',
}

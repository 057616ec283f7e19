import type { Wording } from '../../../../shell/i18n/tr'

/**
 * Why a model can't be shown, in words for the user. What else a reader throws says nothing to them. Models are read in
 * a worker, which doesn't know the language of the page: that picks its text.
 */
export class Unreadable extends Error {
  readonly reason: Wording

  constructor(reason: Wording, options?: ErrorOptions) {
    super(reason.id, options)
    this.reason = reason
  }
}

export const DAMAGED = {
  id: 'File model ini rusak atau tidak lengkap -- ekspor ulang dari program 3D Anda, lalu coba lagi.',
  en: 'This model file is damaged or incomplete -- export it again from your 3D program, then try again.',
}

const NOTHING_FOUND = 'Tidak ada permukaan terdeteksi di model.'
export const WITHOUT_SURFACE = { id: NOTHING_FOUND, en: NOTHING_FOUND }

/** Why a model can't be shown, in words for the user. What else a reader throws says nothing to them. */
export class Unreadable extends Error {}

export const DAMAGED =
  'File model ini rusak atau tidak lengkap -- ekspor ulang dari program 3D Anda, lalu coba lagi.'

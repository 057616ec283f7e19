/*
 * Indonesian and English notice that slider changes wait for the next play.
 */
import type { TextTable } from './text-table'

export const audiosim: TextTable = {
  audio_sliders_next_play: {
    id: 'Slider berlaku mulai pemutaran berikutnya',
    en: 'The sliders count from the next play on',
  },
}

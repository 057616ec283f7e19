import type { TextTable } from './text-table'

/** Live Control: the card that shares an Array design with the DSP, and what the crossover card holds back. */
export const livecontrol: TextTable = {
  lc_sync_title: { id: 'Desain Array 3D → profil DSP bersama', en: '3D Array Design → shared DSP profile' },
  // Markup.
  lc_sync_note: {
    id: 'Profil ini dipakai bersama oleh prediksi Array 3D dan editor EQ live. Profilnya masih <strong>virtual</strong>: belum dikirim ke perangkat karena pemetaan output hardware belum diatur. Delay dan Gain di sini <strong>ditambahkan</strong> ke milik speaker di venue, jadi tetap 0 setelah penyelarasan di sana.',
    en: 'The Array 3D prediction and the live EQ editor share this profile. It is still <strong>virtual</strong>: it is not sent to the device yet because the hardware output mapping is not set. Delay and Gain here <strong>add</strong> to those of the speaker in the venue, so they still read 0 after an alignment there.',
  },
  lc_load_array_design: { id: 'Muat desain Array 3D', en: 'Load Array 3D design' },
  lc_output_group: { id: 'Output/grup', en: 'Output/group' },
  lc_invert_polarity: { id: 'Balik polaritas', en: 'Invert polarity' },
  lc_held_back: {
    id: 'Belum dikirim, agar kontroler tidak kehilangan high-pass:',
    en: 'Not sent yet, so that the controller keeps its high-pass:',
  },
  lc_unsure: {
    id: 'Belum pasti ada di kontroler:',
    en: 'Perhaps not on the controller:',
  },
  lc_no_design_loaded: { id: 'Belum ada desain yang dimuat.', en: 'No design loaded yet.' },
}

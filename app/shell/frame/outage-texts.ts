/**
 * Holds the wording of the notice that showOutage puts at the top of the views while the server is
 * away. Each text pairs Indonesian with English; inLanguage picks one as the line is drawn, and a
 * change of the page's `lang` draws the lines anew. The keys of CONSEQUENCES are joined to `view-`
 * to find the element that gets the line, so a renamed view needs its key renamed too, or its line
 * silently stays out. NO_ANSWER must read as a sentence by itself, since it also forms the toast.
 */
export const NO_ANSWER = { id: 'Server desain tidak merespons.', en: 'The design server is not answering.' }
/**
 * Labels the button that asks the server once more; NO_ANSWER comes back as a toast if that check
 * still finds it away.
 */
export const TRY_AGAIN = { id: 'Coba lagi', en: 'Try again' }

/** By view: what it can't do without the server, or shows out of date. */
export const CONSEQUENCES = {
  designer: {
    id: 'Perubahan Anda tidak hilang, tetapi angka akustik berasal dari simulasi terakhir dan file DXF tidak dapat dibuat.',
    en: 'Your edits are kept, but the acoustic figures are those of the last simulation and no DXF file can be made.',
  },
  simulation: {
    id: 'Kurva dan angka berasal dari simulasi terakhir. Perubahan Anda disimulasikan begitu server kembali.',
    en: 'Curves and figures are those of the last simulation. Your edits are simulated once it is back.',
  },
  internal: {
    id: 'Potongan dan resonansi panel memakai simulasi terakhir; tampilan 3D yang belum pernah dibuka menunggu server.',
    en: 'Sections and panel resonances use the last simulation; a 3-D view not opened before has to wait.',
  },
  drawings: {
    id: 'Angka akustik pada lembar berasal dari simulasi terakhir. Daftar material, file CAD, dan PDF pertama menunggu server.',
    en: "The sheet's acoustic figures are those of the last simulation. The bill, CAD files and a first PDF have to wait.",
  },
  audio: {
    id: 'Yang terdengar adalah hasil simulasi terakhir, tanpa perubahan kabinet sesudahnya.',
    en: 'You hear the last simulated result, without later edits of the cabinet.',
  },
  array: {
    id: 'Prediksi tetap berjalan, dengan kabinet proyek dari simulasi terakhir. Impor model 3D dan pengukuran pertama menunggu server.',
    en: "Predictions go on, with the project's own cabinet as last simulated. Importing a 3-D model and a first measurement have to wait.",
  },
  ai: {
    id: 'Asisten tidak dapat menjawab. Percakapan tidak hilang.',
    en: 'The assistant cannot reply. The conversation is kept.',
  },
  reverse: {
    id: 'Pencarian box tetap berjalan, tetapi hasil yang diterapkan baru disimulasikan begitu server kembali.',
    en: 'The search for a box works, but what you apply is only simulated once it is back.',
  },
  livecontrol: {
    id: 'Controller hanya terjangkau lewat server: tidak ada yang dikirim atau dibaca.',
    en: 'The controller is reached through it: nothing is sent or read.',
  },
}

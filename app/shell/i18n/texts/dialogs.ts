import type { TextTable } from './text-table'

/** Dialogs, settings and one-time notices. */
export const dialogs: TextTable = {
  btn_save: { id: 'Simpan', en: 'Save' },
  btn_cancel: { id: 'Batal', en: 'Cancel' },
  btn_delete_key: { id: 'Hapus Key', en: 'Delete Key' },
  settings_ai_max_rounds: {
    id: 'Maks. langkah otomatis AI per giliran',
    en: 'Max. automatic AI steps per turn',
  },
  modal_new_project_title: { id: '🆕 Project Baru', en: '🆕 New Project' },
  modal_new_project_body: {
    id: 'Pilih jenis desain untuk project baru ini:',
    en: 'Choose a design type for this new project:',
  },
  caveat_portgeo_title: {
    id: '⚠ Port geometry tidak dimodelkan solver',
    en: '⚠ Port geometry is not modeled by the solver',
  },
  caveat_portgeo_title_inline: {
    id: '⚠ Port geometry tidak dimodelkan solver.',
    en: '⚠ Port geometry is not modeled by the solver.',
  },
  caveat_portgeo_body: {
    id: 'Solver menghitung port dari luas penampang, panjang, dan jumlahnya. Posisi port di kabinet, belokan, dan flare tidak ikut dihitung, sehingga tuning kabinet yang sudah dibuat bisa bergeser. Potong port sedikit lebih panjang, ukur kurva impedansi, lalu pangkas sampai Fb tepat.',
    en: "The solver works out a port from its cross-section, length and count. The port's position in the cabinet, its bends and its flares are not included, so the tuning of the finished cabinet can shift. Cut the port slightly long, measure the impedance curve, then trim it until Fb is right.",
  },
  caveat_dontshow: { id: 'Jangan tampilkan lagi', en: "Don't show this again" },
  caveat_understood: { id: 'Mengerti', en: 'Got it' },
  settings_ai_capability: { id: 'Kemampuan AI Chat', en: 'AI Chat capabilities' },
  settings_ai_can_edit: {
    id: 'AI boleh mengubah desain langsung (tool-calling) berdasarkan instruksi chat',
    en: 'AI may change the design directly (tool calling) as instructed in the chat',
  },
  settings_mic_calibration: { id: 'Kalibrasi Mic', en: 'Mic Calibration' },
  settings_mic_calibration_note: {
    id: 'Kalibrasi berlaku untuk RTA dan meter mic, lalu disimpan per perangkat. Kalibrasi hanya berlaku untuk mic ini pada gain input ini: setelah mengganti salah satunya, kalibrasi ulang. Pilihan terbaik: kalibrator akustik 94 dB / 1 kHz. Jika memakai SPL meter, gunakan pembacaan Z/Flat pada nada stabil yang sama. Ini mengoreksi offset level, bukan respons frekuensi mic. Hapus dulu kalibrasi lama (↺) dan turunkan gain input sampai kalibrator terbaca −30 dBFS atau kurang: input yang clipping terbaca terlalu rendah.',
    en: "Calibration applies to the RTA and the mic meter and is stored per device. It holds for this microphone at this input gain only: after changing either, calibrate again. Best choice: an acoustic calibrator, 94 dB / 1 kHz. With an SPL meter, use its Z/Flat reading of the same steady tone. This corrects the level offset, not the mic's frequency response. First clear an old calibration (↺) and turn the input's gain down until the calibrator reads −30 dBFS or less: an input that clips reads too low.",
  },
  settings_warn_threshold: { id: 'Warning Threshold (Kartu SPL)', en: 'Warning Threshold (SPL Cards)' },
  confirm_new_project: {
    id: 'Mulai project baru? Perubahan yang belum disimpan akan hilang.',
    en: 'Start a new project? Unsaved changes will be lost.',
  },
  confirm_refresh_app: {
    id: 'Muat ulang aplikasi? Berguna kalau HP/laptop terasa berat setelah lama dipakai. Desain Array tersimpan otomatis, tapi perubahan lain yang belum disimpan bisa hilang.',
    en: 'Reload the app? Useful if your phone/laptop feels sluggish after a while. Array designs auto-save, but other unsaved changes may be lost.',
  },
  storage_full: {
    id: 'Tidak tersimpan: penyimpanan browser penuh atau diblokir. Perubahan ini berlaku sampai halaman dimuat ulang.',
    en: 'Not stored: the browser’s storage is full or blocked. This change lasts until the page is reloaded.',
  },
}

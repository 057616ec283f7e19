import type { TextTable } from './text-table'

/** Dialogs, settings and one-time notices. */
export const dialogs: TextTable = {
  btn_save: { id: 'Simpan', en: 'Save' },
  btn_cancel: { id: 'Batal', en: 'Cancel' },
  btn_delete_key: { id: 'Hapus Key', en: 'Delete Key' },
  modal_new_project_title: { id: '🆕 Project Baru', en: '🆕 New Project' },
  modal_new_project_body: {
    id: 'Pilih jenis desain untuk project baru ini:',
    en: 'Choose a design type for this new project:',
  },
  confirm_new_project: {
    id: 'Mulai project baru? Perubahan yang belum disimpan akan hilang.',
    en: 'Start a new project? Unsaved changes will be lost.',
  },
  confirm_refresh_app: {
    id: 'Muat ulang aplikasi? Berguna kalau HP/laptop terasa berat setelah lama dipakai. Desain Array tersimpan otomatis, tapi perubahan lain yang belum disimpan bisa hilang.',
    en: 'Reload the app? Useful if your phone/laptop feels sluggish after a while. Array designs auto-save, but other unsaved changes may be lost.',
  },
}

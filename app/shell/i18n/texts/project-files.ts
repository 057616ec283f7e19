import type { TextTable } from './text-table'

/** Project files, replies of the design server and the assistant's undo. */
export const projectFiles: TextTable = {
  export_failed_no_response: {
    id: 'Export gagal (server tidak merespons)',
    en: 'Export failed (server not responding)',
  },
  apikey_configured: {
    id: '✓ API key sudah terkonfigurasi (mode AI generatif penuh aktif).',
    en: '✓ API key is already configured (full generative AI mode active).',
  },
  apikey_not_configured: {
    id: '○ Belum ada API key — AI Chat jalan di mode offline (basis pengetahuan lokal).',
    en: '○ No API key yet — AI Chat is running in offline mode (local knowledge base).',
  },
  status_check_failed_no_response: {
    id: 'Gagal memeriksa status (server tidak merespons).',
    en: 'Failed to check status (server not responding).',
  },
  save_failed_no_response: {
    id: 'Gagal menyimpan (server tidak merespons)',
    en: 'Save failed (server not responding)',
  },
  delete_failed_no_response: {
    id: 'Gagal menghapus (server tidak merespons)',
    en: 'Delete failed (server not responding)',
  },
  ai_no_changes_to_undo: { id: 'Tidak ada perubahan AI untuk di-undo.', en: 'No AI changes to undo.' },
  ai_reverted: {
    id: 'Desain dikembalikan ke kondisi sebelum perubahan AI terakhir.',
    en: 'Design reverted to the state before the last AI change.',
  },
  save_fallback_download: {
    id: '⚠ Tidak bisa tulis ke file sebelumnya, mengunduh sebagai file baru: ',
    en: '⚠ Could not write to the previous file, downloading as a new file instead: ',
  },
  save_downloaded_no_fs: {
    id: '✓ Project disimpan (diunduh — browser ini tidak dukung update file langsung)',
    en: '✓ Project saved (downloaded — this browser does not support direct file updates)',
  },
  save_as_downloaded_no_picker: {
    id: '✓ Project disimpan sebagai file baru (diunduh — browser ini tidak dukung file picker)',
    en: '✓ Project saved as a new file (downloaded — this browser does not support the file picker)',
  },
  load_invalid_project_file: {
    id: 'File bukan project Quorsel Studio yang valid (field "fields" tidak ada)',
    en: 'Not a valid Quorsel Studio project file (the "fields" field is missing)',
  },
  load_no_chat_history: {
    id: '📂 Project dimuat — tidak ada riwayat chat tersimpan di file ini.',
    en: '📂 Project loaded — no saved chat history in this file.',
  },
  load_chat_history_restored: {
    id: '📂 Project dimuat — {n} pesan riwayat chat dari save sebelumnya dipulihkan (hanya percakapan teks; hasil tool lama TIDAK dipulihkan — AI akan baca ulang state desain lewat get_design_state sebelum bertindak, bukan merujuk angka lama).',
    en: '📂 Project loaded — {n} chat history message(s) from the previous save restored (text conversation only; old tool results are NOT restored — the AI will re-read the design state via get_design_state before acting, not refer to old numbers).',
  },
  project_loaded_toast: { id: '✓ Project dimuat: ', en: '✓ Project loaded: ' },
}

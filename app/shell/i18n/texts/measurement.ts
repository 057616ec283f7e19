import type { TextTable } from './text-table'

/** The live measurement workspace. */
export const measurement: TextTable = {
  meas_mic_position: { id: 'Posisi mic', en: 'Mic position' },
  meas_reset_scope: {
    id: 'Reset juga memulai ulang rata-rata alarm',
    en: 'Reset restarts the alarms’ averages too',
  },
  meas_position_1: { id: 'Posisi 1', en: 'Position 1' },
  meas_position_2: { id: 'Posisi 2', en: 'Position 2' },
  meas_position_3: { id: 'Posisi 3', en: 'Position 3' },
  meas_position_4: { id: 'Posisi 4', en: 'Position 4' },
  meas_temperature: { id: 'Suhu', en: 'Temperature' },
  meas_copy_summary: { id: 'Salin ringkasan', en: 'Copy summary' },
  meas_th_hitung: { id: 'Hitung', en: 'Include' },
  meas_th_acuan: { id: 'Acuan', en: 'Reference' },
  meas_th_tiba: { id: 'Tiba', en: 'Arrival' },
  meas_th_jarak: { id: 'Jarak', en: 'Distance' },
  meas_th_polaritas: { id: 'Polaritas', en: 'Polarity' },
  meas_th_saran_delay: { id: 'Saran delay', en: 'Suggested delay' },
  meas_align_one_position: {
    id: 'Delay hanya bisa dibandingkan dari satu posisi mic: di "Hitung", hapus centang yang di-capture dari posisi lain.',
    en: 'Delays compare from one microphone position only: under "Include", untick what was captured elsewhere.',
  },
  meas_reset_all: { id: 'Reset semua', en: 'Reset all' },
  meas_save_to_trace: { id: 'Simpan ke trace', en: 'Save to trace' },
  meas_save_preset: { id: 'Simpan preset', en: 'Save preset' },
  meas_delete_preset: { id: 'Hapus preset', en: 'Delete preset' },
  meas_polarity: { id: 'Polaritas', en: 'Polarity' },
  meas_polarity_inverted: { id: 'Terbalik', en: 'Inverted' },
  meas_add_mic: { id: '+ Tambah Mic', en: '+ Add Mic' },
  meas_clear_all_traces: { id: 'Hapus semua', en: 'Clear all' },
  meas_import_traces: '⬆ Import Trace',
  meas_export_traces: '⬇ Export Trace',
  meas_trace_registry_title: {
    id: 'Trace Tersimpan (Prediksi vs Aktual)',
    en: 'Saved Traces (Predicted vs Actual)',
  },

  mic_unavailable: { id: 'mikrofon tidak tersedia', en: 'microphone not available' },
  mic_inactive: { id: 'mic tidak aktif', en: 'mic inactive' },
  mic_name_required: { id: 'Nama mic tidak boleh kosong.', en: 'The mic needs a name.' },
  mic_list_empty: {
    id: 'Belum ada mic. Klik "+ Tambah Mic" untuk mulai.',
    en: 'No mics yet. Click "+ Add Mic" to start.',
  },
  mic_channel_inactive: { id: 'belum aktif', en: 'not active' },
  mic_channel_mono: { id: 'Kanal mic: mono', en: 'Mic channel: mono' },
  mic_channel_label: { id: 'Kanal mic: ', en: 'Mic channel: ' },
  mic_requesting_permission: { id: 'Meminta izin mikrofon…', en: 'Requesting microphone permission…' },
  mic_active_android: { id: '● Aktif · input Android', en: '● Active · Android input' },
  mic_active_mac: { id: '● Aktif · input Mac', en: '● Active · Mac input' },
  mic_active: { id: '● Aktif', en: '● Active' },
  mic_pick_device: { id: '— Pilih perangkat input —', en: '— Choose an input device —' },
  input_not_set: { id: '● Input · belum diatur', en: '● Input · not set' },
  input_n_mics_inactive: { id: ' mic · belum aktif', en: ' mic(s) · not active' },
  not_set: { id: 'belum diatur', en: 'not set' },

  tf_align_needs_stereo: {
    id: 'TF dan DATA butuh input 2 kanal (REF + mic), atau REF internal.',
    en: 'TF and DATA need a 2-channel input (REF + mic) or the internal REF.',
  },
  waiting_signal_start: {
    id: 'Menunggu sinyal — aktifkan mic untuk mulai',
    en: 'Waiting for a signal — activate a mic to start',
  },
  ref_no_signal: { id: 'REF: tidak ada sinyal', en: 'REF: no signal' },
  waiting_signal_finddelay: {
    id: 'Menunggu sinyal — aktifkan mic, lalu klik Find delay',
    en: 'Waiting for a signal — activate a mic, then click Find delay',
  },
  no_data_yet: { id: ' (belum ada data)', en: ' (no data yet)' },
  frozen_suffix: { id: ' (beku)', en: ' (frozen)' },
  add_mic_first: { id: 'Tambahkan mic dulu.', en: 'Add a mic first.' },
  tf_no_data_to_capture: {
    id: 'Belum ada data TF untuk disimpan. Periksa sinyal mic dan kanal REF terlebih dahulu.',
    en: 'No TF data to save yet. Check the mic signal and the REF channel first.',
  },
  capture_all_prefix: { id: 'Tersimpan: ', en: 'Captured: ' },
  trace_list_empty: {
    id: 'Belum ada trace. Klik "+ Capture trace" untuk menyimpan pengukuran.',
    en: 'No traces yet. Click "+ Capture trace" to save a measurement.',
  },
  // Markup.
  align_table_empty: {
    id: 'Belum ada trace. Bunyikan tiap speaker sendirian, klik <b>Find delay</b>, lalu <b>+ Capture trace</b>.',
    en: 'No traces yet. Play each speaker by itself, click <b>Find delay</b>, then <b>+ Capture trace</b>.',
  },
  not_filled: { id: 'belum diisi', en: 'not filled in' },
  trace_registry_empty_hint: {
    id: 'Belum ada trace. Simpan prediksi di Array Design (📍 Simpan Trace) atau pengukuran lewat "+ Capture trace".',
    en: 'No traces yet. Save a prediction in Array Design (📍 Simpan Trace) or a measurement with "+ Capture trace".',
  },
  no_predicted_trace_yet: { id: 'Belum ada trace Prediksi', en: 'No predicted trace yet' },
  no_measured_trace_yet: { id: 'Belum ada trace Aktual', en: 'No measured trace yet' },
  pick_pred_and_meas_first: {
    id: 'Pilih satu trace Prediksi dan satu trace Aktual dulu.',
    en: 'Choose one predicted and one measured trace first.',
  },
  mic_pos_not_filled_warning: {
    id: '⚠ Posisi mic belum diisi — isi X, Y, Z trace Aktual untuk memastikan titiknya sama dengan Prediksi.',
    en: '⚠ Mic position not filled in — enter X, Y, Z of the measured trace to check that it matches the predicted point.',
  },
  xover_reset_done: {
    id: 'Delay dan polaritas trace terpilih direset.',
    en: 'Delay and polarity reset for the selected traces.',
  },

  meas_arm_only_marks: {
    id: 'Hanya menandai mic; tidak memulai atau menghentikan apa pun',
    en: 'Only marks the microphones; starts and stops nothing',
  },
  mic_not_found: { id: 'Mic yang dipilih tidak ditemukan', en: 'The selected mic was not found' },
  mic_activate_first: { id: 'Aktifkan mic ini terlebih dahulu', en: 'Activate this mic first' },
  calib_enter_target_range: {
    id: 'Masukkan angka target 20–140 saja, tanpa tulisan dB',
    en: 'Enter just a target number from 20 to 140, without "dB"',
  },
  mic_signal_too_weak_calib: {
    id: 'Sinyal mic terlalu lemah untuk dikalibrasi sekarang',
    en: 'The mic signal is too weak to calibrate right now',
  },
  calib_not_stored: {
    id: 'Berlaku, tetapi tidak tersimpan: penyimpanan browser penuh atau diblokir',
    en: 'In use, but not stored: the browser’s storage is full or blocked',
  },
  ref_internal: { id: 'REF internal (generator)', en: 'Internal REF (generator)' },
  tf_warning_different_devices: {
    id: '⚠ Mic ({mic}) dan REF ({ref}) beda perangkat — clock-nya tidak sinkron, delay dan fase TF bisa bergeser',
    en: '⚠ Mic ({mic}) and REF ({ref}) are different devices — their clocks are not in sync, so TF delay and phase can drift',
  },
  tf_not_ready_channels: {
    id: 'TF belum siap — butuh minimal 2 kanal (mic {micCh}, REF {refCh})',
    en: 'TF not ready — needs at least 2 channels (mic {micCh}, REF {refCh})',
  },
  tf_not_ready_same_channel: {
    id: 'TF belum siap — mic dan REF sama-sama di kanal {ch}',
    en: 'TF not ready — mic and REF are both on channel {ch}',
  },
  tf_route: {
    id: 'REF kanal {refCh} · MIC kanal {micCh}',
    en: 'REF channel {refCh} · MIC channel {micCh}',
  },
  capture_done: { id: ' tersimpan · delay {ms} ms', en: ' captured · delay {ms} ms' },
  arrival_unsought: {
    id: 'Agar waktu tiba terukur, tekan "Find delay" sebelum setiap capture.',
    en: 'To measure the arrival, press "Find delay" before each capture.',
  },
  traces_not_kept: {
    id: '⚠ Tidak semua trace tersimpan: penyimpanan browser penuh atau diblokir. Simpan dengan "⬇ Export Trace".',
    en: '⚠ Not all traces are stored: the browser’s storage is full or blocked. Save them with "⬇ Export Trace".',
  },
  trace_import_failed: { id: '✗ Gagal import trace: ', en: '✗ Could not import the traces: ' },
  trace_file_empty: { id: 'file ini tidak berisi trace', en: 'this file holds no trace' },
  xover_negative_delay: {
    id: 'Prosesor tidak punya delay negatif: pendekkan delay band itu sebesar angkanya, atau perpanjang delay semua yang lain, termasuk acuan.',
    en: 'No processor has a negative delay: shorten that band’s present delay by as much, or lengthen all others, the reference included.',
  },
  xover_trace_empty: {
    id: 'Belum ada trace. Klik "+ Capture trace" dulu.',
    en: 'No traces yet. Click "+ Capture trace" first.',
  },
}

import type { TextTable } from './text-table'

/** The multi-way design: driver groups, their results and their cut lists. */
export const multiway: TextTable = {
  mw_active_group: { id: 'Grup Driver Aktif', en: 'Active Driver Groups' },
  mw_open_editor: { id: 'Buka editor →', en: 'Open editor →' },
  mw_enable_multidriver: { id: 'Aktifkan mode multi-driver', en: 'Enable multi-driver mode' },
  mw_add_driver_group: { id: '+ Tambah Grup Driver', en: '+ Add Driver Group' },
  mw_simulate: { id: '▶ Simulasikan Multi-Way', en: '▶ Simulate Multi-Way' },
  mw_stale_note: {
    id: '⚠ Hasil ini belum mencakup perubahan terakhir pada grup driver.',
    en: '⚠ These results do not include the latest changes to the driver groups.',
  },
  mw_combined_chart_title: {
    id: 'Combined + Per-Band SPL (Multi-Way) — crossover bisa digeser langsung di grafik ini',
    en: 'Combined + Per-Band SPL (Multi-Way) — the crossover can be dragged right on this graph',
  },
  mw_active_run_for_rec: {
    id: 'Mode Multi-Way aktif — jalankan simulasi Multi-Way untuk rekomendasi amp dan DSP per grup.',
    en: 'Multi-Way mode is active — run the Multi-Way simulation for amp and DSP recommendations per group.',
  },
  mw_no_results_run: {
    id: 'Belum ada resonansi panel dari Multi-Way. Jalankan simulasi Multi-Way dulu.',
    en: 'No panel resonances from Multi-Way yet. Run the Multi-Way simulation first.',
  },
  mw_channel_spare: { id: 'Cadangan (tidak dipakai)', en: 'Spare (not used)' },
  mw_applied_missing: {
    id: 'Diterapkan: {applied} · grup tidak ditemukan: {missing}',
    en: 'Applied: {applied} · groups not found: {missing}',
  },
  mw_applied_only: { id: 'Diterapkan: {applied}', en: 'Applied: {applied}' },
  mw_cutlist_load_failed: { id: 'Gagal memuat cut-list', en: 'Could not load the cut list' },
  mw_add_duct_for_cutlist: {
    id: 'Tambahkan minimal 1 duct di grup ini untuk melihat cut-list.',
    en: 'Add at least 1 duct to this group to see its cut list.',
  },
  mw_cutlist_no_response: {
    id: 'Gagal memuat cut-list (server tidak merespons)',
    en: 'Could not load the cut list (server not responding)',
  },
  mw_export_failed_no_response: {
    id: 'Export gagal (server tidak merespons)',
    en: 'Export failed (server not responding)',
  },
  mw_manual_power_tooltip: {
    id: 'Dihitung dari Max SPL: daya di atas rating driver tidak menambah level, daya di bawahnya menguranginya.',
    en: "Worked out from Max SPL: power above the drivers' rating adds no level, power below it takes its share off.",
  },
  mw_preset_unknown: { id: 'Preset tidak dikenal: ', en: 'Unknown preset: ' },
  mw_no_geometry_volume: {
    id: 'Belum ada volume dari geometri. Tandai divider akustik di Designer dulu.',
    en: 'No volumes from the geometry yet. Mark the acoustic dividers in the Designer first.',
  },
  mw_load_driver_preset_custom: {
    id: '— Custom: Muat Driver Preset —',
    en: '— Custom: Load Driver Preset —',
  },
}

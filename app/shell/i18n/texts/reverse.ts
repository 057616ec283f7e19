import type { TextTable } from './text-table'

/** The Reverse designer. */
export const reverse: TextTable = {
  rev_driver_alignment_title: {
    id: 'Driver Alignment (Cabinet Domain) — delay antar driver dalam 1 kabinet',
    en: 'Driver Alignment (Cabinet Domain) — delay between drivers in 1 cabinet',
  },
  rev_crossover_title: {
    id: 'Crossover (Cabinet Domain) — per grup driver (Multi-Way)',
    en: 'Crossover (Cabinet Domain) — per driver group (Multi-Way)',
  },
  rev_array_not_ready: {
    id: 'Array 3D belum siap. Buka tab Array dulu.',
    en: 'Array 3D is not ready yet. Open the Array tab first.',
  },
  rev_apply_array_run_sim_hint: {
    id: '\n\nPastikan sudah menjalankan simulasi di Designer (atau Multi-Way) dulu, supaya model kabinet aktif tersedia untuk Array.',
    en: "\n\nMake sure you've run a simulation in Designer (or Multi-Way) first, so an active cabinet model is available for Array.",
  },
  rev_mw_active_single_box_only: {
    id: '⚠ Mode Multi-Way aktif — Reverse Design Engine menyelesaikan SATU box/port, tidak berlaku untuk desain multi-grup. Matikan Multi-Way dulu untuk pakai fitur ini.',
    en: "⚠ Multi-Way mode is active — the Reverse Design Engine solves ONE box/port and doesn't apply to a multi-group design. Turn off Multi-Way first to use this feature.",
  },
  rev_chart_popped_out: {
    id: 'Grafik ini sedang di-pop-out (jendela mengambang) dari tab Simulation. Tutup jendela itu dulu untuk melihatnya di sini.',
    en: 'This chart is currently popped out (floating window) from the Simulation tab. Close that window first to see it here.',
  },
  rev_open_array_tab_first: {
    id: 'Buka tab Array dulu untuk memuat desain kabinet.',
    en: 'Open the Array tab first to load the cabinet design.',
  },
  // Markup: the ">" is escaped.
  rev_mw_not_active: {
    id: 'Mode Multi-Way belum aktif — aktifkan di tab Simulation &gt; Multi-Way System untuk atur crossover per grup di sini.',
    en: 'Multi-Way mode is not active — enable it in Simulation &gt; Multi-Way System to set the crossover per group here.',
  },
  rev_mw_not_ready: { id: '⚠ Multi-Way belum siap', en: '⚠ Multi-Way is not ready' },
}

import type { TextTable } from './text-table'

/** The single-driver design and the interior designer. */
export const design: TextTable = {
  driver_facing_label: { id: 'Arah Hadap (°)', en: 'Driver Facing Angle (°)' },
  designer_no_segments: {
    id: 'Belum ada segmen. Tambahkan duct atau chamber.',
    en: 'No segments yet. Add a duct or a chamber.',
  },
  designer_add_duct_for_cutlist: {
    id: 'Tambahkan minimal 1 duct untuk melihat cut-list.',
    en: 'Add at least 1 duct to see the cut list.',
  },
  designer_cutlist_load_failed: {
    id: 'Gagal memuat cut-list dari server.',
    en: 'Could not load the cut list from the server.',
  },
  designer_not_ready: { id: 'Designer belum siap', en: 'Designer is not ready yet' },
  not_simulated_yet: { id: '— (belum disimulasikan)', en: '— (not simulated yet)' },
  port_length_actual: { id: ' (aktual)', en: ' (actual)' },
  port_length_recommendation: {
    id: ' (rekomendasi — belum dikonfirmasi)',
    en: ' (recommendation — not confirmed yet)',
  },
  panels_for_butt_joints: {
    id: 'Ukuran panel untuk butt joint. Shell Cut-List DXF menambahkan sambungan yang dipilih.',
    en: 'Panel sizes are for butt joints. The Shell Cut-List DXF adds the chosen joint.',
  },
  des_no_acoustic_divider_note: {
    id: 'Belum ada V-Shelf dengan role "acoustic_divider" di desain ini — tandai sekat yang benar-benar memisahkan volume akustik (bukan brace biasa, lihat toggle 🔊 Acoustic / ⚙ Structural di editor elemen) supaya volume per-chamber bisa dihitung dari geometri nyata, bukan angka ketik manual.',
    en: 'No V-Shelf with the "acoustic_divider" role in this design yet — mark the panel that actually separates acoustic volume (not a regular brace, see the 🔊 Acoustic / ⚙ Structural toggle in the element editor) so per-chamber volume can be computed from real geometry instead of a manually typed number.',
  },
  des_mixed_axis_dividers: {
    id: 'Ada acoustic_divider dengan axis campuran (lateral + transverse) dalam satu desain — ini butuh partisi 3D sungguhan yang belum dimodelkan (chamber L-shape dsb). Pakai satu axis saja untuk SEMUA divider akustik.',
    en: "There are acoustic_dividers with mixed axes (lateral + transverse) in one design — this needs a real 3D partition that isn't modeled yet (L-shaped chambers etc.). Use just one axis for ALL acoustic dividers.",
  },
  des_no_acoustic_divider_short: {
    id: 'Belum ada V-Shelf dengan role "acoustic_divider" di desain ini.',
    en: 'No V-Shelf with the "acoustic_divider" role in this design yet.',
  },
  des_hbrace_hint: {
    id: 'Klik di TOP PLAN untuk tiap sudut H-Brace. Klik dekat titik pertama atau double-click untuk selesai (min. 3 titik), Esc untuk batal.',
    en: 'Click in TOP PLAN for each H-Brace corner. Click near the first point again or double-click to finish (min. 3 points), Esc to cancel.',
  },
  des_no_port: {
    id: 'Desain ini tidak punya port untuk ditempatkan; grup driver membawa port sendiri.',
    en: 'This design has no port to place; driver groups bring their own.',
  },
  des_panel_position_warning: {
    id: ' — posisi panel ini jauh dari posisi real driver {group}, cek lagi',
    en: " — this panel is far from driver {group}'s real position, check it again",
  },
  des_panel_position_warning_long: {
    id: ' PERINGATAN: posisi panel ini (nx/nz) jauh dari posisi real driver ini — kemungkinan panel/driver yang salah.',
    en: " WARNING: this panel's position (nx/nz) is far from this driver's real position — probably the wrong panel or driver.",
  },
  des_name_required: {
    id: 'Nama tidak boleh kosong — dibatalkan.',
    en: 'Name cannot be empty — cancelled.',
  },
}

import type { TextTable } from './text-table'

/** The Array workspace, the venue plan and the subwoofer designer. */
export const array: TextTable = {
  array_mode_design: '🧊 Array Design',
  array_mode_meas: { id: '🎤 Pengukuran (Live)', en: '🎤 Measurement (Live)' },
  array_design_settings: { id: '⚙ Pengaturan desain', en: '⚙ Design Settings' },
  array_toolbar_title: { id: 'Pengaturan Array Design', en: 'Array Design Settings' },
  array_model_label: 'Model',
  array_load_cabinet_preset: { id: '🔄 Muat Preset Kabinet', en: '🔄 Load Cabinet Preset' },
  array_add_speaker: '+ Speaker',
  array_role_label: { id: 'Peran array', en: 'Array role' },
  array_role_outfill: { id: 'Outfill (kiri+kanan)', en: 'Outfill (left+right)' },
  array_role_subarray: { id: 'Sub array (4 unit)', en: 'Sub array (4 units)' },
  array_add_array: '+ Array',
  array_add_mic: { id: '+ Mikrofon', en: '+ Microphone' },
  array_add_wall: { id: '+ Dinding/Objek', en: '+ Wall/Object' },
  array_add_area: { id: '+ Area (Balkon)', en: '+ Area (Balcony)' },
  array_auto_splay_all: { id: '⟲ Auto-Splay Semua', en: '⟲ Auto-Splay All' },
  array_export_qsd: { id: '⬇ Ekspor .qsd', en: '⬇ Export .qsd' },
  array_import_qsd: { id: '⬆ Impor .qsd', en: '⬆ Import .qsd' },
  array_subspacing_label: {
    id: 'Jarak antar box (sub lepas saja)',
    en: 'Box spacing (standalone subs only)',
  },
  array_subcomposer_auto: { id: 'Auto (pakai Goal di atas)', en: 'Auto (use Goal above)' },
  array_subcomposer_saran: {
    id: '⭐ Saran (bandingkan ke-4 pola)',
    en: '⭐ Suggest (compare 4 patterns)',
  },
  array_zone_label: { id: 'Zona', en: 'Zone' },
  array_add_zone: { id: '+ Zona', en: '+ Zone' },
  array_mic_label: { id: 'Mikrofon', en: 'Microphone' },
  array_wall_obj_label: { id: 'Dinding / Objek', en: 'Wall / Object' },
  array_weight_a: { id: 'dBA · telinga', en: 'dBA · ear' },
  array_weight_c: 'dBC · bass',
  array_weight_z: 'dBZ · linear',
  array_mode_coherent: { id: 'Koheren', en: 'Coherent' },
  array_mode_power: { id: 'Daya (tanpa interferensi)', en: 'Power (no interference)' },
  array_resolution_label: { id: 'Resolusi', en: 'Resolution' },
  array_color_label: { id: 'Warna', en: 'Color' },
  array_color_fixed: { id: 'Tetap', en: 'Fixed' },
  array_color_auto: { id: 'Otomatis', en: 'Auto' },
  array_color_red: { id: 'Merah', en: 'Red' },

  calib_click_first_point: {
    id: 'Klik untuk menambah titik denah. Klik titik pertama lagi untuk menutup.',
    en: 'Click to add a floor-plan point. Click the first point again to close the shape.',
  },
  calib_click_point1: {
    id: 'Kalibrasi: klik titik PERTAMA pada denah (dua titik berjarak diketahui).',
    en: 'Calibration: click the FIRST point on the floor plan (two points of a known distance apart).',
  },
  calib_click_point2: { id: 'Kalibrasi: klik titik KEDUA.', en: 'Calibration: click the SECOND point.' },
  venue_click_place_array: {
    id: 'Klik posisi array di denah.',
    en: 'Click the array position on the floor plan.',
  },

  dir_status_horn_curve: {
    id: 'Pola vertikal/horizontal memakai kurva directivity hasil simulasi dari sudut dan mulut horn yang diketik; belum data polar pabrikan.',
    en: "The vertical/horizontal pattern uses the directivity curve simulated from the horn's typed angles and mouth; no manufacturer's polar data yet.",
  },
  dir_status_horn_geom: {
    id: 'Arah suara diperkirakan dari sudut dan mulut horn yang diketik; belum data polar pabrikan.',
    en: "Directivity is estimated from the horn's typed angles and mouth; no manufacturer's polar data yet.",
  },
  dir_status_generic: {
    id: 'Tidak ada polar/horn directivity untuk kabinet aktif. Peta memakai pendekatan generik 90° × 60° dan bisa salah untuk balkon atau off-axis.',
    en: 'The active cabinet has no polar data or horn directivity. The map uses a generic 90° × 60° approximation and can be wrong for balconies or off-axis.',
  },
  csv_empty_or_header_only: {
    id: 'CSV kosong atau cuma header',
    en: 'The CSV is empty or holds only a header',
  },
  csv_invalid_freq_header: {
    id: 'Kolom frekuensi tidak valid. Contoh header yang benar: angle,125,250,500,1000,2000',
    en: 'No valid frequency columns. Expected a header such as: angle,125,250,500,1000,2000',
  },
  mesh_format_unsupported: {
    id: 'Format tidak didukung -- gunakan file .glb, .gltf, atau .obj.',
    en: 'Unsupported format -- use a .glb, .gltf, or .obj file.',
  },
  mesh_obj_loader_unavailable: {
    id: 'Loader OBJ tidak tersedia di build ini (mis. Android Zade).',
    en: 'OBJ loader is not available in this build (e.g. Android Zade).',
  },
  mesh_gltf_loader_unavailable: {
    id: 'Loader GLTF tidak tersedia di build ini (mis. Android Zade).',
    en: 'GLTF loader is not available in this build (e.g. Android Zade).',
  },
  mesh_file_too_large: {
    id: 'Ukuran file terlalu besar (maksimum 80 MB) -- gunakan versi low-poly/terkompresi.',
    en: 'File is too large (80 MB max) -- use a low-poly/compressed version.',
  },
  mesh_heatmap_mobile_confirm: {
    id: 'Fitur ini berat untuk perangkat sentuh/mobile dan bisa membuat app terasa lemot sesaat setelah tiap perubahan. Lanjutkan mengaktifkan?',
    en: 'This feature is heavy on touch/mobile devices and can make the app feel sluggish right after each change. Enable it anyway?',
  },
  quorsel_model_no_sim: {
    id: 'Belum ada hasil simulasi kabinet untuk dimuat. Jalankan simulasi di tab Simulation dulu (Multi-Way atau single-driver), baru klik tombol ini lagi.',
    en: 'There is no cabinet simulation result to load yet. Run a simulation in the Simulation tab first (Multi-Way or single-driver), then click this button again.',
  },
  quorsel_model_updated: { id: 'Preset kabinet diperbarui', en: 'Cabinet preset updated' },
  quorsel_model_loaded: { id: 'Preset kabinet dimuat', en: 'Cabinet preset loaded' },
  quorsel_model_now_in_dropdown: {
    id: ' — sekarang ada di dropdown Model.',
    en: ' — now available in the Model dropdown.',
  },
  array_splay_no_audience: {
    id: 'Tidak ada penonton di depan {names}: tilt dan splay tidak diubah.',
    en: 'There is no audience in front of {names}: tilt and splays are unchanged.',
  },
  array_gang_delay_stopped: {
    id: 'Delay bergeser {ms} ms: yang paling awal sudah di 0 ms.',
    en: 'The delays moved by {ms} ms: the earliest is at 0 ms.',
  },
  array_headroom_meaning: {
    id: 'Sejauh mana puncak sinyal berada di bawah target. Nilai minus: puncaknya melampaui target, jadi target itu tercapai.',
    en: 'How far the signal peaks stay below the target. Negative: the peaks exceed the target, so the system reaches it.',
  },
  array_align_all_seats: {
    id: 'Untuk semua kursi, pilih mikrofon di tengah penonton: "+ Mikrofon" menaruhnya di sana. Yang pertama tampil berdiri dekat panggung. Menara delay di samping atau di belakang mikrofon mengikuti speaker utama di kursinya sendiri.',
    en: 'For all seats, choose a microphone in the middle of the audience, where "+ Microphone" puts a new one. The one shown at first stands near the stage. Delay towers beside or beyond the microphone follow the mains at their own seats.',
  },
  array_align_second_area: {
    id: 'Untuk dua area, misalnya di dua menara delay, selaraskan masing-masing selagi seluruh sisi seberangnya dimatikan, speaker utamanya juga.',
    en: 'For two areas, such as those of two delay towers, align each while the whole other side is muted, its main speaker too.',
  },
  array_duplicate_flip: {
    id: 'Balik polaritas: untuk baris di belakang, bukan sisi seberang',
    en: 'Invert polarity: for a row behind, not for the other side',
  },
  csv_select_speaker_first: {
    id: 'Pilih speaker dulu sebelum impor polar CSV.',
    en: 'Select a speaker before importing a polar CSV.',
  },

  subcomp_need1_top: {
    id: 'Butuh minimal 1 speaker sub (passband ≤150Hz) untuk anchor ke top — ketemu ',
    en: 'Need at least 1 sub speaker (passband ≤150Hz) to anchor to top — found ',
  },
  subcomp_need2_subtosub: {
    id: 'Butuh minimal 2 speaker sub (passband ≤150Hz) untuk Sub Designer sub-ke-sub — ketemu ',
    en: 'Need at least 2 sub speakers (passband ≤150Hz) for sub-to-sub Sub Designer — found ',
  },
  subcomp_no_top_speaker: {
    id: 'Anchor "top" dipilih tapi tidak ada speaker TOP (passband >150Hz) di project ini — tambah array utama dulu, atau pakai anchor sub-ke-sub.',
    en: 'Anchor "top" was chosen but there\'s no TOP speaker (passband >150Hz) in this project — add a main array first, or use the sub-to-sub anchor.',
  },
  subcomp_cardioid_no_rear_facing: {
    id: 'Cardioid belum bisa dihitung: belum ada kabinet yang menghadap ke belakang. Tandai kabinet belakang di tabel Per-kabinet, lalu klik Jalankan lagi. Delay dan polaritas belum diubah.',
    en: "Cardioid can't be computed yet: no cabinet is facing backward. Mark a rear cabinet in the Per-cabinet table, then click Run again. Delay and polarity haven't been changed.",
  },
  subcomp_cardioid_rows_too_close: {
    id: 'Cardioid belum bisa dihitung: baris depan dan belakang belum cukup terpisah. Atur jarak depan-belakang minimal 0,05 m, lalu klik Jalankan lagi. Untuk baris pada kedalaman yang sama, pilih Maxout. Delay dan polaritas belum diubah.',
    en: "Cardioid can't be computed yet: the front and rear rows aren't separated enough. Set a front-back gap of at least 0.05 m, then click Run again. For rows at the same depth, pick Maxout instead. Delay and polarity haven't been changed.",
  },
  subcomp_cardioid_no_use: {
    id: 'Cardioid tidak tercapai: dengan jarak baris dan tuning ini, suara ke belakang tetap hampir sekeras ke depan. Ubah jaraknya atau kosongkan tuning, lalu klik Jalankan lagi. Delay dan polaritas belum diubah.',
    en: "No cardioid can be reached: with this row distance and tuning, the rear stays almost as loud as the front. Change the distance or clear the tuning, then click Run again. Delay and polarity haven't been changed.",
  },
  subcomp_endfire_one_row: {
    id: 'End-fire belum bisa dihitung: semua sub berdiri di satu baris. Tambah baris di belakangnya, minimal 0,05 m, lalu klik Jalankan lagi. Delay dan polaritas belum diubah.',
    en: "End-fire can't be computed yet: all subs stand in one row. Add a row at least 0.05 m behind it, then click Run again. Delay and polarity haven't been changed.",
  },
  subcomp_candidates_need1_top: {
    id: 'Butuh minimal 1 speaker sub untuk anchor ke top.',
    en: 'Need at least 1 sub speaker to anchor to top.',
  },
  subcomp_candidates_need2: {
    id: 'Butuh minimal 2 speaker sub untuk membandingkan pola susunan.',
    en: 'Need at least 2 sub speakers to compare array patterns.',
  },
  subcomp_goal_arcdelay_label: 'Arc delay 90°',
  subcomp_goal_arcdelay_desc: {
    id: 'Box tetap lurus, delay membentuk kurva virtual 90° — sebar lebih rata kiri-kanan.',
    en: 'Boxes stay in a straight line, delay forms a virtual 90° curve — more even left-right spread.',
  },
  subcomp_goal_cardioidarc_label: 'Cardioid + Arc 90°',
  subcomp_goal_cardioidarc_desc: {
    id: 'Cari cardioid depan-belakang, lalu tambahkan delay busur per kolom tanpa mengubah polaritas.',
    en: 'Find front-back cardioid first, then add per-column arc delay without changing polarity.',
  },
  subcomp_goal_maxout_label: 'Broadside (maxout)',
  subcomp_goal_maxout_desc: {
    id: 'Semua sub sefase, output maksimal ke depan.',
    en: 'All subs in phase, maximum output forward.',
  },
  subcomp_goal_endfire_label: 'End-fire',
  subcomp_goal_endfire_desc: {
    id: 'Sub ditumpuk depan-belakang, delay bertingkat — dorong ke depan, tolak ke belakang panggung.',
    en: 'Subs stacked front-to-back with staggered delay — pushes forward, rejects toward the stage.',
  },
  subcomp_goal_cardioid_label: { id: 'Cardioid (cari delay)', en: 'Cardioid (search for delay)' },
  subcomp_goal_cardioid_desc: {
    id: 'Cari delay+polaritas per sub untuk menolak suara ke belakang panggung.',
    en: 'Searches delay+polarity per sub to reject sound toward the stage.',
  },
  subcomp_no_top_for_align: {
    id: 'Tidak ada speaker TOP (passband >150Hz) di project ini untuk dijadikan acuan.',
    en: "There's no TOP speaker (passband >150Hz) in this project to use as a reference.",
  },
  subcomp_none_placeholder: { id: '(tidak ada)', en: '(none)' },
  subcomp_sub_top_summary: 'Sub (≤150Hz): {subs} · TOP (>150Hz): {tops}',
  subcomp_not_enough_subs: {
    id: 'Belum cukup sub untuk disusun (minimal 2). Terdeteksi {n} box TOP — rekomendasi awal:',
    en: 'Not enough subs to compose yet (minimum 2). Detected {n} TOP box(es) — initial recommendation:',
  },
  subcomp_no_group: {
    id: 'Sub di sini berdiri lepas. Grup sub punya grid, pantulan lantai, baris cardioid, dan "📐 Auto align ke TOP":',
    en: 'The subs here stand alone. A sub group has a grid, the floor\'s reflection, cardioid rows and "📐 Auto align ke TOP":',
  },
  subcomp_sub_count_label: { id: 'Jumlah sub ', en: 'Sub count ' },
  subcomp_apply: { id: '✓ Terapkan', en: '✓ Apply' },
  subcomp_rec_hint: {
    id: '(perkiraan ~1 sub per 2 TOP, bisa diubah sebelum diterapkan)',
    en: '(estimate ~1 sub per 2 TOP, can be changed before applying)',
  },
  subcomp_no_top_no_sub: {
    id: 'Belum ada TOP array dan belum ada sub. Desain TOP dulu di tab ini (atau tambah sub manual via "+ Array") supaya Sub Designer punya acuan jumlah.',
    en: 'No TOP array and no sub yet. Design the TOP array in this tab first (or add subs manually via "+ Array") so Sub Designer has a count to work from.',
  },
  subcomp_anchor_top_note: {
    id: ' — posisi/delay TOP tidak diubah',
    en: ' — TOP position/delay unchanged',
  },
  subcomp_anchor_top_label: 'Anchor: TOP array (',
  subcomp_layout_changed: {
    id: 'Letak kabinet berubah setelah delay ini dihitung. Klik Jalankan lagi.',
    en: 'The cabinets have moved since these delays were designed: run again.',
  },
  subcomp_outdated: {
    id: 'Sub atau venue berubah setelah ini dihitung: jalankan lagi.',
    en: 'The subs or the venue have changed since this was computed: run again.',
  },
  subcomp_unchanged: {
    id: 'Tidak ada yang diubah: sub sudah disetel begini.',
    en: 'Nothing was changed: the subs are already set like this.',
  },
  subcomp_early_top: {
    id: 'Sub tiba {ms} ms setelah TOP "{top}", walau tanpa delay. Yang perlu tambahan delay {ms} ms adalah TOP ini, dan semua TOP lain yang bermain bersamanya.',
    en: 'The subs arrive {ms} ms after TOP "{top}", even without delay. It is this TOP that needs {ms} ms more delay, and so does every other TOP that plays in time with it.',
  },
  subcomp_result_front: { id: 'Depan: ', en: 'Front: ' },
  subcomp_result_rear: { id: 'Belakang: ', en: 'Rear: ' },
  subcomp_result_stage: { id: 'Ke panggung: ', en: 'To stage: ' },
  subcomp_search_limit_warning: {
    id: 'Peringatan: pencarian menyentuh batas {ms} ms; hasil perlu diperiksa.',
    en: 'Warning: the search hit the {ms} ms limit; the result should be checked.',
  },
  subcomp_polarity_inverted: { id: ' · polaritas dibalik', en: ' · polarity inverted' },
  subcomp_spacing_need_value: { id: 'Isi jarak (m) dulu.' },
  subcomp_spacing_all_grouped: {
    id: 'Semua sub di sini tergabung dalam grup — atur jaraknya di "Susunan grid" pada panel grup itu sendiri.',
  },
  subcomp_spacing_no_column: {
    id: 'Cardioid dan end-fire butuh minimal 2 sub lepas yang berdiri berdekatan, paling jauh 3 m satu dari yang lain. Belum ada yang dipindah.',
    en: 'A cardioid and an end-fire need at least 2 standalone subs near each other, at most 3 m apart. Nothing was moved.',
  },
  subcomp_reset_inverted: {
    id: 'Polaritas {n} kabinet masih terbalik: "Maxout" mengembalikannya.',
    en: 'Still inverted: {n} cabinet(s). "Maxout" turns them back.',
  },
  array_not_stored: {
    id: '⚠ Venue ini tidak tersimpan: penyimpanan browser penuh atau diblokir. Simpan sebagai file desain.',
    en: '⚠ This venue is not stored: the browser’s storage is full or blocked. Save it as a design file.',
  },
}

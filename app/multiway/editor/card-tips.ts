/** What the controls of a group's card say when the pointer rests on them. */
export const TIPS = {
  boxType: 'Label box dasar — bisa dipilih kapan saja, tidak dikunci oleh Internal Network di bawah.',
  volumeOfChain: 'Volume dari total chamber segmen, bukan field ini',
  geometry:
    'Dihitung dari posisi V-Shelf acoustic divider di Designer (mengikuti bentuk box), bukan diketik — chamber yang sama dengan yang dibaca AI. Grup dalam satu chamber membaginya menurut Vol(L) mereka sekarang, dan "Pakai" mengisi semuanya sekaligus.',
  tuningOfChain: 'Tuning muncul dari geometri duct, bukan field ini, saat Internal Network aktif',
  polarity: 'Balik kalau ada notch di crossover',
  acoustic:
    'Posisi fisik depan(-)/belakang(+) relatif titik referensi (mm) — dipakai untuk array factor directional, bukan cuma on-axis.',
  lateral: 'Posisi fisik kiri(-)/kanan(+) relatif titik referensi (mm) — mis. driver side-firing.',
  facing:
    '0 depan, 90 kanan, -90 kiri, 180 belakang, atau sudut bebas. Hanya simbol di Designer yang berputar; simulasi menganggap tiap grup sumber omnidirectional.',
  vertical:
    'Posisi fisik bawah(+)/atas(-) relatif titik referensi (mm) — juga dipakai untuk array factor directional.',
  delay:
    'Delay elektrik (DSP) tambahan, terpisah dari posisi fisik — dibutuhkan untuk cardioid sungguhan. Resep klasik: delay (ms) = jarak (m) / 343 × 1000 pada driver belakang, dengan polaritasnya dibalik.',
  gain: 'Trim gain DSP untuk menyamakan level grup ini dengan grup lain. Berlaku untuk seluruh sinyal grup sebelum crossover dan array factor, tanpa mengubah SPL1W driver. 0 = tidak berubah.',
  basket:
    'Basket OD sebenarnya (inch) -- untuk gambar simbol driver dan lubangnya di Engineering Drawing, bukan untuk perhitungan akustik. Kosongkan untuk estimasi dari Sd.',
  chamber:
    'Kepemilikan chamber, hanya metadata: tidak mengubah volume grup. Teks bebas, tidak terbatas dua chamber. Kosong = belum diset.',
  mute: 'Grup yang di-mute tidak ikut dalam empat kurva SPL gabungan (depan, belakang, kiri, kanan), supaya dua grup bisa di-align sendiri. Grup tetap disimulasikan, dengan band dan metriknya sendiri.',
  preset:
    'Memuat parameter T/S driver asli ke grup ini: menimpa field T/S di bawah, tanpa mengubah box, posisi atau crossover. Menampilkan model aktif yang persis sama dengan katalog, dan kosong lagi setelah field T/S diubah manual.',
  portLength:
    'Panjang fisik port yang benar-benar dibangun. Kosong = panjang rekomendasi solver (belum tentu dibangun). Bila diisi, Fb dihitung ulang dengan rumus Helmholtz yang sama dengan rekomendasi.',
}

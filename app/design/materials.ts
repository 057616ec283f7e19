/*
 * Holds what the design page shows per cabinet material and finish: fill colours for drawings and
 * advice texts, plus lookups by the form's value. The physical constants come from the shared
 * `MAT_INFO`. The figures inside the advice are plain text, so changing a constant there leaves
 * them as they are. A new material needs an entry in `MAT_INFO`, a fill and an advice text; the
 * type of `MATERIAL_ADVICE` makes the compiler demand the last, while `FILLS` carries no such
 * annotation of its own.
 */
import { MAT_INFO, ofMaterial } from '../../contract/shell-materials'
import type { Shell } from '../../contract/simulation'

/** Fill of each material in drawings. */
const FILLS = { mdf: '#2a3040', birch: '#3a3020', hdf: '#201a15', particle: '#2d2820', solid: '#352a18' }

/**
 * Takes any string, since the form gives its values as plain text. What a key outside the table
 * yields is decided by `ofMaterial` and not here.
 */
export const materialOf = (key: string) => ofMaterial(MAT_INFO, key)
/**
 * Goes through the same lookup as the constants, so an unlisted key is handled by one rule for
 * both tables. The keys of `FILLS` therefore have to match those of `MAT_INFO`.
 */
export const materialFill = (key: string) => ofMaterial(FILLS, key)

/** Advice per material. Between ** and ** it is bold. */
export const MATERIAL_ADVICE: Readonly<Record<Shell['material'], string>> = {
  mdf: "**MDF 18mm** — Pilihan optimal: density 750 kg/m³, Young's Modulus 3.5 GPa. Panel resonansi terdam dengan baik (η=0.05). Gunakan dengan acoustic foam 2cm di semua dinding internal. Rekomendasi bracing: single H-brace untuk kotak <60L, double H-brace untuk >60L.",
  birch:
    '**Birch Plywood 18mm** — 20% lebih ringan dari MDF (620 kg/m³), rigiditas lebih tinggi (6.5 GPa). Butuh bracing lebih banyak karena panel resonansi lebih tinggi. Ideal untuk PA speaker portable. Tambahkan bitumen pad 2mm sebelum foam untuk meredam ringing.',
  hdf: '**HDF 18mm** — Density tertinggi (900 kg/m³), loss factor terbaik (η=0.06). Untuk touring speaker >130 dB SPL. Mahal namun eliminasi panel coloration secara efektif. Tidak perlu bracing sepadat MDF.',
  particle:
    '**Particle Board 18mm** — Budget option. Stiffness rendah (2.5 GPa) — butuh bracing intensif dan damping penuh. Cocok untuk prototype indoor speaker statis. Hindari untuk outdoor atau PA.',
  solid:
    '**Solid Wood 18mm** — Estetika premium, rigiditas tinggi (8.0 GPa). Resonansi unik yang sulit dikendalikan. Butuh treatment internal ekstensif. Pilih walnut/oak untuk bookshelf hi-fi.',
}

/** Advice per exterior finish, by the values of the form's `finishType` list. */
export const FINISH_ADVICE: Readonly<Record<string, string>> = {
  carpet:
    'Carpet Duratex hitam — standar industri PA speaker. Tahan lama, menyerap benturan. Pasang dengan spray adhesive, stretching di sudut. Kombinasikan dengan **metal dog-ear corners** untuk proteksi maksimal.',
  doff: 'Cat doff hitam (matte black) — tampilan profesional studio. Primer MDF wajib (2 lapis sealer MDF edge), lalu cat waterborne acrylate doff. **Sanding 320 grit** antar lapisan.',
  texture:
    'Textured automotive paint — tahan goresan, tampilan premium. Gunakan spray tekstur atau roller khusus. Sealer MDF wajib. Finishing: clear coat semi-gloss.',
  vinyl:
    'Vinyl wrap — bisa dibentuk ke sudut dengan heat gun. Pilih adhesive-backed PVC 0.5mm. **Bersihkan permukaan 99% IPA** sebelum aplikasi.',
  veneer:
    'Wood veneer natural — estetika high-end. Gunakan paper-backed veneer, aplikasi dengan iron-on atau cold press. Finishing: 3 lapis oil-based varnish + wax polish.',
  gloss:
    'High gloss lacquer — tampilan grand piano. Permukaan MDF harus filler 2 lapis + sanding super halus (600 grit). Cat lacquer nitrocellulose. **Butuh skill finishing tinggi.**',
}

/*
 * Keeps the fixed loudspeaker models and hands them out as catalogues. Fields that variants of one
 * cabinet have in common sit in constants, which are spread into the entries of `PRESETS`; what an
 * entry writes after the spread wins. `PRESETS` itself stays private: `presetCatalogue`
 * deep-copies it on each call, so nested objects such as `rearLeak` aren't shared between
 * catalogues either. `MODELS` is one such copy, made when the module loads.
 */
import type { LoudspeakerModel } from './loudspeaker-model'

/**
 * Models by key, in the order in which the pickers list them. Keys come from files, so this is a `Map`: a key such
 * as "constructor" is an ordinary one. `set` keeps the place of a key that it replaces.
 */
export type Catalogue = Map<string, LoudspeakerModel>

/** The key of the model that is built from the cabinet designed in the rest of the window. */
export const PROJECT_CABINET = 'quorsel'

/**
 * The beam widens only below `fcH` and `fcV`, so 1 Hz keeps the angle at 360° over the whole
 * audible range.
 */
const OMNI = { bwH: 360, fcH: 1, bwV: 360, fcV: 1 }
/**
 * Written out as 0 because `rearLeak` is optional in the model. `structuredClone` keeps shared
 * references within one copy, so models of the same catalogue go on sharing this object: replace a
 * model's `rearLeak` rather than changing it in place.
 */
const NO_REAR_LEAK = { at100Hz: 0 }
/**
 * Decibels lost behind the cabinet, which `dirDb` adds on the horizontal axis only. It makes an
 * otherwise omnidirectional box quieter at the back. The B112 has it too, although its upper edge
 * of 250 Hz keeps it out of the subwoofers.
 */
const SUB_REAR_LEAK = { at100Hz: 6 }

/**
 * Lacks `bwH`, which each Panflex setting must add; the type of `PRESETS` rejects an entry without
 * it. `spl` is the peak of 147 dB less 12 dB, an estimate and no official figure. Below `fcV` the
 * height grows: 10° at 9 kHz becomes 100° at 900 Hz. `as const` keeps `kind` a literal, as a plain
 * string wouldn't fit the model's type.
 */
const K2 = {
  kind: 'array',
  spl: 135,
  peakSpl: 147,
  fcH: 300,
  bwV: 10,
  fcV: 9000,
  low: 35,
  high: 20000,
  rearLeak: NO_REAR_LEAK,
  elH: 0.4,
  w: 1.338,
  h: 0.4,
  d: 0.354,
  kg: 56,
  color: '#F1A85B',
  profileQuality: 'datasheet',
  splBasis: 'acuan kontinu kasar ≈135 dB dari peak 147 dB (CF4); bukan RMS resmi',
  dataSource: 'L-Acoustics K2 Product Spec Sheet 3.1 (07/24); polar/GLL belum dimuat',
} as const
/**
 * Shared by the 70° and 110° entries. The 90° one has a text of its own, because there the
 * simplification is in the horizontal angle: the real setting is asymmetric, but the model treats
 * it as symmetric.
 */
const K2_VERTICAL =
  'Vertikal 10° hanya asumsi sederhana; cakupan WST aktual bergantung jumlah kabinet dan curvature.'

/**
 * Lacks `spl` and `bwH`, since the two go together: 107 dB at 90°, 106 dB at 120°. Both levels are
 * sensitivities at 1 W and 1 m, not maxima, so they can't be compared directly with the K2's 135
 * dB.
 */
const STM_M28 = {
  kind: 'array',
  fcH: 900,
  bwV: 15,
  fcV: 9000,
  low: 60,
  high: 20000,
  rearLeak: NO_REAR_LEAK,
  elH: 0.234,
  w: 0.575,
  h: 0.234,
  d: 0.653,
  kg: 37,
  color: '#64C7A7',
  profileQuality: 'datasheet',
  dataSource: 'NEXO STM M28 User Manual / STM A&E Specifications; polar/GLL belum dimuat',
} as const

/**
 * Lacks `kg`, which differs between the two versions (85 and 61). `high` must stay at or below 150
 * Hz for `isSubRange` to count them as subwoofers. The slope of 24 dB per octave applies above
 * `high` only: 200 Hz is down 24 dB, whereas below 23 Hz the fixed 12 dB per octave holds.
 */
const STM_S118 = {
  kind: 'point',
  spl: 109,
  peakSpl: 143,
  ...OMNI,
  low: 23,
  high: 100,
  lpfSlopeDbOct: 24,
  rearLeak: SUB_REAR_LEAK,
  w: 0.575,
  h: 0.704,
  d: 0.73,
  color: '#43A99B',
  profileQuality: 'datasheet',
  splBasis: 'sensitivitas resmi 109 dB SPL (1 W/1 m); peak resmi 143 dB',
  dataSource: 'NEXO STM A&E Specifications Rev.02; polar belum dimuat',
} as const

/**
 * Lacks `spl`, `peakSpl` and `bwH`, which the three variants set. The pitch `elH` is 17 mm more
 * than the cabinet's height `h`, so neither can stand in for the other. The built-in cardioid
 * pattern isn't modelled, as the status text says; the rear leak is 0 here.
 */
const PANTHER = {
  kind: 'array',
  fcH: 600,
  bwV: 10,
  fcV: 9000,
  low: 55,
  high: 16000,
  rearLeak: NO_REAR_LEAK,
  elH: 0.394,
  w: 1.219,
  h: 0.377,
  d: 0.572,
  kg: 68,
  color: '#86A8FF',
  profileQuality: 'datasheet',
  dataSource: 'Meyer PANTHER datasheet; GLL 88.324.001.01_A_2503 belum diekstrak',
  directivityStatus:
    'PANTHER memiliki pola cardioid bawaan, tetapi polar belakang dan respons frekuensinya belum dimodelkan; beamwidth vertikal juga pendekatan.',
} as const

/**
 * Lacks the name and the size, so `sub18` and `kx18` differ in their dimensions but sound alike on
 * axis: same level, band, slope and rear leak. They also share the weight of 62 kg.
 */
const SUB_18 = {
  kind: 'point',
  spl: 136,
  ...OMNI,
  low: 32,
  high: 110,
  lpfSlopeDbOct: 24,
  rearLeak: SUB_REAR_LEAK,
  kg: 62,
  color: '#9AA3B2',
} as const

/**
 * Speakers refer to a model by its key, and the example project uses `la10`, `sub18` and `ff5`, so
 * renaming a key breaks those references. The order written here becomes the catalogue's order.
 * That holds for keys like these, but JavaScript would move one that is a whole number, such as
 * "15", to the front.
 */
const PRESETS: Record<string, LoudspeakerModel> = {
  la10: {
    name: 'Line array 2×10″',
    kind: 'array',
    spl: 140,
    bwH: 110,
    fcH: 600,
    bwV: 10,
    fcV: 9000,
    low: 60,
    high: 18000,
    rearLeak: NO_REAR_LEAK,
    elH: 0.28,
    w: 0.75,
    d: 0.5,
    kg: 42,
    color: '#6AA8E0',
  },
  adamsonE12: {
    name: 'Adamson E12 · data spesifikasi',
    kind: 'array',
    spl: 133,
    peakSpl: 145,
    bwH: 110,
    fcH: 600,
    bwV: 8,
    fcV: 9000,
    low: 60,
    high: 18000,
    rearLeak: NO_REAR_LEAK,
    elH: 0.358,
    w: 1.111,
    h: 0.32,
    d: 0.543,
    kg: 59.9,
    color: '#63B3ED',
    profileQuality: 'datasheet',
    splBasis: 'acuan kontinu perkiraan: peak 145 dB dengan crest factor 12 dB',
    dataSource: 'Adamson E12 product data; GLL E-Series V5.0 belum diekstrak',
    directivityStatus: 'Sudut nominal 110° × 8°; polar menurut frekuensi belum dimuat.',
  },
  laK2_70: {
    name: 'L-Acoustics K2 · Panflex 70° · data spesifikasi',
    ...K2,
    bwH: 70,
    directivityStatus: `Panflex 70° nominal. ${K2_VERTICAL}`,
  },
  laK2_90: {
    name: 'L-Acoustics K2 · Panflex 90° asimetris · data spesifikasi',
    ...K2,
    bwH: 90,
    directivityStatus:
      'Panflex 90° sebenarnya asimetris (35°/55° atau 55°/35°); simulator menyederhanakannya menjadi 90° simetris.',
  },
  laK2_110: {
    name: 'L-Acoustics K2 · Panflex 110° · data spesifikasi',
    ...K2,
    bwH: 110,
    directivityStatus: `Panflex 110° nominal. ${K2_VERTICAL}`,
  },
  nexoSTM_M46: {
    name: 'NEXO STM M46 · Main · data spesifikasi',
    kind: 'array',
    spl: 110,
    bwH: 90,
    fcH: 600,
    bwV: 10,
    fcV: 9000,
    low: 80,
    high: 20000,
    rearLeak: NO_REAR_LEAK,
    elH: 0.35,
    w: 0.575,
    h: 0.35,
    d: 0.715,
    kg: 59,
    color: '#4FC3B1',
    profileQuality: 'datasheet',
    splBasis: 'sensitivitas resmi 110 dB SPL (1 W/1 m), bukan SPL maksimum',
    dataSource: 'NEXO STM A&E Specifications Rev.02; polar/GLL belum dimuat',
    directivityStatus:
      'Cakupan nominal 90° × 10°. Beamwidth konstan adalah pendekatan; respons polar menurut frekuensi dan output maksimum array belum dimodelkan.',
  },
  nexoSTM_M28_90: {
    name: 'NEXO STM M28 · 90° · data spesifikasi',
    ...STM_M28,
    spl: 107,
    bwH: 90,
    splBasis: 'sensitivitas resmi 107 dB SPL (1 W/1 m), bukan SPL maksimum',
    directivityStatus:
      'Cakupan nominal 90° × 15°. Beamwidth konstan dan directivity menurut frekuensi masih pendekatan.',
  },
  nexoSTM_M28_120: {
    name: 'NEXO STM M28 · 120° · data spesifikasi',
    ...STM_M28,
    spl: 106,
    bwH: 120,
    splBasis: 'sensitivitas resmi nominal 106 dB SPL (1 W/1 m) untuk cakupan 120°',
    directivityStatus:
      'Cakupan nominal 120° × 15° (opsi horn/flange). Beamwidth konstan dan directivity menurut frekuensi masih pendekatan.',
  },
  nexoSTM_B112: {
    name: 'NEXO STM B112 · Bass · data spesifikasi',
    kind: 'point',
    spl: 107,
    peakSpl: 141,
    ...OMNI,
    low: 55,
    high: 250,
    lpfSlopeDbOct: 24,
    rearLeak: SUB_REAR_LEAK,
    w: 0.575,
    h: 0.35,
    d: 0.715,
    kg: 59,
    color: '#4FC3B1',
    profileQuality: 'datasheet',
    splBasis: 'sensitivitas resmi 107 dB SPL (1 W/1 m); peak resmi 141 dB',
    dataSource: 'NEXO STM A&E Specifications Rev.02; polar belum dimuat',
    directivityStatus:
      'Bass hybrid horn/bandpass. Disimulasikan omnidireksional; perubahan directivity terhadap frekuensi belum tersedia.',
  },
  nexoSTM_S118: {
    name: 'NEXO STM S118 · Sub · data spesifikasi',
    ...STM_S118,
    kg: 85,
    directivityStatus:
      'S118 bandpass dapat dipakai omni atau cardioid dengan preset prosesor. Preset polar cardioid dan batas konfigurasi belum dimodelkan; kabinet saat ini disimulasikan omni.',
  },
  nexoSTM_S118E: {
    name: 'NEXO STM S118-E · Sub ground-stack · data spesifikasi',
    ...STM_S118,
    kg: 61,
    directivityStatus:
      'Versi E ditujukan untuk ground-stack, tidak untuk digantung. Simulasi omni; preset polar cardioid belum dimodelkan.',
  },
  meyerPantherL: {
    name: 'Meyer Sound PANTHER-L · data spesifikasi',
    ...PANTHER,
    spl: 127.5,
    peakSpl: 150.5,
    bwH: 80,
    splBasis: 'AES75 maksimum linear 127,5 dBZ (referensi 1 m)',
  },
  meyerPantherM: {
    name: 'Meyer Sound PANTHER-M · data spesifikasi',
    ...PANTHER,
    spl: 126.5,
    peakSpl: 150.5,
    bwH: 95,
    splBasis: 'AES75 maksimum linear 126,5 dBZ (referensi 1 m)',
  },
  meyerPantherW: {
    name: 'Meyer Sound PANTHER-W · data spesifikasi',
    ...PANTHER,
    spl: 126.5,
    peakSpl: 149.5,
    bwH: 110,
    splBasis: 'AES75 maksimum linear 126,5 dBZ (referensi 1 m)',
  },
  la8: {
    name: 'Line array kompak 2×8″',
    kind: 'array',
    spl: 135,
    bwH: 100,
    fcH: 800,
    bwV: 12,
    fcV: 11000,
    low: 70,
    high: 18000,
    rearLeak: NO_REAR_LEAK,
    elH: 0.24,
    w: 0.6,
    d: 0.42,
    kg: 28,
    color: '#7FB8A4',
  },
  pt15: {
    name: 'Titik 15″ 60×40',
    kind: 'point',
    spl: 139,
    bwH: 60,
    fcH: 700,
    bwV: 40,
    fcV: 1200,
    low: 50,
    high: 17000,
    rearLeak: NO_REAR_LEAK,
    w: 0.48,
    h: 0.75,
    d: 0.5,
    kg: 38,
    color: '#C9A2E0',
  },
  pt12: {
    name: 'Titik 12″ 90×40',
    kind: 'point',
    spl: 135,
    bwH: 90,
    fcH: 900,
    bwV: 40,
    fcV: 1400,
    low: 60,
    high: 18000,
    rearLeak: NO_REAR_LEAK,
    w: 0.4,
    h: 0.62,
    d: 0.42,
    kg: 25,
    color: '#E0B26A',
  },
  ff5: {
    name: 'Front fill 5″ 100×100',
    kind: 'point',
    spl: 122,
    bwH: 100,
    fcH: 2000,
    bwV: 100,
    fcV: 2000,
    low: 90,
    high: 19000,
    rearLeak: NO_REAR_LEAK,
    w: 0.18,
    h: 0.26,
    d: 0.18,
    kg: 5,
    color: '#E08A6A',
  },
  sub18: { name: 'Subwoofer 18″ (preset umum)', ...SUB_18, w: 0.6, h: 0.55, d: 0.75 },
  kx18: {
    name: 'KX18 (1210 × 760 × 760 mm)',
    ...SUB_18,
    w: 1.21,
    h: 0.76,
    d: 0.76,
    geometrySource: 'quorsel_design.json',
  },
}

/** A fresh catalogue with the fixed models alone. Its entries may be changed without touching another catalogue. */
export const presetCatalogue = (): Catalogue => new Map(Object.entries(structuredClone(PRESETS)))

/**
 * The page's one catalogue: it lives as long as the page and is never saved. The arithmetic in this folder doesn't
 * read it, it gets a catalogue with the `AcousticScene`.
 */
export const MODELS: Catalogue = presetCatalogue()

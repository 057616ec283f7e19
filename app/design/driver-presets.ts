import { DRIVER_FIELDS, type DriverFigure } from '../../contract/driver-figures'

/** Thiele/Small values in the units of the form. */
type DriverPreset = Record<DriverFigure, number>

/** The level stands before the cone's area, other than in a project. */
const COLUMNS = DRIVER_FIELDS.toSpliced(DRIVER_FIELDS.indexOf('Sd'), 2, 'SPL1W', 'Sd')

/**
 * Key, label, then the values in the order of `COLUMNS`. The order of the drivers counts: whoever looks for one by its
 * values takes the first match. Those marked "(est.)" aren't their makers' figures, apart from power and level of the
 * compression drivers. Stored designs rest on them, so they stay.
 */
// biome-ignore format: one line per driver
const CATALOGUE: [key: string, label: string, ...values: number[]][] = [
  ['bc_de250_est', 'B&C DE250 1" compression driver (est.)', 800, 0.75, 0.85, 5, 0.03, 5.5, 0.11, 4.5, 0.6, 0.5, 60, 108.5, 10, 0.09],
  ['faital_hf108_est', 'FaitalPRO HF108 1" compression driver (est.)', 750, 0.72, 0.82, 5, 0.028, 5.5, 0.1, 4.8, 0.55, 0.5, 60, 109, 10, 0.11],
  ['faital_hf2000_est', 'FaitalPRO HF2000 2" compression driver (est.)', 600, 0.65, 0.72, 5.5, 0.05, 5.8, 0.15, 7, 1.1, 1, 100, 110, 20, 0.064],
  ['faital_8fe200', 'FaitalPRO 8FE200 8"', 80, 0.63, 0.66, 13, 16.1, 5.9, 0.44, 8.2, 15, 4.67, 130, 95, 209, 0.26],
  ['eminence_beta8a', 'Eminence Beta-8A 8"', 65, 0.38, 0.42, 4.95, 23.3, 6, 0.49, 9.6, 16, 3, 225, 93.7, 210, 0.375],
  ['bc_10cl51', 'B&C 10CL51 10"', 60, 0.39, 0.44, 3.8, 31, 5.2, 0.8, 12, 32, 6, 300, 96, 320, 0.22],
  ['faital_10pr300', 'FaitalPRO 10PR300 10"', 60, 0.27, 0.29, 5.8, 36.7, 5.4, 0.6, 14.1, 28.2, 4.92, 300, 98, 322, 0.25],
  ['eminence_kappa10a', 'Eminence Kappa Pro-10A 10"', 46, 0.2, 0.2, 10.1, 52.2, 6.5, 1.15, 18.8, 38, 3.2, 500, 97, 345, 0.32],
  ['faital_5fe120', 'FaitalPRO 5FE120 5"', 65, 0.48, 0.51, 7.4, 5.4, 5.4, 0.41, 6.9, 11, 5.25, 80, 88, 84, 0.545],
  ['faital_6fe200', 'FaitalPRO 6FE200 6.5"', 120, 0.67, 0.75, 6.2, 3.6, 5.9, 0.4, 8.2, 11.5, 4.67, 130, 95, 131, 0.153],
  ['bc_8ndl51', 'B&C 8NDL51 8"', 66, 0.37, 0.41, 3.6, 14, 5.3, 0.5, 12.4, 28, 7, 400, 94, 220, 0.208],
  ['bc_15ndl76', 'B&C 15NDL76 15"', 37, 0.22, 0.24, 4.5, 195, 5.3, 1.5, 22.5, 96, 7, 1000, 99.5, 855, 0.193],
  ['bc_18sw115', 'B&C 18SW115 18"', 32, 0.3, 0.32, 5.6, 187, 5.3, 1.9, 30.3, 275, 14, 1700, 97, 1210, 0.0899],
  ['bc_de750tn_est', 'B&C DE750TN compression driver (est.)', 600, 0.7, 0.8, 5, 0.04, 5.8, 0.14, 6, 1.2, 0.6, 220, 107.5, 14, 0.0586],
  ['lavoce_san184_03', 'LaVoce SAN184.03 18"', 36, 0.41, 0.45, 5, 180, 5.7, 2.13, 27.75, 230, 12.5, 3000, 93.7, 1220, 0.085],
  ['lavoce_wan123_00', 'LaVoce WAN123.00 12"', 49, 0.27, 0.28, 5.64, 79.5, 4.8, 0.69, 17.9, 53.1, 6.9, 1000, 95.8, 531, 0.199],
  ['lavoce_man062_00', 'LaVoce MAN062.00 6.5"', 103, 0.3, 0.34, 2.61, 4.44, 5.7, 0.31, 12.72, 13.3, 3.9, 500, 93, 132, 0.1795],
  ['lavoce_dn10142_est', 'LaVoce DN10.142 compression driver (est.)', 800, 0.75, 0.85, 5, 0.03, 5.5, 0.1, 4.5, 0.6, 0.5, 50, 107, 10, 0.09],
  ['jbl_2206h', 'JBL 2206H 12" (300W) (est.)', 55, 0.3, 0.32, 5.5, 77, 5.1, 1.5, 17.2, 102, 7, 300, 99, 530, 0.08],
  ['jbl_e140', 'JBL E140 15" (150W) (est.)', 30, 0.28, 0.3, 4.8, 220, 6, 2, 19.1, 140, 9, 150, 100, 855, 0.2],
  ['bc_12ps76', 'B&C 12PS76 12" (600W) (est.)', 58, 0.35, 0.38, 6.2, 55, 5.4, 1.1, 15.8, 75, 6, 600, 99.5, 530, 0.1],
  ['bc_12tbx100', 'B&C 12TBX100 12" (1000W)', 44, 0.23, 0.24, 6.23, 41.1, 3.6, 1.74, 22.9, 125, 9, 1000, 93, 531, 0.105],
  ['bc_15sw115', 'B&C 15SW115 15" (1000W) (est.)', 38, 0.33, 0.36, 5, 170, 5.6, 1.8, 20.5, 200, 14, 1000, 98, 855, 0.18],
  ['faital_12fh520', 'FaitalPRO 12FH520 (500W) (est.)', 50, 0.29, 0.31, 5.2, 70, 5.8, 1.2, 16.5, 88, 7.5, 500, 100, 530, 0.12],
  ['faital_15pr400', 'FaitalPRO 15PR400 (800W) (est.)', 35, 0.27, 0.29, 4.5, 200, 5.2, 2.1, 22, 170, 12, 800, 99, 855, 0.22],
  ['dayton_rss315', 'Dayton RSS315HF-4 12" Sub (est.)', 22, 0.41, 0.47, 5.3, 196, 3.4, 2.4, 13.7, 225, 24, 500, 88, 530, 0.23],
  ['dayton_um18', 'Dayton UM18-22 18" Sub (est.)', 18, 0.38, 0.44, 5, 450, 3, 3, 16, 590, 28, 1250, 90, 1140, 0.19],
  ['eminence_kappa15', 'Eminence Kappa 15A (est.)', 48, 0.31, 0.34, 4.8, 150, 6.2, 1.8, 18, 130, 8, 400, 99, 855, 0.09],
  ['eminence_lab15', 'Eminence LAB 15 (400W) (est.)', 38, 0.25, 0.27, 4.2, 180, 4.3, 1.4, 22, 165, 19, 400, 97, 855, 0.12],
  ['sb_sb17cac', 'SB Acoustics SB17CAC35-8 (est.)', 42, 0.42, 0.49, 4.5, 14, 6.5, 0.65, 7.8, 14, 6, 100, 87, 134, 1],
  ['sb_tw29r', 'SB Acoustics TW29R Tweeter (est.)', 520, 0.71, 0.78, 6, 0.05, 4.8, 0.05, 2.4, 0.45, 1.5, 150, 92, 5.3, 0.2],
  ['ss_18w8545', 'Scan-Speak 18W/8545 6.5" (est.)', 28, 0.38, 0.43, 4.5, 22, 5.8, 0.72, 7.2, 18, 8, 120, 85, 134, 1.8],
  ['ss_d3004', 'Scan-Speak D3004/6620 Tweeter (est.)', 550, 0.65, 0.72, 5.5, 0.04, 4.5, 0.04, 2.1, 0.35, 1.2, 100, 93, 4.5, 0.18],
  ['seas_w22', 'SEAS W22EX001 Excel 8.7" (est.)', 28, 0.34, 0.38, 4.4, 45, 5.7, 0.8, 8.9, 32, 10, 180, 88, 230, 1.2],
]

const named = (values: number[]) =>
  Object.fromEntries(COLUMNS.map((field, i) => [field, values[i]])) as DriverPreset

/** The driver library of the single-driver form, of the multi-way groups and of the assistant. */
export const PRESETS: Readonly<Record<string, Readonly<DriverPreset>>> = Object.fromEntries(
  CATALOGUE.map(([key, , ...values]) => [key, named(values)]),
)

/** What a driver is called wherever one is chosen. */
export const PRESET_LABELS: Readonly<Record<string, string>> = Object.fromEntries(
  CATALOGUE.map(([key, label]) => [key, label]),
)

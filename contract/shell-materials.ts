import type { Shell } from './simulation'

export interface ShellMaterial {
  name: string
  /** kg/m³ */
  density: number
  /** Young's modulus, GPa */
  E: number
  /** Loss factor */
  eta: number
}

/** The compiler asks each such table for a new material; the form's list of them is markup. */
type OfMaterial<Row> = Readonly<Record<Shell['material'], Row>>

/** The row of a material; one that nobody knows counts as MDF. */
export const ofMaterial = <Row>(table: OfMaterial<Row>, material: string): Row =>
  table[Object.hasOwn(table, material) ? (material as Shell['material']) : 'mdf']

export const MAT_INFO: OfMaterial<Readonly<ShellMaterial>> = {
  mdf: { name: 'MDF', density: 750, E: 3.5, eta: 0.05 },
  birch: { name: 'Birch Plywood', density: 620, E: 6.5, eta: 0.03 },
  hdf: { name: 'HDF', density: 900, E: 4.5, eta: 0.06 },
  particle: { name: 'Particle Board', density: 680, E: 2.5, eta: 0.04 },
  solid: { name: 'Solid Wood', density: 600, E: 8, eta: 0.025 },
}

/** The board that wood is sold in, mm. */
export const SHEET = { length: 2440, width: 1220 }

const SHEET_PRICE: OfMaterial<number> = {
  mdf: 85_000,
  birch: 150_000,
  hdf: 120_000,
  particle: 60_000,
  solid: 220_000,
}

/** Rupiah for one sheet. */
export const sheetPrice = (material: string) => ofMaterial(SHEET_PRICE, material)

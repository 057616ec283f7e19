/*
 * Refuses values that can't describe a loudspeaker, with a message in both languages that names
 * the field, its meaning and its range. The checks for driver, volume, tuning, port and shell all
 * go through `demand`, which throws at the first value out of range, so a design with several
 * faults reports one at a time. Values are converted to the unit of the form before the check,
 * because the limits and the message use that unit.
 */
import type { Shell, SimulateRequest } from '../../contract/simulation'
import { inLanguage, type Wording } from '../language'
import { Refusal } from '../refusal'
import type { DataSheet } from './driver'
import { MEANINGS } from './meanings'
import { innerVolume } from './shell'

/** What a value means, its unit as the form shows it, and the range in which it describes a loudspeaker. */
export interface Meaning {
  /**
   * The English wording doubles as the key: `demand` prints it as it is and looks up the
   * Indonesian one in `MEANINGS`.
   */
  what: keyof typeof MEANINGS
  unit?: string
  /**
   * Both limits belong to the range. A `low` of 0 therefore lets an empty field pass.
   */
  low: number
  high: number
}

/**
 * The refusal of a design that is no loudspeaker yet. It happens while somebody is typing, so the request itself counts
 * as answered.
 */
export const impossible = (text: Wording) => new Refusal(text, 200)

/** Throws unless the value can be computed with. An emptied field arrives as 0. */
export function demand(name: string, value: number, { what, unit, low, high }: Meaning): void {
  // Written as the condition for passing, so that NaN, which fails every comparison, is refused
  // too.
  if (value >= low && value <= high) return
  const unitText = unit ? ` ${unit}` : ''
  // Six digits hide the residue that a conversion such as `Xmax * 1000` can leave, and `Number`
  // strips the padding, so 5 reads "5" and not "5.00000".
  const entry = `${Number(value.toPrecision(6))}${unitText}`
  const empty = {
    id: `${name} masih kosong: isi ${MEANINGS[what]}${unit ? ` dalam${unitText}` : ''}.`,
    en: `${name} is empty: it should be ${what}${unit ? ` in${unitText}` : ''}.`,
  }
  const beyond = {
    id: `${name} berisi ${entry}: seharusnya ${MEANINGS[what]}, ${low} sampai ${high}${unitText}.`,
    en: `${name} is ${entry}: it should be ${what}, ${low} to ${high}${unitText}.`,
  }
  // A 0 gets here only when the range excludes it; otherwise it has returned above.
  throw impossible(value === 0 ? empty : beyond)
}

/** What isn't asked for follows from the rest and may be empty. A driver without rated power gets 1 W. */
export function demandDriver(driver: DataSheet): void {
  demand('Fs', driver.Fs, { what: "the driver's free-air resonance", unit: 'Hz', low: 1, high: 20_000 })
  demand('Qes', driver.Qes, { what: 'the electrical Q', low: 0.01, high: 100 })
  demand('Qms', driver.Qms, { what: 'the mechanical Q', low: 0.01, high: 1000 })
  demand('Vas', driver.Vas, { what: 'the equivalent volume', unit: 'L', low: 0.0001, high: 100_000 })
  demand('Re', driver.Re, { what: 'the DC resistance', unit: 'Ω', low: 0.1, high: 1000 })
  demand('Le', driver.Le, { what: 'the coil inductance', unit: 'mH', low: 0, high: 1000 })
  // The driver holds metres and square metres: 0.005 is checked and shown as 5 mm, and an `Sd` of
  // 0.0133 as 133 cm².
  demand('Xmax', driver.Xmax * 1000, { what: 'the one-way excursion', unit: 'mm', low: 0.01, high: 1000 })
  demand('Pe', driver.Pe, { what: 'the rated power', unit: 'W', low: 0, high: 1_000_000 })
  demand('Sd', driver.Sd * 10_000, { what: 'the cone area', unit: 'cm²', low: 0.1, high: 100_000 })
  const level: Meaning = { what: 'the level at 1 W and 1 m', unit: 'dB', low: 20, high: 200 }
  demand('SPL 1W/1m', driver.SPL_1W, level)
}

export function demandVolume(litres: number): void {
  demand('Volume', litres, { what: 'the net box volume', unit: 'L', low: 0.01, high: 1_000_000 })
}

/**
 * Shared by the check that throws and the one that only answers yes or no, so that both keep to
 * the same range.
 */
const TUNING: Meaning = { what: 'the frequency of the port or line', unit: 'Hz', low: 1, high: 2000 }

export const demandTuning = (frequency: number): void => demand('Tuning Fb', frequency, TUNING)

/** The tuning that a built port gives was never asked for. */
export const isPlausibleTuning = (frequency: number) => frequency >= TUNING.low && frequency <= TUNING.high

/** mm across one port */
export const WIDEST_PORT = 5000

export function demandPort(port: SimulateRequest['port']): void {
  demand('Port Count', port.count, { what: 'the number of equal ports', low: 1, high: 100 })
  const size = { unit: 'mm', low: 1, high: WIDEST_PORT }
  if (port.shape === 'slot') {
    // A side that is missing counts as 0 and gets the message for an empty field.
    demand('Slot Port W', port.widthMm ?? 0, { what: 'the width of the slot', ...size })
    demand('Port Height', port.heightMm ?? 0, { what: 'the height of the slot', ...size })
  } else {
    // The diameter is in centimetres, unlike the slot, so the shared limit of 5000 mm becomes 500
    // cm.
    const diameter: Meaning = {
      what: 'the inner diameter of one port',
      unit: 'cm',
      low: 0.1,
      high: WIDEST_PORT / 10,
    }
    demand('Port Diameter', port.diameter, diameter)
  }
  // A length that is missing or 0 is no fault and skips the check.
  if (port.lengthMm) {
    // `high` has to follow the spread to replace the 5000 in `size`; the other way round, lengths
    // above 5000 mm would be refused.
    demand('Port Length', port.lengthMm, { what: 'the length that will be built', ...size, high: 20_000 })
  }
}

export function demandShell(shell: Shell): void {
  const size = { unit: 'mm', low: 10, high: 100_000 }
  demand('Width (W)', shell.W, { what: 'the outer width of the box', ...size })
  demand('Height (H)', shell.H, { what: 'the outer height of the box', ...size })
  demand('Depth (D)', shell.D, { what: 'the outer depth of the box', ...size })
  demand('Wall Thick', shell.wallThick, {
    what: 'the thickness of the panels',
    unit: 'mm',
    low: 0.5,
    high: 500,
  })
  const layer: Meaning = { what: 'the mass of the outer layer', unit: 'kg/m²', low: 0, high: 10_000 }
  demand('Mass layer', shell.massLoadingKgM2, layer)
  // The unit is a word here and has to be translated beforehand, because `demand` puts the same
  // unit into both texts. The range includes 0, so upright walls pass.
  const lean = { unit: inLanguage({ id: 'derajat', en: 'degrees' }), low: -80, high: 80 }
  demand('Wedge Tilt Angle', shell.tiltDeg, { what: 'the lean of the top', ...lean })
  demand('Width Taper Angle', shell.taperDeg, { what: 'the lean of the sides', ...lean })
  // Each size can be within its own range and still leave no inside: a width of 30 mm less two
  // walls of 20 mm is −10 mm. This comes last, once the single values are known to be usable.
  if (innerVolume(shell) <= 0) {
    const sizes = `${shell.W} × ${shell.H} × ${shell.D} mm`
    throw impossible({
      id: `Box ${sizes} dengan bentuk ini tidak punya ruang di dalam dinding ${shell.wallThick} mm.`,
      en: `A box of ${sizes} with this shape has no room inside its ${shell.wallThick} mm walls.`,
    })
  }
}

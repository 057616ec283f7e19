interface Figure {
  /** On the labels of its fields; empty for a ratio. */
  unit: string
  /** For the assistant. */
  meaning: string
  /** So many of the unit make one of the design server's, which is kg, m, m² or m/N. Left out where both are the same. */
  perServerUnit?: number
}

/** The compiler can't ask for a new figure's field in the form, nor for its column in the driver presets. */
const FIGURES = {
  Fs: { unit: 'Hz', meaning: 'Resonance, Hz' },
  Qts: { unit: '', meaning: 'Total Q' },
  Qes: { unit: '', meaning: 'Electrical Q' },
  Qms: { unit: '', meaning: 'Mechanical Q' },
  Vas: { unit: 'L', meaning: 'Equivalent volume, L' },
  Re: { unit: 'Ω', meaning: 'DC resistance, Ω' },
  Le: { unit: 'mH', meaning: 'Coil inductance, mH' },
  Bl: { unit: 'Tm', meaning: 'Force factor, T·m' },
  Mms: { unit: 'g', meaning: 'Moving mass, g', perServerUnit: 1000 },
  Xmax: { unit: 'mm', meaning: 'Linear excursion one way, mm', perServerUnit: 1000 },
  Pe: { unit: 'W', meaning: 'Rated power, W' },
  Sd: { unit: 'cm²', meaning: 'Cone area, cm²', perServerUnit: 10_000 },
  SPL1W: { unit: 'dB', meaning: 'Sensitivity, dB at 1 W and 1 m' },
  Cms: { unit: 'mm/N', meaning: 'Compliance, mm/N', perServerUnit: 1000 },
} satisfies Record<string, Figure>

export type DriverFigure = keyof typeof FIGURES
/** A driver group has no `Cms`, which follows from the others. */
export type GroupFigure = Exclude<DriverFigure, 'Cms'>

/** A driver's Thiele/Small data, as a data sheet has them and in the order of a project file. */
export const DRIVER_FIGURES: Readonly<Record<DriverFigure, Figure>> = FIGURES

export const DRIVER_FIELDS = Object.keys(FIGURES) as DriverFigure[]
export const GROUP_DRIVER_FIELDS = DRIVER_FIELDS.filter((field): field is GroupFigure => field !== 'Cms')

type ServerName<Field extends DriverFigure> = Field extends 'SPL1W' ? 'SPL_1W' : Field

/** A record with the names that the design server uses. */
export const underServerNames = <Field extends DriverFigure, Value>(
  fields: readonly Field[],
  read: (field: Field) => Value,
) =>
  Object.fromEntries(fields.map(field => [field === 'SPL1W' ? 'SPL_1W' : field, read(field)])) as Record<
    ServerName<Field>,
    Value
  >

/** A missing value is 0 where the units differ, and else goes through for the server to refuse. */
export function inServerUnit(field: DriverFigure, value: number): number {
  const { perServerUnit } = DRIVER_FIGURES[field]
  return perServerUnit ? (value || 0) / perServerUnit : value
}

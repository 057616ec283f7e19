/** The figures of a driver in the units of the form, which are those of a data sheet. */
export const DRIVER_FIGURES = {
  Fs: 'Resonance, Hz',
  Qts: 'Total Q',
  Qes: 'Electrical Q',
  Qms: 'Mechanical Q',
  Vas: 'Equivalent volume, L',
  Re: 'DC resistance, Ω',
  Le: 'Coil inductance, mH',
  Bl: 'Force factor, T·m',
  Mms: 'Moving mass, g',
  Xmax: 'Linear excursion one way, mm',
  Pe: 'Rated power, W',
  Sd: 'Cone area, cm²',
  SPL1W: 'Sensitivity, dB at 1 W and 1 m',
}

export const COMPLIANCE = 'Compliance, mm/N'

/** As users read it under the form and the assistant with its tools. */
export const LEADING_FIGURES =
  'Fs, Qes, Qms, Vas, Re and Sd lead the simulation; Qts, Bl, Mms and Cms follow from them.'
export const FOLLOWING_FIGURES = ['Qts', 'Bl', 'Mms', 'Cms']

/** One argument per figure. */
export const driverArguments = <Schema>(kind: (description: string) => Schema) =>
  Object.fromEntries(
    Object.entries(DRIVER_FIGURES).map(([name, description]) => [name, kind(description)]),
  ) as Record<keyof typeof DRIVER_FIGURES, Schema>

import { DRIVER_FIGURES, type DriverFigure } from '../driver-figures'

/** As users read it under the form and the assistant with its tools. */
export const LEADING_FIGURES =
  'Fs, Qes, Qms, Vas, Re and Sd lead the simulation; Qts, Bl, Mms and Cms follow from them.'
export const FOLLOWING_FIGURES = ['Qts', 'Bl', 'Mms', 'Cms']

/** One argument per figure. */
export const driverArguments = <Field extends DriverFigure, Argument>(
  fields: readonly Field[],
  kind: (meaning: string) => Argument,
) =>
  Object.fromEntries(fields.map(field => [field, kind(DRIVER_FIGURES[field].meaning)])) as Record<
    Field,
    Argument
  >

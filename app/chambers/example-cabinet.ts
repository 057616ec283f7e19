import type { DesignElement } from '../../contract/design-element'

// For tests and benchmarks.

export type Fields = Partial<DesignElement>

/** In the middle of the cavity, and named after its kind. */
export const part = (type: string, id: number, fields?: Fields): DesignElement => ({
  id,
  type,
  label: type,
  nx: 0.5,
  ny: 0.5,
  nz: 0.5,
  ...fields,
})

export const divider = (fields?: Fields) =>
  part('v_shelf', 9, { role: 'acoustic_divider', thickMm: 18, ...fields })

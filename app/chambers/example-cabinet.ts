import type { DesignElement } from '../../contract/design-element'
import { type BoxFigures, boxDimsOf } from '../../core/geometry/box-dims'

// For tests and benchmarks.

/** 314 × 564 × 364 mm inside, unless told otherwise. */
export const exampleBox = (figures?: Partial<BoxFigures>) =>
  boxDimsOf({ W: 350, H: 600, D: 400, T: 18, ...figures })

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

import type { ShellFigures } from '../../../contract/shell-request'
import { boxDims } from '../../design/box-dims'

/** The form's box under the names by which the design server knows it. */
export function shellFigures(): ShellFigures {
  const { W, H, D, T, tiltDeg, taperDeg, noseWidthMm, noseLengthMm } = boxDims()
  return { W, H, D, T, tilt: tiltDeg, taper: taperDeg, noseW: noseWidthMm, noseLen: noseLengthMm }
}

export const asQuery = (fields: Record<string, string | number>) =>
  new URLSearchParams(Object.entries(fields).map(([name, value]) => [name, String(value)]))

import type { InternalPanelsRequest } from '../../contract/cad'
import { type Cavity, cavityIn } from '../../core/geometry/interior/cavity'
import { requestedShell } from './shell/requested-shell'

/** A box whose walls are all square has the same inside whatever their thickness. */
const SQUARE = { T: 18, tiltDeg: 0, taperDeg: 0, noseWidthMm: 0, noseLengthMm: 0 }

export function cavityOf({ iW, iH, iD, taper: shape = SQUARE }: InternalPanelsRequest): Cavity {
  const { T } = shape
  const shell = requestedShell({
    W: iW + 2 * T,
    H: iH + 2 * T,
    D: iD + 2 * T,
    T,
    tilt: shape.tiltDeg,
    taper: shape.taperDeg,
    noseW: shape.noseWidthMm,
    noseLen: shape.noseLengthMm,
  })
  return cavityIn(shell, { iW, iH, iD })
}

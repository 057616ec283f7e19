import type { ShellFigures } from '../../../contract/shell-request'
import { boxDimsOf } from '../../../core/geometry/box-dims'
import { type Shell, shellOf } from '../../../core/geometry/shell/walls'
import { Refusal } from '../../refusal'

/** The shell that a request describes; one without a cavity is refused. */
export function requestedShell({ W, H, D, T, tilt, taper, noseW, noseLen }: ShellFigures): Shell {
  const shape = noseLen ? 'pentagon' : tilt ? 'trapezoid' : 'tapered'
  const figures = { tiltDeg: tilt, taperDeg: taper, noseWidthMm: noseW, noseLengthMm: noseLen }
  const shell = shellOf(boxDimsOf({ W, H, D, T, shape, ...figures }))
  if (shell) return shell
  const box = Object.entries({ W, H, D, tilt, taper, noseW, noseLen })
    .filter(([, value]) => value !== 0)
    .map(([name, value]) => `${name} ${value}`)
  throw new Refusal(`Walls of thickness T ${T} leave no cavity in a box of ${box.join(', ')}.`)
}

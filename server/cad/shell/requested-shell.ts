/*
 * Turns the figures of a request into box dimensions and those into a shell, and throws a
 * `Refusal` in Indonesian and English when the back exceeds `LARGEST_BOX` or the walls leave no
 * cavity.
 */
import { LARGEST_BOX, type ShellFigures } from '../../../contract/shell-request'
import { boxDimsOf } from '../../../core/geometry/box-dims'
import { type Shell, shellOf } from '../../../core/geometry/shell/walls'
import { Refusal } from '../../refusal'

/** The shell that a request describes; one without a cavity is refused. */
export function requestedShell({ W, H, D, T, tilt, taper, noseW, noseLen }: ShellFigures): Shell {
  // A nose outranks a tilt, and a box with neither counts as tapered even at taper 0.
  const shape = noseLen ? 'pentagon' : tilt ? 'trapezoid' : 'tapered'
  const figures = { tiltDeg: tilt, taperDeg: taper, noseWidthMm: noseW, noseLengthMm: noseLen }
  const box = boxDimsOf({ W, H, D, T, shape, ...figures })
  if (Math.max(box.backW, box.backH) > LARGEST_BOX) {
    const angle = tilt ? 'tilt' : 'taper'
    throw new Refusal({
      id: `${angle}: membuat sisi belakang lebih dari ${LARGEST_BOX} mm`,
      en: `${angle}: makes the back larger than ${LARGEST_BOX} mm`,
    })
  }
  const shell = shellOf(box)
  if (shell) return shell
  // Figures of 0 are left out, so a plain box with taper 45 reads "W 350, H 600, D 400, taper 45".
  const sizes = Object.entries({ W, H, D, tilt, taper, noseW, noseLen })
    .filter(([, value]) => value !== 0)
    .map(([name, value]) => `${name} ${value}`)
  throw new Refusal({
    id: `Dinding setebal T ${T} tidak menyisakan rongga di box ${sizes.join(', ')}.`,
    en: `Walls of thickness T ${T} leave no cavity in a box of ${sizes.join(', ')}.`,
  })
}

/*
 * Builds a complete presentation request from one set of box dimensions. Panels and bill follow
 * the box that is passed in, while the driver, the port and the simulated design stay fixed, so
 * the box has to suit them. `figuresOf` restates the box under the field names that the bill's
 * request uses.
 */
import * as v from 'valibot'
import { BomRequest } from '../../../contract/bom'
import type { BoxDims } from '../../../contract/box-dims'
import type { PresentationRequest } from '../../../contract/presentation'
import type { ShellFigures } from '../../../contract/shell-request'
import { buildPanels } from '../../../core/geometry/shell/panels'
import { exampleDesign } from '../../acoustics/example-design'
import { simulate } from '../../acoustics/simulate'
import { billOfMaterials } from '../../bom/bill-of-materials'

export function figuresOf({
  W,
  H,
  D,
  T,
  tiltDeg,
  taperDeg,
  noseWidthMm,
  noseLengthMm,
}: BoxDims): ShellFigures {
  return { W, H, D, T, tilt: tiltDeg, taper: taperDeg, noseW: noseWidthMm, noseLen: noseLengthMm }
}

/** For tests and benchmarks: a ported box with one driver, as the window sends it. */
export function examplePresentation(box: BoxDims): PresentationRequest {
  // The driver's cut-out spans x from 37.3 to 312.7 and y from 246.9 to 522.3, whatever `W` and
  // `H` are.
  const { W, H, D, T } = box
  // The bill below states the same port as 7 and 12, a tenth of these figures, so a change to one
  // has to be made in the other.
  const dimensions_mm = { diameter: 70, length: 120, count: 1 }
  return {
    geometry: {
      cabinet: { width_mm: W, height_mm: H, depth_mm: D, wallThickness_mm: T, shape: box },
      drivers: [{ id: 'driver-0', position_mm: { x: 175, y: 384.6, z: T }, cutoutDiameter_mm: 275.4 }],
      ports: [
        { id: 'port-1', position_mm: { x: 244, y: 159, z: T }, positionSource: 'user_input', dimensions_mm },
      ],
      panels: buildPanels(box),
    },
    bom: billOfMaterials(
      v.parse(BomRequest, { ...figuresOf(box), wallT: T, boxType: 'ported', portDiam: 7, portLen: 12 }),
    ),
    simulation: simulate(exampleDesign()),
    meta: { name: 'Speaker Cabinet', date: '2026-01-31', material: 'mdf', boxType: 'ported' },
  }
}

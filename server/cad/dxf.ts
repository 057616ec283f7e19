import { DxfWriter, LWPolylineFlags, point2d, Units } from '@tarikjabiri/dxf'
import type { Point } from '../../core/geometry/outline'

interface Layer {
  name: string
  color: number
}

/** An empty drawing in millimetres. */
export function drawingWith(layers: Layer[]): DxfWriter {
  const dxf = new DxfWriter()
  dxf.setUnits(Units.Millimeters)
  // 1: metric line types and hatches
  dxf.setVariable('$MEASUREMENT', { 70: 1 })
  for (const { name, color } of layers) dxf.addLayer(name, color, 'Continuous')
  return dxf
}

/** A thousandth of a millimetre is finer than any machine; more digits only show the rounding of the arithmetic. */
export const place = (mm: number) => Math.round(mm * 1000) / 1000

export function addOutline(dxf: DxfWriter, outline: Point[], layer: Layer): void {
  dxf.addLWPolyline(
    outline.map(({ x, y }) => ({ point: point2d(place(x), place(y)) })),
    { flags: LWPolylineFlags.Closed, layerName: layer.name },
  )
}

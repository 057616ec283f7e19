import type { Color, Vector3 } from 'three'
import { LineMaterial } from 'three/addons/lines/LineMaterial.js'
import { LineSegments2 } from 'three/addons/lines/LineSegments2.js'
import { LineSegmentsGeometry } from 'three/addons/lines/LineSegmentsGeometry.js'
import { keep } from '../../../display/disposal'

interface LineLook {
  opacity?: number
  /** Page pixels. The graphics card's own lines are one device pixel wide, a hair on a fine screen. */
  width?: number
  /** Shows through whatever stands before it. */
  onTop?: boolean
}

export function lineLook(color: Color, { opacity = 1, width = 1.2, onTop = false }: LineLook = {}) {
  const look = new LineMaterial({
    opacity,
    linewidth: width,
    // Only see-through things are drawn in the order that they ask for.
    transparent: true,
    depthTest: !onTop,
    depthWrite: false,
  })
  // A line that passes the camera is cut at the near plane, 0.1 m before it. Seen from there its far end lies a
  // thousand screens away, where the arithmetic loses the line altogether: cut it 1 m before the camera.
  look.vertexShader = look.vertexShader.replace('- 0.5 * b / a', '- 5.0 * b / a')
  look.color = color
  return keep(look)
}

/** Straight lines; `ends` holds both ends of each. */
export function lines(ends: readonly Vector3[], look: LineMaterial, renderOrder = 0): LineSegments2 {
  const geometry = new LineSegmentsGeometry().setPositions(ends.flatMap(({ x, y, z }) => [x, y, z]))
  const drawn = new LineSegments2(geometry, look)
  drawn.renderOrder = renderOrder
  return drawn
}

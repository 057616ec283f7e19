import type { Color, Vector3 } from 'three'
import { LineMaterial } from 'three/addons/lines/LineMaterial.js'
import { LineSegments2 } from 'three/addons/lines/LineSegments2.js'
import { LineSegmentsGeometry } from 'three/addons/lines/LineSegmentsGeometry.js'
import { keep } from './disposal'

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
    transparent: opacity < 1 || onTop,
    depthTest: !onTop,
    depthWrite: false,
  })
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

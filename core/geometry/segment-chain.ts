import type { ChamberSegment, DuctSegment, NetworkSegment } from '../../contract/network-segment'
import { storedNumber } from '../numbers'
import { toRadians } from './angles'
import { moved, type Vector } from './space'

// Places in mm in the inner cavity: x from the left wall, y from the floor, z from the baffle's inner face.

interface DuctGeometry {
  index: number
  type: 'duct'
  start: Vector
  end: Vector
  mid: Vector
  azimuthDeg: number
  elevationDeg: number
  lengthMm: number
  areaStartCm2?: number
  areaEndCm2?: number
}

interface ChamberGeometry {
  index: number
  type: 'chamber'
  center: Vector
  widthMm: number
  heightMm: number
  depthMm: number
  volumeL?: number
  start: Vector
  end: Vector
}

type SegmentGeometry = DuctGeometry | ChamberGeometry

const BACKWARD: Vector = { x: 0, y: 0, z: 1 }

/** Unit vector. Both angles 0 run straight back; a positive azimuth turns right, a positive elevation up. */
export function directionOf(azimuthDeg: number, elevationDeg: number): Vector {
  const [azimuth, elevation] = [toRadians(azimuthDeg), toRadians(elevationDeg)]
  return {
    x: Math.cos(elevation) * Math.sin(azimuth),
    y: Math.sin(elevation),
    z: Math.cos(elevation) * Math.cos(azimuth),
  }
}

/** The same for callers on the page. */
export function segmentDirection(azimuthDeg = 0, elevationDeg = 0) {
  const { x: dx, y: dy, z: dz } = directionOf(azimuthDeg, elevationDeg)
  return { dx, dy, dz }
}

/** Side of the cube that holds this many litres, mm. */
const cubeSide = (litres: number) => Math.cbrt(Math.max(0.05, litres || 5) * 1e6)

/**
 * Where each segment of a chain lies when the chain starts at `startMm`. Each one starts where the one before ends; a
 * chamber always runs straight back. Points may lie outside the cavity.
 */
export function computeSegmentChainGeometry(
  segments: readonly NetworkSegment[] | undefined,
  startMm: Vector,
): SegmentGeometry[] {
  let start: Vector = { ...startMm }
  return (segments ?? []).map((segment, index) => {
    const geometry =
      segment.type === 'duct' ? ductFrom(start, segment, index) : chamberFrom(start, segment, index)
    start = geometry.end
    return geometry
  })
}

function ductFrom(start: Vector, duct: DuctSegment, index: number): DuctGeometry {
  const azimuthDeg = storedNumber(duct.azimuthDeg)
  const elevationDeg = storedNumber(duct.elevationDeg)
  const direction = directionOf(azimuthDeg, elevationDeg)
  const lengthMm = Math.max(1, storedNumber(duct.length) || 300)
  return {
    index,
    type: 'duct',
    start,
    end: moved(start, direction, lengthMm),
    mid: moved(start, direction, lengthMm / 2),
    azimuthDeg,
    elevationDeg,
    lengthMm,
    areaStartCm2: duct.areaStart,
    areaEndCm2: duct.areaEnd,
  }
}

function chamberFrom(start: Vector, chamber: ChamberSegment, index: number): ChamberGeometry {
  const side = cubeSide(storedNumber(chamber.volume))
  const depthMm = storedNumber(chamber.depthMm) || side
  return {
    index,
    type: 'chamber',
    center: moved(start, BACKWARD, depthMm / 2),
    widthMm: storedNumber(chamber.widthMm) || side,
    heightMm: storedNumber(chamber.heightMm) || side,
    depthMm,
    volumeL: chamber.volume,
    start,
    end: moved(start, BACKWARD, depthMm),
  }
}

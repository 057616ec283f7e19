import type { ChamberSegment, DuctSegment, NetworkSegment } from '../../contract/network-segment'
import { storedNumber } from '../numbers'
import { toRadians } from './angles'

/** mm in the inner cavity: x from the left wall, y from the floor, z from the baffle's inner face. */
interface Point {
  x: number
  y: number
  z: number
}

interface DuctGeometry {
  index: number
  type: 'duct'
  start: Point
  end: Point
  mid: Point
  azimuthDeg: number
  elevationDeg: number
  lengthMm: number
  areaStartCm2?: number
  areaEndCm2?: number
}

interface ChamberGeometry {
  index: number
  type: 'chamber'
  center: Point
  widthMm: number
  heightMm: number
  depthMm: number
  volumeL?: number
  start: Point
  end: Point
}

type SegmentGeometry = DuctGeometry | ChamberGeometry

const moved = (from: Point, { dx, dy, dz }: Direction, mm: number): Point => ({
  x: from.x + dx * mm,
  y: from.y + dy * mm,
  z: from.z + dz * mm,
})

interface Direction {
  dx: number
  dy: number
  dz: number
}

const BACKWARD: Direction = { dx: 0, dy: 0, dz: 1 }

/** Unit vector. Both angles 0 run straight back; a positive azimuth turns right, a positive elevation up. */
export function segmentDirection(azimuthDeg = 0, elevationDeg = 0): Direction {
  const azimuth = toRadians(azimuthDeg)
  const elevation = toRadians(elevationDeg)
  return {
    dx: Math.cos(elevation) * Math.sin(azimuth),
    dy: Math.sin(elevation),
    dz: Math.cos(elevation) * Math.cos(azimuth),
  }
}

/** Side of the cube that holds this many litres, mm. */
const cubeSide = (litres: number) => Math.cbrt(Math.max(0.05, litres || 5) * 1e6)

/**
 * Where each segment of a chain lies when the chain starts at `startMm`. Each one starts where the one before ends; a
 * chamber always runs straight back. Points may lie outside the cavity.
 */
export function computeSegmentChainGeometry(
  segments: readonly NetworkSegment[] | undefined,
  startMm: Point,
): SegmentGeometry[] {
  let start: Point = { ...startMm }
  return (segments ?? []).map((segment, index) => {
    const geometry =
      segment.type === 'duct' ? ductFrom(start, segment, index) : chamberFrom(start, segment, index)
    start = geometry.end
    return geometry
  })
}

function ductFrom(start: Point, duct: DuctSegment, index: number): DuctGeometry {
  const azimuthDeg = storedNumber(duct.azimuthDeg)
  const elevationDeg = storedNumber(duct.elevationDeg)
  const direction = segmentDirection(azimuthDeg, elevationDeg)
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

function chamberFrom(start: Point, chamber: ChamberSegment, index: number): ChamberGeometry {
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

import { holds, type Point } from '../../../../core/geometry/outline'
import { type ArrayProject, type AudienceArea, earAt, type PolygonArea, type Room } from '../array-project'
import type { ListeningPoints } from '../prediction/prepared-prediction'
import type { LevelGrid } from './map-picture'

/** A rectangle of listening positions. */
interface PlaneDescriptor {
  w: number
  /** x of the centre line, 0 when absent. */
  xOffset?: number
  z0: number
  z1: number
  ear: number
  rake: number
}

/** The main floor, the stage, or an extra area by its id. */
export type PlaneKey = 'floor' | 'stage' | number

/** A plane that carries a coverage map, with the height of its floor. */
export interface CoveragePlane extends PlaneDescriptor {
  key: PlaneKey
  elev: number
  /** Names the plane in the progress text; empty when there is nothing to tell apart. */
  label: string
  /** What of the rectangle belongs to a polygon area, in x and z; the whole of it when absent. */
  outline?: Point[]
}

/** Listening height on the stage, over the main floor. */
const STAGE_EAR = 1.5

export const stageAreaDescriptor = (room: Room): PlaneDescriptor => ({
  w: 0.7 * room.w,
  z0: -room.stage,
  z1: 0,
  ear: STAGE_EAR,
  rake: 0,
})

/** A polygon area counts as its bounding rectangle, flat. */
export function polyAreaBBoxDescriptor({ points, ear }: PolygonArea): PlaneDescriptor {
  const xs = points.map(([x]) => x)
  const zs = points.map(([, z]) => z)
  const [left, right] = [Math.min(...xs), Math.max(...xs)]
  return {
    w: Math.max(0.1, right - left),
    xOffset: (left + right) / 2,
    z0: Math.min(...zs),
    z1: Math.max(...zs),
    ear: ear ?? 1.2,
    rake: 0,
  }
}

/** A record's plane without what else the record holds. */
const planeOf = ({ w, z0, z1, ear, rake }: PlaneDescriptor): PlaneDescriptor => ({ w, z0, z1, ear, rake })

// Files may bring a polygon without its corners.
const hasExtent = (area: AudienceArea) => area.shape !== 'poly' || area.points?.length >= 3

/** Every plane with a coverage map, in the order in which they are painted. */
export function coveragePlanes({ aud, room, areas }: ArrayProject): CoveragePlane[] {
  return [
    { ...planeOf(aud), key: 'floor', elev: 0, label: areas.length > 0 ? '(lantai utama)' : '' },
    { ...stageAreaDescriptor(room), key: 'stage', elev: 0, label: '(panggung)' },
    ...areas.filter(hasExtent).map(area => ({
      ...(area.shape === 'poly'
        ? { ...polyAreaBBoxDescriptor(area), outline: area.points.map(([x, y]) => ({ x, y })) }
        : planeOf(area)),
      key: area.id,
      elev: area.elev ?? 0,
      label: `(${area.name})`,
    })),
  ]
}

/** Listening points at the middles of `nx` × `nz` cells, row after row from the near edge. */
export interface PointGrid {
  nx: number
  nz: number
  points: ListeningPoints
}

/** `resolution`: the wanted edge of a cell, m. */
export function pointsOver(plane: CoveragePlane, resolution: number): PointGrid {
  const { w, z0, z1, elev, xOffset = 0 } = plane
  const nx = Math.max(2, Math.round(w / resolution))
  const nz = Math.max(2, Math.round((z1 - z0) / resolution))
  const [x, y, z] = [0, 1, 2].map(() => new Float64Array(nx * nz))
  for (let j = 0; j < nz; j++) {
    const depth = z0 + ((j + 0.5) * (z1 - z0)) / nz
    const height = elev + earAt(plane, depth)
    for (let i = 0; i < nx; i++) {
      const at = j * nx + i
      x[at] = xOffset - w / 2 + ((i + 0.5) * w) / nx
      y[at] = height
      z[at] = depth
    }
  }
  return { nx, nz, points: { x, y, z } }
}

/** The loudest level in dB where people are: the speakers may hang in the middle of a horseshoe balcony. */
export function loudestOn(plane: CoveragePlane, { nx, nz, levels }: LevelGrid): number {
  const { w, xOffset = 0, z0, z1, outline } = plane
  return levels.reduce((loudest, level, at) => {
    if (!(level > loudest)) return loudest
    const x = xOffset + (((at % nx) + 0.5) / nx - 0.5) * w
    const z = z0 + ((Math.floor(at / nx) + 0.5) / nz) * (z1 - z0)
    return !outline || holds(outline, { x, y: z }) ? level : loudest
  }, -Infinity)
}

/** What the kept predictions of all planes may take together, bytes. */
const ROOM = 128 * 2 ** 20

/** m². A plane without depth, or with its rows the wrong way round, still has some points. */
const sizeOf = ({ w, z0, z1 }: CoveragePlane) => Math.max(1, w) * Math.max(1, z1 - z0) || 1

/** A plane's share of that, by its size. */
export const roomFor = (plane: CoveragePlane, planes: readonly CoveragePlane[]): number =>
  (ROOM * sizeOf(plane)) / planes.reduce((sum, other) => sum + sizeOf(other), 0)

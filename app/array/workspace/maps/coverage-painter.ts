import type { ArrayWall } from '../../model/array-project'
import {
  type CoveragePlane,
  type PlaneKey,
  type PointGrid,
  pointsOver,
  roomFor,
} from '../../model/maps/coverage-planes'
import { scaleTopFor } from '../../model/maps/map-colours'
import { pictureOf } from '../../model/maps/map-picture'
import type { AcousticElement } from '../../model/prediction/elements'
import { bandFreqs } from '../../model/prediction/prediction'
import { PreparedPrediction } from '../../model/prediction/prepared-prediction'
import { type MapSettings, mapSettings } from './map-bar'
import { keepPlaneCanvases, showPicture } from './map-planes'

/** What all planes of a run have in common. */
export interface MapRun {
  planes: readonly CoveragePlane[]
  elements: readonly AcousticElement[]
  walls: readonly ArrayWall[]
  withContours: boolean
}

/** Points that are predicted between two looks at the clock. */
const STEP = 16

interface PreparedPlane {
  /** What the prediction was prepared for. */
  setup: string
  grid: PointGrid
  prediction: PreparedPrediction
}
const preparedPlanes = new Map<PlaneKey, PreparedPlane>()

/** A plane's prediction outlives the run, so that the next one computes only the speakers that moved. */
function preparedPlane(plane: CoveragePlane, settings: MapSettings, { planes, walls }: MapRun) {
  const { key, label, ...place } = plane
  const setup = JSON.stringify([place, settings, walls])
  const kept = preparedPlanes.get(key)
  if (kept?.setup === setup) return kept
  preparedPlanes.delete(key)
  const { band, weighting, coherent, resolution } = settings
  const grid = pointsOver(plane, resolution)
  const prediction = new PreparedPrediction({
    points: grid.points,
    freqs: bandFreqs(band),
    coherent,
    weighting,
    obstacles: { walls },
    bySpeaker: true,
    room: roomFor(plane, planes),
  })
  const prepared: PreparedPlane = { setup, grid, prediction }
  preparedPlanes.set(key, prepared)
  return prepared
}

/** Frees what belongs to planes that are gone. */
export function forgetOtherPlanes(planes: readonly CoveragePlane[]): void {
  keepPlaneCanvases(planes)
  for (const key of preparedPlanes.keys()) {
    if (!planes.some(plane => plane.key === key)) preparedPlanes.delete(key)
  }
}

/**
 * Predicts a plane and paints its canvas, in small steps that tell the progress. Ends with the top of the plane's
 * colour scale in dB: `forcedTop`, or its own when that is null.
 */
export function* paintAreaPlane(
  plane: CoveragePlane,
  run: MapRun,
  forcedTop: number | null,
): Generator<string | undefined, number> {
  const { grid, prediction } = preparedPlane(plane, mapSettings(), run)
  prediction.play(run.elements)
  yield
  const levels = new Float64Array(prediction.count)
  const name = plane.label && ` ${plane.label}`
  for (let done = 0; done < levels.length; ) {
    const next = Math.min(levels.length, done + STEP)
    prediction.levels(levels, done, next)
    done = next
    yield `Menghitung${name}… ${Math.round((100 * done) / levels.length)}%`
  }
  const cells = Float32Array.from(levels)
  const top = forcedTop ?? scaleTopFor(cells.reduce((loudest, level) => Math.max(loudest, level)))
  showPicture(plane.key, yield* pictureOf({ ...grid, levels: cells }, top, run.withContours))
  return top
}

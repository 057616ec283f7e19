import type { ArrayWall } from '../../model/array-project'
import { type CoveragePlane, type PlaneKey, pointsOver, roomFor } from '../../model/maps/coverage-planes'
import { type LevelGrid, pictureOf } from '../../model/maps/map-picture'
import { PlaneLevels, type Predicting } from '../../model/maps/plane-levels'
import type { AcousticElement } from '../../model/prediction/elements'
import { bandFreqs } from '../../model/prediction/prediction'
import { mapSettings } from './map-bar'
import { keepPlaneCanvases, showPicture } from './map-planes'

/** What all planes of a run have in common. */
export interface MapRun {
  planes: readonly CoveragePlane[]
  elements: readonly AcousticElement[]
  walls: readonly ArrayWall[]
  withContours: boolean
}

/** Small steps that tell the progress. */
type Levels = Generator<string, LevelGrid>

/** With what each was prepared for. */
const preparedPlanes = new Map<PlaneKey, { setup: string; levels: PlaneLevels }>()

/** A plane's prediction outlives the run, so that the next one computes only the speakers that moved. */
function preparedPlane(plane: CoveragePlane, { planes, walls }: MapRun): PlaneLevels {
  const { key, label, outline, ...place } = plane
  const settings = mapSettings()
  const setup = JSON.stringify([place, settings, walls])
  const room = roomFor(plane, planes)
  const kept = preparedPlanes.get(key)
  if (kept?.setup === setup && kept.levels.takesRoom(room)) return kept.levels
  preparedPlanes.delete(key)
  const { band, weighting, coherent, resolution } = settings
  const levels = new PlaneLevels(
    pointsOver(plane, resolution),
    { freqs: bandFreqs(band), coherent, weighting, obstacles: { walls } },
    room,
  )
  preparedPlanes.set(key, { setup, levels })
  return levels
}

/** Frees what belongs to planes that are gone. */
export function forgetOtherPlanes(planes: readonly CoveragePlane[]): void {
  keepPlaneCanvases(planes)
  for (const key of preparedPlanes.keys()) {
    if (!planes.some(plane => plane.key === key)) preparedPlanes.delete(key)
  }
}

/** Predicts a plane. */
export const predictPlane = (plane: CoveragePlane, run: MapRun): Levels =>
  tellingProgress(plane, preparedPlane(plane, run).first(run.elements))

/** Whether the plane is so large that only a part of its rows and columns was predicted. */
export const isSketched = ({ key }: CoveragePlane): boolean =>
  preparedPlanes.get(key)?.levels.isComplete === false

/** Goes on to all points of a plane in the same run. */
export const predictInFull = (plane: CoveragePlane): Levels =>
  tellingProgress(plane, preparedPlanes.get(plane.key)!.levels.all())

function* tellingProgress({ label }: CoveragePlane, predicting: Predicting): Levels {
  const name = label && ` ${label}`
  let step = predicting.next()
  for (; !step.done; step = predicting.next()) yield `Menghitung${name}… ${Math.round(100 * step.value)}%`
  return step.value
}

/** Paints a plane's canvas on the scale with this top, in dB. */
export function* paintPlane(
  { key }: CoveragePlane,
  levels: LevelGrid,
  top: number,
  { withContours }: MapRun,
): Generator<undefined, void> {
  showPicture(key, yield* pictureOf(levels, top, withContours))
}

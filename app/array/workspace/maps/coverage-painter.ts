import type { ArrayWall } from '../../model/array-project'
import { type CoveragePlane, type PlaneKey, pointsOver, roomFor } from '../../model/maps/coverage-planes'
import { scaleTopFor } from '../../model/maps/map-colours'
import { pictureOf } from '../../model/maps/map-picture'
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

/** Small steps that tell the progress. They end with the top of the plane's colour scale in dB. */
type Painting = Generator<string | undefined, number>

/** With what each was prepared for. */
const preparedPlanes = new Map<PlaneKey, { setup: string; levels: PlaneLevels }>()

/** A plane's prediction outlives the run, so that the next one computes only the speakers that moved. */
function preparedPlane(plane: CoveragePlane, { planes, walls }: MapRun): PlaneLevels {
  const { key, label, ...place } = plane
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

/** Predicts a plane and paints its canvas, on the scale with `forcedTop` or, when that is null, on its own. */
export const paintAreaPlane = (plane: CoveragePlane, run: MapRun, forcedTop: number | null): Painting =>
  paint(plane, preparedPlane(plane, run).first(run.elements), run, forcedTop)

/** Whether the plane is so large that its picture was made of a part of its rows and columns. */
export const isSketched = ({ key }: CoveragePlane): boolean =>
  preparedPlanes.get(key)?.levels.isComplete === false

/** Paints a plane once more in the same run, from all its points. */
export const repaintInFull = (plane: CoveragePlane, run: MapRun, forcedTop: number | null): Painting =>
  paint(plane, preparedPlanes.get(plane.key)!.levels.all(), run, forcedTop)

function* paint(
  plane: CoveragePlane,
  predicting: Predicting,
  run: MapRun,
  forcedTop: number | null,
): Painting {
  const name = plane.label && ` ${plane.label}`
  let step = predicting.next()
  for (; !step.done; step = predicting.next()) yield `Menghitung${name}… ${Math.round(100 * step.value)}%`
  const grid = step.value
  const top = forcedTop ?? scaleTopFor(grid.levels.reduce((loudest, level) => Math.max(loudest, level)))
  showPicture(plane.key, yield* pictureOf(grid, top, run.withContours))
  return top
}

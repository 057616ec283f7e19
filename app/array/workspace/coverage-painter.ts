import type { ArrayWall } from '../model/array-project'
import { type CoveragePlane, type PlaneKey, type PointGrid, pointsOver } from '../model/coverage-planes'
import type { AcousticElement } from '../model/elements'
import { scaleTopFor } from '../model/map-colours'
import { type MapPicture, pictureOf } from '../model/map-picture'
import { bandFreqs } from '../model/prediction'
import { PreparedPrediction } from '../model/prepared-prediction'
import { keepPlaneCanvases, planeCanvas } from './map-planes'
import type { MapSettings } from './map-settings'

export interface MapRun {
  elements: readonly AcousticElement[]
  walls: readonly ArrayWall[]
  settings: MapSettings
  /** Top of the colour scale in dB; null: the plane finds its own. */
  top: number | null
  withContours: boolean
  isOvertaken(): boolean
  progress(percent: number): void
}

/** The page gets its turn this often, ms. */
const CHUNK_MS = 12
/** Points between two looks at the clock. */
const STEP = 32

const pageHadItsTurn = () => new Promise(resolve => setTimeout(resolve))

interface PreparedPlane {
  /** What the prediction was prepared for. */
  setup: string
  grid: PointGrid
  prediction: PreparedPrediction
}
const preparedPlanes = new Map<PlaneKey, PreparedPlane>()

/** A plane's prediction outlives the run, so that the next one computes only the speakers that changed. */
function preparedPlane(plane: CoveragePlane, { settings, walls }: MapRun): PreparedPlane {
  const { key, label, ...place } = plane
  const setup = JSON.stringify([place, settings, walls])
  const kept = preparedPlanes.get(key)
  if (kept?.setup === setup) return kept
  const grid = pointsOver(plane, settings.resolution)
  const { coherent, weighting, band } = settings
  const prediction = new PreparedPrediction({
    points: grid.points,
    freqs: bandFreqs(band),
    coherent,
    weighting,
    // Edits change the walls in place.
    obstacles: { walls: structuredClone(walls) },
  })
  const prepared = { setup, grid, prediction }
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

/** Predicts a plane and paints its canvas. Returns the top of its scale in dB, or null when it was overtaken. */
export async function paintAreaPlane(plane: CoveragePlane, run: MapRun): Promise<number | null> {
  const { grid, prediction } = preparedPlane(plane, run)
  const levels = new Float64Array(prediction.count)
  prediction.play(run.elements)
  for (let done = 0; done < levels.length; ) {
    const chunkEnds = performance.now() + CHUNK_MS
    do {
      const next = Math.min(levels.length, done + STEP)
      prediction.levels(levels, done, next)
      done = next
    } while (done < levels.length && performance.now() < chunkEnds)
    run.progress(Math.round((100 * done) / levels.length))
    await pageHadItsTurn()
    if (run.isOvertaken()) return null
  }
  const cells = Float32Array.from(levels)
  const top = run.top ?? scaleTopFor(cells.reduce((loudest, level) => Math.max(loudest, level)))
  show(planeCanvas(plane.key), pictureOf({ ...grid, levels: cells }, top, run.withContours))
  return top
}

function show(canvas: HTMLCanvasElement, { width, height, pixels }: MapPicture): void {
  canvas.width = width
  canvas.height = height
  canvas.getContext('2d')?.putImageData(new ImageData(pixels, width, height), 0, 0)
}

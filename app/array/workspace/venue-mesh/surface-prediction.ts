import type { ArrayWall } from '../../model/array-project'
import { type AcousticElement, sourceOf } from '../../model/prediction/elements'
import { bandFreqs, type OcclusionCheck } from '../../model/prediction/prediction'
import { PreparedPrediction } from '../../model/prediction/prepared-prediction'
import type { Vector } from '../../model/vectors'
import type { MapSettings } from '../maps/map-bar'
import type { SurfacePoints } from './surface-points'

const [CLEAR, BLOCKED, UNKNOWN] = [0, 1, 2]

/** Points on the mesh, and what is known of the straight paths to them. */
export interface SurfaceSamples {
  points: SurfacePoints
  /** The sources that the known paths start from. */
  occlusionSig: string
  /** For each point in turn, the path from each source. */
  occlusionCache: Uint8Array
}

export const samplesAt = (points: SurfacePoints): SurfaceSamples => ({
  points,
  occlusionSig: '',
  occlusionCache: new Uint8Array(),
})

export interface SurfaceRun {
  elements: readonly AcousticElement[]
  walls: readonly ArrayWall[]
  settings: MapSettings
  /** Casts a ray. */
  isBlocked: (source: Vector, point: Vector) => boolean
}

/**
 * Predicts the level at each point in dB SPL, with the sound that the mesh blocks, and tells the progress. A ray is
 * cast only for a path that isn't known yet: other gains, delays or map settings cost none.
 */
export function* predictSurface(
  samples: SurfaceSamples,
  { elements, walls, settings: { band, coherent, weighting }, isBlocked }: SurfaceRun,
  levels: Float64Array,
): Generator<string, void> {
  const paths = pathsFrom(elements, samples)
  let point = 0
  const meshOcclusionCheck: OcclusionCheck = (source, _lifted, element) => {
    const path = point * elements.length + element
    // To the foot: a point lifted to the far side of its triangle would lie in that triangle's own shadow.
    if (paths[path] === UNKNOWN) paths[path] = isBlocked(source, samples.points.feet[point]) ? BLOCKED : CLEAR
    return paths[path] === BLOCKED
  }
  const prediction = new PreparedPrediction({
    points: samples.points,
    freqs: bandFreqs(band),
    coherent,
    weighting,
    obstacles: { walls, meshOcclusionCheck },
    // Nothing is kept, so that the check is asked for the present point only.
    room: 0,
  })
  prediction.play(elements)
  for (; point < levels.length; point++) {
    prediction.levels(levels, point, point + 1)
    yield `Menghitung… ${Math.round((100 * (point + 1)) / levels.length)}%`
  }
}

/** What is known holds while the sources stay where they are. */
function pathsFrom(elements: readonly AcousticElement[], samples: SurfaceSamples): Uint8Array {
  const signature = elementGeometrySignature(elements)
  if (samples.occlusionSig !== signature) {
    samples.occlusionSig = signature
    samples.occlusionCache = new Uint8Array(samples.points.x.length * elements.length).fill(UNKNOWN)
  }
  return samples.occlusionCache
}

/** Where the sound of each cabinet starts, to the millimetre. */
const elementGeometrySignature = (elements: readonly AcousticElement[]) =>
  elements.map(element => `${sourceOf(element).map(metres => metres.toFixed(3))};`).join('')

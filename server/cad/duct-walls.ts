import type { DuctSegment, NetworkSegment } from '../../contract/network-segment'
import { foldAt } from '../../core/geometry/duct-fold'
import { inLanguage } from '../language'
import { Refusal } from '../refusal'

/** One of the two panels between which a duct runs. Both reach from side to side of the cabinet. */
export interface DuctWall {
  /** mm along the duct, on the face toward it */
  length: number
  start: WallEnd
  end: WallEnd
}

export interface WallEnd {
  /** Clear height of the duct, mm. */
  height: number
  /** Tilt of the saw, degrees: 0 cuts square, above 0 leaves the back of the panel longer than the face. */
  mitre: number
}

export interface DuctWalls {
  /** Number of the segment in its chain, from 1. */
  number: number
  /** A positive turn folds the duct toward `a`. */
  a: DuctWall
  b: DuctWall
}

/** The walls of every duct of a chain that runs in a cabinet of this inner width (mm). Chambers have none. */
export function ductWalls(chain: NetworkSegment[], innerWidth: number): DuctWalls[] {
  return chain.flatMap((segment, i) => {
    if (segment.type !== 'duct') return []
    return [wallsOf(segment, i + 1, innerWidth, foldAt(chain, i), foldAt(chain, i + 1))]
  })
}

/**
 * Ducts are joined on the plane that halves their fold. The duct's middle line keeps its length L there, so a wall at
 * half the height h from it gains or loses h/2 · tan(fold/2) at that end.
 */
function wallsOf(
  duct: DuctSegment,
  number: number,
  innerWidth: number,
  foldAtStart: number,
  foldAtEnd: number,
): DuctWalls {
  const name = `Duct ${number}`
  if (duct.length < 1) {
    throw new Refusal(
      inLanguage({
        id: `${name}: panjangnya minimal 1 mm.`,
        en: `${name}: its length should be at least 1 mm.`,
      }),
    )
  }
  if (Math.min(duct.areaStart, duct.areaEnd) < 1) {
    throw new Refusal(
      inLanguage({
        id: `${name}: luas penampangnya minimal 1 cm².`,
        en: `${name}: its areas should be at least 1 cm².`,
      }),
    )
  }
  // cm² to mm²
  const heights = [duct.areaStart, duct.areaEnd].map(area => (area * 100) / innerWidth)
  const rise = (heights[1] - heights[0]) / 2

  const wall = (side: 1 | -1): DuctWall => {
    const offset = (height: number, fold: number) => ((side * height) / 2) * Math.tan((fold * Math.PI) / 360)
    const run = duct.length - offset(heights[0], foldAtStart) - offset(heights[1], foldAtEnd)
    if (run <= 0 || Math.abs(foldAtStart) >= 180 || Math.abs(foldAtEnd) >= 180) {
      throw new Refusal(
        inLanguage({
          id: `${name}: ${duct.length} mm terlalu pendek untuk belokannya. Perpanjang, atau bagi belokan ke beberapa duct.`,
          en: `${name}: ${duct.length} mm is too short for its turn. Make it longer, or spread the turn over several ducts.`,
        }),
      )
    }
    return {
      length: Math.hypot(run, rise),
      start: { height: heights[0], mitre: 0 - (side * foldAtStart) / 2 },
      end: { height: heights[1], mitre: 0 - (side * foldAtEnd) / 2 },
    }
  }
  return { number, a: wall(1), b: wall(-1) }
}

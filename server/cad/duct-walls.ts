import type { DuctSegment, NetworkSegment } from '../../contract/network-segment'
import { toRadians } from '../../core/geometry/angles'
import { foldAt } from '../../core/geometry/duct-fold'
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

/** Where a duct begins or ends. */
interface Joint {
  /** Of the path there, degrees. */
  fold: number
  /** Clear height of the duct, mm. */
  height: number
  /** By how much the duct beyond the joint is higher, mm. */
  step: number
}

/** Below such a fold the walls of two ducts that differ in height cross far away, degrees. */
const LEAST_CROSSING = 45

/** The walls of every duct of a chain that runs in a cabinet of this inner width (mm). Chambers have none. */
export function ductWalls(chain: NetworkSegment[], innerWidth: number): DuctWalls[] {
  const jointOf = (fold: number, area: number, beyond = area): Joint => {
    // cm² to mm²
    const [height, heightBeyond] = [area, beyond].map(cm2 => (cm2 * 100) / innerWidth)
    return { fold, height, step: heightBeyond - height }
  }
  return chain.flatMap((segment, i) => {
    if (segment.type !== 'duct') return []
    const [before, after] = [chain[i - 1], chain[i + 1]]
    return wallsOf(
      segment,
      i + 1,
      jointOf(foldAt(chain, i), segment.areaStart, before?.type === 'duct' ? before.areaEnd : undefined),
      jointOf(foldAt(chain, i + 1), segment.areaEnd, after?.type === 'duct' ? after.areaStart : undefined),
    )
  })
}

/**
 * The duct's middle line keeps its length up to the joint, and a wall ends where it crosses that of the other duct. For
 * equal heights h this is on the plane that halves the fold: a wall gains or loses h/2 · tan(fold/2) there.
 */
function wallsOf(duct: DuctSegment, number: number, start: Joint, end: Joint): DuctWalls {
  const name = `Duct ${number}`
  if (duct.length < 1) {
    throw new Refusal({
      id: `${name}: panjangnya minimal 1 mm.`,
      en: `${name}: its length should be at least 1 mm.`,
    })
  }
  if (Math.min(duct.areaStart, duct.areaEnd) < 1) {
    throw new Refusal({
      id: `${name}: luas penampangnya minimal 1 cm².`,
      en: `${name}: its areas should be at least 1 cm².`,
    })
  }
  const wall = (side: 1 | -1): DuctWall => {
    const run = duct.length - side * (lostAt(start) + lostAt(end))
    if (run <= 0 || Math.abs(start.fold) >= 180 || Math.abs(end.fold) >= 180) {
      throw new Refusal({
        id: `${name}: ${duct.length} mm terlalu pendek untuk belokannya. Perpanjang, atau bagi belokan ke beberapa duct.`,
        en: `${name}: ${duct.length} mm is too short for its turn. Make it longer, or spread the turn over several ducts.`,
      })
    }
    return {
      length: Math.hypot(run, (end.height - start.height) / 2),
      start: { height: start.height, mitre: 0 - (side * start.fold) / 2 },
      end: { height: end.height, mitre: 0 - (side * end.fold) / 2 },
    }
  }
  return { number, a: wall(1), b: wall(-1) }
}

/** By how much the wall on the inside of the fold ends before the middle line does, mm; that on the outside is longer. */
function lostAt({ fold, height, step }: Joint): number {
  const lost = (height / 2) * Math.tan(toRadians(fold) / 2)
  return Math.abs(fold) < LEAST_CROSSING ? lost : lost + step / (2 * Math.sin(toRadians(fold)))
}

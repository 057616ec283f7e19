import type { Matrix4 } from 'three'
import type { LoudspeakerModel } from '../../model/loudspeakers/loudspeaker-model'
import type { Cabinet } from './cabinets'
import { sized } from './shapes'

/** A cabinet's grille, a thin unit box, and its drivers and port, unit discs on the grille. */
export function cabinetFront({ frame, w, h, d }: Cabinet, model: LoudspeakerModel) {
  const grille = Math.max(0.006, 0.04 * d)
  const disc = (radius: number, x: number, y: number): Matrix4 => {
    const r = radius * Math.min(w, h)
    return frame.clone().multiply(sized(r, r, 1, x * w, y * h, d / 2 + grille + 0.003))
  }
  return {
    grille: frame.clone().multiply(sized(0.86 * w, 0.84 * h, grille, 0, 0, d / 2 + grille / 2 + 0.001)),
    discs: discsOf(model).map(([radius, x, y]) => disc(radius, x, y)),
  }
}

type Disc = [radius: number, x: number, y: number]

/** Parts of the cabinet's smaller side, width and height; from the middle of the front. */
const CONE_AND_HORN: Disc[] = [
  [0.17, 0, -0.12],
  [0.085, 0, 0.22],
]
const SUB_WITH_PORT: Disc[] = [
  [0.3, 0, 0],
  [0.08, 0.28, -0.32],
]
const CONE: Disc[] = [[0.2, 0, 0]]

function discsOf({ kind, low = 999 }: LoudspeakerModel): Disc[] {
  if (kind === 'array') return CONE_AND_HORN
  return low <= 80 ? SUB_WITH_PORT : CONE
}

import type { Shell } from '../../contract/simulation'
import { toRadians } from '../../core/geometry/angles'
import { clamp } from '../../core/numbers'
import { inLanguage } from '../language'

/** One panel between its joints, in m. */
export interface Face {
  name: string
  width: number
  height: number
  /** An upright panel; shelves inside the cabinet hold these only. */
  isUpright: boolean
}

/** Outer sizes that follow from the shape, in mm. */
function shape(shell: Shell) {
  const { W, H, D } = shell
  const noseLength = clamp(shell.noseLengthMm, 0, D)
  const noseWidth = clamp(shell.noseWidthMm, 0, W)
  const backH = H - D * Math.tan(toRadians(shell.tiltDeg))
  const backW = W - D * Math.tan(toRadians(shell.taperDeg))
  const meanW =
    noseLength > 0 ? (W * (D - noseLength) + ((W + noseWidth) / 2) * noseLength) / D : (W + backW) / 2
  return { noseLength, noseWidth, backH, backW, meanW, meanH: (H + backH) / 2 }
}

/** What the shell holds between its walls, L; 0 when they leave no room or cross before they reach the back. */
export function innerVolume(shell: Shell): number {
  const { backW, backH, meanW, meanH } = shape(shell)
  const sizes = [meanW, meanH, shell.D].map(size => (size - 2 * shell.wallThick) / 100)
  return Math.min(backW, backH, ...sizes) <= 0 ? 0 : sizes[0] * sizes[1] * sizes[2]
}

/** The panels that differ, each as the rectangle of its mean sizes. A pair of equal panels is one face. */
export function faces(shell: Shell): Face[] {
  const { W, H, D } = shell
  const { noseLength, noseWidth, backH, backW, meanW, meanH } = shape(shell)
  const face = (name: string, width: number, height: number, isUpright = true): Face => ({
    name,
    width: (width - 2 * shell.wallThick) / 1000,
    height: (height - 2 * shell.wallThick) / 1000,
    isUpright,
  })
  // The front of a nose is its flat tip and two cheeks; the widest of them rings lowest.
  const cheek = Math.hypot(noseLength, (W - noseWidth) / 2)
  const front = noseLength > 0 ? Math.max(noseWidth, cheek) : W
  const isPlain = front === W && backW === W && backH === H
  const panels = [
    ...(isPlain ? [face('Front/Back', W, H)] : [face('Front', front, H), face('Back', backW, backH)]),
    face('Side', Math.hypot(D - noseLength, (W - backW) / 2), meanH),
    face('Top/Bottom', meanW, Math.hypot(D, (H - backH) / 2), false),
  ]
  return panels.filter(panel => panel.width > 0 && panel.height > 0)
}

/** Share of the needed volume by which a shell may be larger: driver and braces take about that much. */
const FITTINGS = 0.15

/** Empty when the shell holds the air of box and port and no more than the fittings fill. All in L. */
export function volumeWarning(inner: number, box: number, port = 0): string {
  const needed = box + port
  const isTooSmall = inner < needed * 0.99
  if (!isTooSmall && inner <= needed * (1 + FITTINGS)) return ''
  const [has, own, inPort] = [inner, box, port].map(litres => `${litres.toFixed(1)} L`)
  const hasPort = port >= 0.05
  return inLanguage({
    id:
      `Shell memuat ${has}, ${isTooSmall ? 'kurang' : 'lebih'} dari ${own} desain ini` +
      `${hasPort ? ` ditambah ${inPort} di dalam port` : ''}. ` +
      (isTooSmall
        ? 'Perbesar box atau simulasikan volume yang lebih kecil.'
        : 'Perkecil box atau simulasikan volume yang benar-benar akan ada.'),
    en:
      `The shell holds ${has} inside, ${isTooSmall ? 'less' : 'more'} than the ${own} of this design` +
      `${hasPort ? ` and the ${inPort} in its port` : ''}. ` +
      (isTooSmall
        ? 'Enlarge the box or simulate a smaller volume.'
        : 'Make the box smaller or simulate the volume that will really be there.'),
  })
}

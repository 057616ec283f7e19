import type { Shell } from '../../contract/simulation'
import { boxDimsOf, innerLitres } from '../../core/geometry/box-dims'
import { inLanguage } from '../language'

/** One panel between its joints, in m. */
export interface Face {
  name: string
  width: number
  height: number
  /** An upright panel; shelves inside the cabinet hold these only. */
  isUpright: boolean
}

const boxOf = (shell: Shell) => boxDimsOf({ ...shell, T: shell.wallThick })

export const innerVolume = (shell: Shell): number => innerLitres(boxOf(shell))

/** The panels that differ, each as the rectangle of its mean sizes. A pair of equal panels is one face. */
export function faces(shell: Shell): Face[] {
  const { W, H, D, backH, backW, avgH, avgW, noseLengthMm, noseWidthMm } = boxOf(shell)
  const face = (name: string, width: number, height: number, isUpright = true): Face => ({
    name,
    width: (width - 2 * shell.wallThick) / 1000,
    height: (height - 2 * shell.wallThick) / 1000,
    isUpright,
  })
  // The front of a nose is its flat tip and two cheeks; the widest of them rings lowest.
  const cheek = Math.hypot(noseLengthMm, (W - noseWidthMm) / 2)
  const front = noseLengthMm > 0 ? Math.max(noseWidthMm, cheek) : W
  const isPlain = front === W && backW === W && backH === H
  const panels = [
    ...(isPlain ? [face('Front/Back', W, H)] : [face('Front', front, H), face('Back', backW, backH)]),
    face('Side', Math.hypot(D - noseLengthMm, (W - backW) / 2), avgH),
    face('Top/Bottom', avgW, Math.hypot(D, (H - backH) / 2), false),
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

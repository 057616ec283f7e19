import type { HornConfig, HornProfile } from '../../../contract/driver-group'
import type { HornDirectivity } from '../../../contract/multiway-result'
import { SOUND_SPEED } from '../../../core/air'
import { clamp } from '../../../core/numbers'
import { roundedHalfUp } from '../results/curves'

/** Sixths of an octave through 1000 Hz, from 10 Hz to 20 kHz. */
const HORN_FREQUENCIES = [
  ...Array.from({ length: 66 }, (_, i) => roundedHalfUp(10 * 10 ** (i / 20), 1)),
  20_000,
]

/** Short waves leave curved walls early and see a narrower horn: the angle falls with this power of the frequency. */
const BEAMING: Record<HornProfile, number> = { cd: 0, conical: 0, tractrix: 1 / 3, exponential: 0.4 }

/** Hz down to which a mouth of this size holds this angle (Keele 1975). */
export const holdsFrom = (degrees: number, mouthMm: number): number => 25_000 / (degrees * (mouthMm / 1000))

/** Hz above which a horn loads its driver: there the way around its mouth is longer than the wave. */
export const loadsFrom = ({
  mouthWidth,
  mouthHeight,
}: Pick<HornConfig, 'mouthWidth' | 'mouthHeight'>): number =>
  SOUND_SPEED / ((2 * (mouthWidth + mouthHeight)) / 1000)

function coverage(profile: HornProfile, nominal: number, corner: number, frequency: number): number {
  return clamp(nominal * (corner / frequency) ** (frequency < corner ? 1 : BEAMING[profile]), 1, 360)
}

/**
 * dB. Up to 180° the beam fills asin(sin(H/2) · sin(V/2)) / 180° of the sphere (Molloy 1948). What each angle has
 * beyond that adds its half of the space behind, so that the index reaches 0 dB only when both are 360°.
 */
function directivityIndex(horizontal: number, vertical: number): number {
  const sine = (degrees: number) => Math.sin((Math.min(degrees, 180) * Math.PI) / 360)
  const ahead = Math.asin(sine(horizontal) * sine(vertical)) / Math.PI
  const beyond = Math.max(0, horizontal - 180) + Math.max(0, vertical - 180)
  return -10 * Math.log10(ahead * (1 + beyond / 360))
}

export function hornDirectivity(horn: HornConfig): HornDirectivity {
  const { profile } = horn
  const cornerH = holdsFrom(horn.coverageH, horn.mouthWidth)
  const cornerV = holdsFrom(horn.coverageV, horn.mouthHeight)
  const curve = HORN_FREQUENCIES.map(freq => {
    const horizontal = coverage(profile, horn.coverageH, cornerH, freq)
    const vertical = coverage(profile, horn.coverageV, cornerV, freq)
    return {
      freq,
      coverageH: roundedHalfUp(horizontal, 1),
      coverageV: roundedHalfUp(vertical, 1),
      DI: roundedHalfUp(directivityIndex(horizontal, vertical), 1),
    }
  })
  return { profile, refFreq: roundedHalfUp(Math.max(cornerH, cornerV), 1), curve }
}

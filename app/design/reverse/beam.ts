import { SOUND_SPEED } from '../../../core/air'
import { toRadians } from '../../../core/geometry/angles'
import { clamp } from '../../../core/numbers'

/** Wavelength of the reference frequency, m: 343 m/s at 1 kHz. */
const WAVELENGTH = SOUND_SPEED / 1000
/** Distance from cabinet to cabinet, m. */
const SPACING = 0.6

export interface BeamHandle {
  id: 'beamL' | 'beamR'
  /** Degrees from straight ahead, positive to the right. */
  angle: number
  /** Share of the plot's radius. */
  r: number
  color: string
}

export const beamHandles: BeamHandle[] = [
  { id: 'beamL', angle: -30, r: 0.85, color: '#00d4ff' },
  { id: 'beamR', angle: 30, r: 0.85, color: '#00d4ff' },
]

/** The line of cabinets for a beam. The angles are texts as shown; numbers until the first solve. */
export interface BeamResult {
  /** Whole degrees */
  beamWidth: string | number
  /** Cabinets */
  N: number
  /** Degrees between one cabinet and the next */
  splay: string | number
}

/** Takes a beam handle to an angle in −90…90°; from behind it stays on its side. The two never come closer than 5°. */
export function turnHandle(handle: BeamHandle, angle: number): void {
  const [left, right] = beamHandles
  const side = Math.sign(handle.angle) || (handle === left ? -1 : 1)
  const inFront = Math.abs(angle) > 90 ? 90 * side : angle
  handle.angle = handle === left ? Math.min(inFront, right.angle - 5) : Math.max(inFront, left.angle + 5)
  handle.r = 0.85
}

/** A uniform line's first null lies at half the beam: N · d · sin(W / 2) = λ. Wide beams are splayed open. */
export function beamResultFor(width: number): BeamResult {
  const cabinets = Math.ceil(WAVELENGTH / (SPACING * Math.sin(toRadians(width / 2))))
  return {
    beamWidth: width.toFixed(0),
    N: clamp(cabinets, 2, 32),
    splay: (width > 40 ? (width - 30) / 2 : 0).toFixed(1),
  }
}

/** Share of the full pressure that `N` cabinets in line send toward `degrees` from their axis. */
export function arrayFactor(N: number, degrees: number): number {
  const psi = ((2 * Math.PI) / WAVELENGTH) * SPACING * Math.sin(toRadians(degrees))
  return Math.abs(psi) < 1e-9 ? 1 : Math.abs(Math.sin((N * psi) / 2) / (N * Math.sin(psi / 2)))
}

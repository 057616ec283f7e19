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

/** Takes a beam handle to an angle in −90…90°; from behind it stays on its side. The two never come closer than 5°. */
export function turnHandle(handle: BeamHandle, angle: number): void {
  const [left, right] = beamHandles
  const side = Math.sign(handle.angle) || (handle === left ? -1 : 1)
  const inFront = Math.abs(angle) > 90 ? 90 * side : angle
  handle.angle = handle === left ? Math.min(inFront, right.angle - 5) : Math.max(inFront, left.angle + 5)
  handle.r = 0.85
}

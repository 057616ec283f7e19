/** The same angle in (−180, 180]. */
export function wrapTo180(degrees: number): number {
  const rest = degrees % 360
  if (rest > 180) return rest - 360
  return rest <= -180 ? rest + 360 : rest
}

/** The same angle in [−180, 180). */
export const wrapBelow180 = (degrees: number) => ((((degrees + 180) % 360) + 360) % 360) - 180

/** The phase that a delay adds at a frequency in Hz, degrees: a late signal's phase falls. */
export const phaseOfDelay = (hertz: number, delayMs: number) => (-360 * hertz * delayMs) / 1000

/** The whole turns, in degrees, that bring a step between two phases into −180 … 180. Half a turn stays. */
export const turnsAgainst = (step: number) =>
  Math.abs(step) > 180 ? -360 * Math.sign(step) * Math.ceil((Math.abs(step) - 180) / 360) : 0

/** Phases without their jumps: each step is taken the short way round. */
export function unwrapDeg(phases: ArrayLike<number>): number[] {
  const unwrapped = new Array<number>(phases.length)
  let offset = 0
  for (let i = 0; i < phases.length; i++) {
    if (i > 0) offset += turnsAgainst(phases[i] - phases[i - 1])
    unwrapped[i] = phases[i] + offset
  }
  return unwrapped
}

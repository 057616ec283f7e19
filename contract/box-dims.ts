/** The cabinet's shape: lengths in mm, angles in degrees. */
export interface BoxDims {
  /** Outer width and height at the front, outer depth, wall. */
  W: number
  H: number
  D: number
  T: number
  /** Inner width and height at the front, inner depth. */
  iW: number
  iH: number
  iD: number
  /** Positive: the back is lower than the front. */
  tiltDeg: number
  backH: number
  avgH: number
  /** Positive: the back is narrower than the front. */
  taperDeg: number
  backW: number
  /** Mean outer width of the footprint, a nose included. */
  avgW: number
  /** A pentagon's flat tip, and the depth over which its sides run out to `W`; both 0 for every other shape. */
  noseWidthMm: number
  noseLengthMm: number
}

import * as v from 'valibot'
import { DRIVER_FIELDS, underServerNames } from './driver-figures'
import { NetworkChain } from './network-segment'
import { number, numberOrZero } from './plain-values'

/**
 * One driver's Thiele/Small data: Mms in kg, Xmax in m, Sd in m² and Cms in m/N, all else in the units of a data sheet.
 * An emptied field arrives as 0.
 */
export const DriverParams = v.object(
  underServerNames(DRIVER_FIELDS, () => number),
  'should be a record of driver data',
)

export const BoxType = v.picklist(
  ['sealed', 'ported', 'bandpass', 'transmission', 'network'],
  'should be sealed, ported, bandpass, transmission or network',
)

const Box = v.object(
  {
    type: BoxType,
    /** L; of a divided cabinet only what lies behind the cone */
    volume: number,
    /** L on the other side of an acoustic divider. The shell has to hold them as well, and a bandpass box vents them. */
    volumeBeyondDivider: v.optional(number),
    /** Hz */
    tuningFreq: number,
    /** The shape that `metrics.alignment` of the result finds a box for; the simulated box itself stays as it is. */
    alignment: v.fallback(v.picklist(['butterworth', 'bessel', 'chebyshev', 'qb3', 'c4']), 'butterworth'),
    /** A chain is simulated whenever it is there, whatever `type` says. */
    internal: v.optional(
      v.object({ segments: v.optional(NetworkChain), frontSegments: v.optional(NetworkChain) }),
    ),
  },
  'should be a record of the box',
)

/** Round with `diameter`, or a slot with `shape`, `widthMm` and `heightMm`. */
export const Port = v.object(
  {
    /** cm */
    diameter: numberOrZero,
    count: numberOrZero,
    shape: v.optional(v.literal('slot', 'should be slot or absent')),
    widthMm: v.optional(number),
    heightMm: v.optional(number),
    /** Length that will really be built; it then decides the tuning. */
    lengthMm: v.optional(number),
  },
  'should be a record of the port',
)

/** The shell that holds the box: sizes are outer ones in mm, `W` and `H` those of the front. */
export const Shell = v.object(
  {
    material: v.fallback(v.picklist(['mdf', 'birch', 'hdf', 'particle', 'solid']), 'mdf'),
    damping: v.fallback(v.picklist(['foam', 'polyester', 'wool', 'bitumen', 'none']), 'foam'),
    bracing: v.fallback(v.picklist(['none', 'single', 'double', 'x', 'perimeter']), 'none'),
    wallThick: number,
    W: number,
    H: number,
    D: number,
    /** Mass layer bonded outside the panels. */
    massLoadingKgM2: numberOrZero,
    /** Positive: the back is lower than the front. */
    tiltDeg: numberOrZero,
    /** Positive: the back is narrower than the front. */
    taperDeg: numberOrZero,
    /** Width of the nose's flat tip. */
    noseWidthMm: numberOrZero,
    /** Length over which the sides run in to the tip; 0 is a box without nose. */
    noseLengthMm: numberOrZero,
  },
  'should be a record of the shell',
)

export const SimulateRequest = v.object(
  { driver: DriverParams, box: Box, port: Port, options: Shell },
  'The request should be a record with driver, box, port and options.',
)

export type DriverParams = v.InferOutput<typeof DriverParams>
export type BoxType = v.InferOutput<typeof BoxType>
export type Port = v.InferOutput<typeof Port>
export type Shell = v.InferOutput<typeof Shell>
export type SimulateRequest = v.InferOutput<typeof SimulateRequest>

export interface PanelResonance {
  name: string
  /** Hz, whole */
  freq: number
}

/** A round port has `diameter`; a slot has `shape`, `widthMm` and `heightMm`. */
export interface PortRecommendation {
  /** cm */
  diameter?: number
  shape?: 'slot'
  widthMm?: number
  heightMm?: number
  /** cm */
  length: number
  count: number
  /** Peak air speed in the port at rated power, m/s. */
  velocity: number
  /** Says what is wrong with the port that was asked for, and names a better one; empty when it is quiet. */
  note: string
}

/** The box in which this driver comes to the chosen alignment, beside the box that was simulated. */
export interface AlignmentTarget {
  name: string
  /** L; 0 when this driver doesn't reach the alignment in any box */
  volume: number
  /** Hz; 0 for a closed box */
  tuningFreq: number
  /** Hz */
  f3: number
  /** The same in one sentence, or why there is no such box. */
  note: string
}

/** Where a built port's length has set another tuning than the one that was asked for. */
export interface PortLengthOverride {
  lengthMm: number
  /** Hz */
  requestedFb: number
  /** Hz */
  derivedFb: number
  /** The same in one sentence. */
  note: string
}

export interface SimMetrics {
  /** −3 dB, Hz */
  f3: number
  /** Names the dip above F3 where only a hump reaches it. */
  f3Note?: string
  /** −10 dB, Hz */
  f10: number
  /** dB SPL at 1 m: the lesser of what rated power and what excursion allow */
  maxSPL: number
  /** Hz: the high-pass that protects the driver. F3 does, except for a tweeter. */
  highPass: number
  /** dB SPL: the reference level of the curve at 1 W */
  maxSPL_1W: number
  /** dB SPL at 1 W and 1 m */
  sensitivity: number
  /** Total Q of a closed box; 0 for every other */
  qtc: number
  /** The tuning that was simulated, Hz */
  tuningFreq: number
  boxType: BoxType
  bracing: string
  /** L */
  boxVolume: number
  /** m, outer */
  boxDims: { Hout: number; Wout: number }
  alignment: AlignmentTarget
  /** Net volumes behind and before the cone of a bandpass box, L */
  chambers?: { rear: number; front: number }
  /** Length (cm) and cross-section (cm²) of a transmission line */
  line?: { length: number; area: number }
  portRecommendation?: PortRecommendation
  /** `maxSPL` corrected for what the port can pass; the note says what was taken off. */
  maxSPL_breakdown?: { netMaxSPL_dB: number; note: string }
  /** Present when the request named a built port length. */
  fbPortLengthOverride?: PortLengthOverride
}

/** The curves hold one value per entry of `frequencies` and are those of 1 W at 1 m. */
export interface SimResult {
  /** Hz, ascending */
  frequencies: number[]
  /** dB SPL */
  spl: number[]
  /** degrees, −180 to 180 */
  phase: number[]
  /** Ω */
  impedance: number[]
  /** ms */
  groupDelay: number[]
  /** mm, peak */
  excursion: number[]
  panelResonances: PanelResonance[]
  material: { name: string }
  /** Empty when the shell holds the requested volume. */
  volumeWarning: string
  /** Names a load that is hard to drive, and a tweeter that rated power destroys; empty when all is well. */
  driverWarning: string
  metrics: SimMetrics
}

export type SimulateReply = { success: true; data: SimResult } | { success: false; error: string }

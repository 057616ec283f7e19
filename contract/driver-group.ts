import type { Facing } from './design-element'
import type { GroupFigure } from './driver-figures'
import type { NetworkSegment } from './network-segment'

/** Thiele/Small data in the units of a data sheet. */
export interface GroupDriver extends Record<GroupFigure, number> {
  /** The level under the server's name, as some files have it. */
  SPL_1W?: number
}

export type HornProfile = 'cd' | 'conical' | 'exponential' | 'tractrix'

export interface HornConfig {
  /** mm */
  mouthWidth: number
  mouthHeight: number
  profile: HornProfile
  /** Nominal angles, degrees. */
  coverageH: number
  coverageV: number
}

/** mm from the group's centre: positive to the right, downwards and backwards. */
export interface ArrayUnit {
  lateralOffset: number
  verticalOffset: number
  acousticOffset: number
}

/** The same from the port's base position. */
export interface PortUnit extends ArrayUnit {
  exitWall?: 'back' | 'side'
}

/** mm by which a group's port, duct and horn markers are moved from where they would stand. */
type MarkerOffsets = Record<`${'port' | 'duct' | 'horn'}${'Lateral' | 'Vertical' | 'Acoustic'}Offset`, number>

/**
 * Identical drivers in a sub-box of their own; the three offsets are those of the group's centre. An emptied field
 * holds null and a project file may lack any, so read numbers with a fallback.
 */
export interface DriverGroup extends ArrayUnit, MarkerOffsets {
  /** "grp-" and a number; the designer's markers hang on it. */
  id: string
  /** Put on the centre line by hand. Without it a lateral offset of 0 leaves the place across to the layout. */
  isCentred?: boolean
  /** A free note, without effect. */
  chamberId: string | null
  label: string
  band: 'low' | 'mid' | 'high'
  quantity: number
  wiring: 'parallel' | 'series'
  driver: GroupDriver
  /** The driver's own rating, W, once an amplifier preset has written its `Pe`; 0 for one without. */
  ownPe?: number
  /** Older files hold "network". */
  boxType: 'sealed' | 'ported' | 'network'
  /** L */
  volume: number
  /** Hz */
  tuningFreq: number | null
  /** High-pass and low-pass corner, Hz; null for none. */
  crossoverLow: number | null
  crossoverHigh: number | null
  /** Linkwitz-Riley, 2 or 4. */
  crossoverOrder: number
  polarity: 'normal' | 'inverted'
  delayMs: number
  gainDb: number
  mute: boolean
  /** For drawings only. */
  facing: Facing
  horn: HornConfig | null
  /** Without segments it counts as no chain. */
  internal: { segments: NetworkSegment[] } | null
  /** What the last two held when they were unticked, for when they are ticked again. It counts nowhere. */
  hornAside?: DriverGroup['horn']
  internalAside?: DriverGroup['internal']
  /** Outer diameter of the basket; null is estimated from `Sd`. */
  basketIn: number | null
  array: { units?: ArrayUnit[]; layout?: 'linear'; axis?: string; spacingMm?: number } | null
  /** The preset that the driver equals; null for none, absent until it was looked up. */
  driverModelName?: string | null
  portDiamCm?: number
  portCount?: number
  portShape?: 'round' | 'slot'
  slotPortWMm?: number | null
  slotPortHMm?: number | null
  /** The length that is really built. */
  portLengthMm?: number | null
  portUnits?: PortUnit[] | null
}

export const MW_GROUP_COLORS = ['#2060d0', '#a55eea', '#ff9f43', '#26de81', '#ff5252', '#00b8a0']

/** Colour of a group's markers and of its curves in the response charts. */
export const groupColor = (index: number): string => MW_GROUP_COLORS[index % MW_GROUP_COLORS.length]

import type { Chamber } from './chamber-model'
import type { ShellPanel } from './shell-panel'

interface Position {
  x: number
  y: number
  z: number
}

/** In cm from the middle of the outer box: x to the right, y up, z toward the front. */
export interface DriverPlacement extends Position {
  /** Of the cone. */
  r: number
  /** Of the driver's group; the single driver has none. */
  label?: string
  /** Its place in the list of groups: two of them may share a label. */
  group?: number
}

export interface DriverEntry {
  id: string
  placement_cm: Position
  position_mm: Position
  /** Of the basket where it is known, else of the piston. */
  diameter_mm: number
  diameterSource: 'user_input' | 'derived_estimate'
  cutoutDiameter_mm: number
  cutoutDiameterSource: 'derived_estimate'
  orientation: 'front-facing'
}

export interface PortEntry {
  id: string
  position_mm: Position
  positionSource: 'user_input' | 'assumed_placeholder'
  /** Only a slot has `slotWidth`; `diameter` is its height then. */
  dimensions_mm: { diameter: number; length: number | null; count: number; slotWidth?: number }
}

/** A port that the model doesn't list: that of a bandpass box or of a driver group. */
export interface Vent extends PortEntry {
  /** It passes through the nearer side wall, not through baffle or back. */
  isSideways?: boolean
}

export interface Cabinet {
  width_mm: number
  height_mm: number
  depth_mm: number
  wallThickness_mm: number
  internal: { width_mm: number; height_mm: number; depth_mm: number }
  /** The nose's sizes are there when the box has one. */
  shape: Record<'tiltDeg' | 'taperDeg' | 'backH' | 'backW' | 'avgH' | 'avgW', number> &
    Partial<Record<'noseWidthMm' | 'noseLengthMm', number>>
}

export interface Metadata {
  name: string
  /** Year-month-day, UTC */
  date: string
  material: string
  boxType: string
  massLoadingKgM2: number
}

/**
 * The cabinet in millimetres, derived from the design and never saved. Positions count from the outer corner at the
 * front, left and bottom: x to the right, y up, z toward the back.
 */
export interface GeometryModel {
  cabinet: Cabinet
  drivers: DriverEntry[]
  ports: PortEntry[]
  panels: ShellPanel[]
  braces: []
  ducts: []
  chambers: Chamber[]
  metadata: Metadata
}

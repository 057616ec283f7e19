/** The kinds of interior part. */
export const ET = {
  H_BRACE: 'h_brace',
  V_SHELF: 'v_shelf',
  DRIVER: 'driver',
  GROUP_DRIVER: 'group_driver',
  GROUP_PORT: 'group_port',
  GROUP_DUCT: 'group_duct',
  GROUP_HORN: 'group_horn',
  PORT: 'port',
  TERMINAL: 'terminal',
  DAMPING: 'damping',
  REFLECTOR: 'reflector',
  HARDWARE: 'hardware',
} as const

export type ElementKind = (typeof ET)[keyof typeof ET]

/** A place in plan: shares of the inner width from the left wall and of the inner depth from the baffle. */
export interface PlanPoint {
  nx: number
  nz: number
}

/** A place seen from the side: shares of the inner depth from the baffle and of the inner height from the floor. */
export interface SidePoint {
  nz: number
  ny: number
}

/** A hole's centre in shares of its panel's face. A brace's has `nz`; a shelf's has `ny`, or `nz` in its place. */
export interface Hole {
  nx: number
  ny?: number
  nz?: number
}

/** Degrees (0 front, 90 right, −90 left, 180 back), or one of three of them by name. */
export type Facing = number | 'front' | 'left' | 'right'

/** Of a brace (`h_brace`, a level plate at `ny`) and a shelf (`v_shelf`, an upright panel). */
interface PanelFields {
  thickMm: number
  fullSpan: boolean
  holes: Hole[]
  /** Share of an inner width, whichever way the panel stands. */
  holeR: number
  /** That width, mm, where the size was typed or fitted: it outlives the box's. Otherwise it is always the present one. */
  holeRWidthMm: number | null
  /** The panel's extent in shares of the cavity. A pair may be reversed. */
  spanNxStart: number
  spanNxEnd: number
  spanNyStart: number
  spanNyEnd: number
  spanNzStart: number
  spanNzEnd: number
  /** Free outline of a brace. */
  polyPoints: PlanPoint[] | null
}

interface ShelfFields {
  role: 'structural' | 'acoustic_divider'
  /** A lateral shelf stands at `nx` and splits left from right, a transverse one at `nz` and splits front from back. */
  axis: 'lateral' | 'transverse'
  /** Turn of a lateral shelf about its centre, clockwise in plan. */
  angleDeg: number
  /** Free outline in place of the span rectangle. */
  corners: Record<'c1' | 'c2' | 'c3' | 'c4', SidePoint> | null
  /** Free ends of a lateral shelf. */
  planPoints: Record<'p1' | 'p2', PlanPoint> | null
  /** The driver group to whose drivers the holes were fitted. */
  holeGroupLabel: string | null
  notDriverHole: boolean
  /** Placed between two driver groups; the key is their ids joined by ":". */
  mwAutoDivider: boolean
  mwAutoDividerKey: string
}

/** Of the single cabinet's driver and ports. */
interface DriverFields {
  facing: Facing
  chamberId: string
}

/** Of what a driver group or the duct network shows in the designer. Their owner makes them anew. */
interface MarkerFields {
  groupMarker: boolean
  groupIndex: number
  groupId: string
  // group_driver
  unitIndex: number
  sdCm2: number
  basketIn: number | null
  quantity: number
  // group_port
  /** Of a slot, its height. */
  portDiamCm: number
  /** Only a slot has it. */
  slotWidthMm?: number
  portLenCm: number
  /** The built length, not the recommended one. */
  portLenIsActual: boolean
  portUnitKey: string
  portUnitIndex: number
  exitWall: 'back' | 'side'
  // group_duct
  segType: 'duct' | 'chamber'
  segIndex: number
  lengthMm: number
  areaCm2: number
  volumeL: number
  fillType: string
  azimuthDeg: number
  elevationDeg: number
  /** "single:" or "front:" and the segment's index, on the single driver's ducts. */
  networkKey: string
  // group_horn
  mouthWidthMm: number
  mouthHeightMm: number
  profile: string
}

interface FittingFields {
  // damping
  radiusMm: number
  // reflector
  widthMm: number
  heightMm: number
  // hardware: "handle", "rigging", "corner" or "caster"
  kind: string
  sizeMm: number
  // horn_wing, which only project files bring
  frontXmm: number
  rearXmm: number
  rearZmm: number
}

/** One interior part of the cabinet. Each kind has some of the optional fields, and a file may lack any of them. */
export interface DesignElement
  extends Partial<PanelFields & ShelfFields & DriverFields & MarkerFields & FittingFields> {
  id: number
  /** An `ElementKind`; project files may bring others, which are kept. */
  type: string
  /** The anchor, 0 to 1 over the inner cavity: from the left wall, from the floor, from the baffle. */
  nx: number
  ny: number
  nz: number
  /** Always false: the selection is the design state's. */
  selected?: boolean
  label?: string
  fixed?: boolean
  color?: string
  fillColor?: string
}

/** What multi-way mode puts aside, and brings back when it is left. */
export const isOfSingleCabinet = ({ type }: DesignElement): boolean =>
  type === ET.DRIVER || type === ET.PORT || type === ET.H_BRACE

/** The other way round: what single mode puts aside. The groups make their markers anew. */
export const isOfMultiWayCabinet = ({ type, mwAutoDivider }: DesignElement): boolean =>
  type === ET.PORT || type === ET.H_BRACE || Boolean(mwAutoDivider)

import type { PanelResonance } from '../../contract/simulation'
import { page } from '../shell/page'

export interface DesignerElement {
  id: number
  type: string
  /** Position in the inner cavity, 0 to 1. */
  nx: number
  ny: number
  nz: number
  role?: string
  kind?: string
  widthMm?: number
  heightMm?: number
}

export interface DesignerState {
  elements: DesignerElement[]
}

/** Wall and inner cavity in mm at the front, and how far the back tapers in height and width. */
export interface BoxDims {
  T: number
  iW: number
  iH: number
  iD: number
  tiltDeg: number
  taperDeg: number
}

export interface ChamberModel {
  valid: boolean
  /** `actualVb` in litres, `driverIds` of designer elements. */
  chambers: { driverIds: number[]; actualVb: number }[]
}

export interface DriverGroup {
  label: string
  quantity?: number
  boxType?: string
  /** Hz; 0, "" or absent when there is none */
  crossoverHigh?: number | string | null
  /** W, ohm, dB at 1 W and 1 m */
  driver?: { Pe?: number; Re?: number; SPL1W?: number; SPL_1W?: number } | null
  horn?: { mouthWidth?: number; mouthHeight?: number } | null
}

/** One driver group's curves over the frequencies of the result. */
export interface MultiwayBand {
  label: string
  spl?: number[]
  phase?: number[]
  impedance?: number[]
  groupDelay?: number[]
  excursion?: number[]
  panelResonances?: PanelResonance[]
  directivity?: { profile: string } | null
  unfilteredMetrics?: { f3?: number }
}

export interface MultiwayResult {
  frequencies: number[]
  bands: MultiwayBand[]
}

/**
 * What the single-driver design reads or calls of subsystems beyond the shell: each may be missing, and is looked up
 * at the moment of the call. This is the design's own view of them, so that it has to import none.
 */
interface Neighbours {
  // The designer
  DS: DesignerState
  ET: Record<string, string>
  createElement(type: string, nx: number, ny: number, nz: number, fields: object): DesignerElement
  boxDims(): BoxDims
  redrawAllViews(): void
  setDriverFacing(value: string): void
  /** Litres taken by braces and shelves. */
  BRACE_VOL_OFFSET_L: number
  CHAMBER_MODEL: ChamberModel
  refreshChamberVolumeState(): void

  // Multi-way design
  isMultiWayActive(): boolean
  markMultiwayResultsStale(): void
  syncDesignerForMultiWay(): void
  driverGroups: DriverGroup[]
  multiwayData: MultiwayResult | null

  // The assistant
  sendChat(): void

  // Views that follow the result
  update3D(): void
  drawInternal(): void
  updateSpectrumFromSim(): void
  Array3D: { refreshQuorselModel?(): void }
}

export const neighbours = page as unknown as Partial<Neighbours>

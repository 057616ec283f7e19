/** "chamber-a" lies left of the divider, or before it. */
export type ChamberId = 'chamber-a' | 'chamber-b'

/** A chamber without an entry counts as sealed. */
export type ChamberTypes = Record<string, 'sealed' | 'ported'>

/** Volumes in litres. */
export interface Chamber {
  id: ChamberId
  /** Share of the box volume, 0 to 1. */
  fraction: number
  allocatedVb: number
  /** Taken by the structural panels in it. */
  displacement: number
  /** What is left, and is simulated. */
  actualVb: number
  /** The air space on its side of a divider. */
  physicalCapacity?: number
  /** Of designer elements. */
  driverIds: number[]
  portIds: number[]
}

/** One chamber, or two with the three figures of their divider. */
export interface ValidChamberModel {
  valid: true
  chambers: Chamber[]
  dividerThickMm?: number
  /** L */
  physicalCapacityTotal?: number
  /** The box volume is more than the divider leaves. */
  capacityWarning?: boolean
}

export type InvalidChamberModel = { valid: false } & (
  | { error: 'MULTIPLE_ACOUSTIC_DIVIDERS'; count: number }
  | { error: 'DIVIDER_POSITION_INVALID'; rawAirA: number; rawAirB: number }
  | { error: 'BRACE_CROSSES_DIVIDER'; elementId: number }
  | { error: 'CHAMBER_VOLUME_NON_POSITIVE'; actualVbA: number; actualVbB: number }
  | { error: 'MISSING_OWNERSHIP'; missing: { kind: string; id: number }[] }
  | { error: 'INVALID_CHAMBER_ID'; invalid: { kind: string; id: number; chamberId: string }[] }
  | { error: 'SEALED_CHAMBER_WITH_PORT'; chambers: ChamberId[] }
)

/** How the box volume divides, or why it can't. */
export type ChamberModel = ValidChamberModel | InvalidChamberModel

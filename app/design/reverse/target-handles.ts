import { clamp, toTenth } from '../../../core/numbers'
import { F_MAX, F_MIN } from './box-response'

/** The editor's level span, dB. */
export const DB_MIN = -40
export const DB_MAX = 12

export type Role = 'f3' | 'fb' | 'spl' | 'hf'

/** A point of the target curve that the user drags. */
export interface TargetHandle {
  id: string
  role: Role
  /** Hz */
  fx: number
  db: number
  color: string
  label: string
}

const AT_START: readonly TargetHandle[] = [
  { id: 'F3', role: 'f3', fx: 50, db: -3, color: '#00d4ff', label: 'F3' },
  { id: 'Fb', role: 'fb', fx: 45, db: -1, color: '#ffd600', label: 'Fb' },
  { id: 'SPL', role: 'spl', fx: 1000, db: 0, color: '#00e676', label: 'SPL' },
  { id: 'HF', role: 'hf', fx: 8000, db: -3, color: '#ff6b6b', label: 'F-3dB HF' },
]

export const HANDLES: TargetHandle[] = structuredClone([...AT_START])

export const handleOf = (role: Role): TargetHandle => HANDLES.find(handle => handle.role === role)!

/** Where the Fb handle stood for a vented box; null while it stands there. */
let asked: Pick<TargetHandle, 'fx' | 'db'> | null = null

/** A closed box has no tuning to choose: the Fb handle shows its resonance (Hz). */
export function showResonance(frequency: number): void {
  const fb = handleOf('fb')
  asked ??= { fx: fb.fx, db: fb.db }
  Object.assign(fb, { fx: Math.round(frequency), db: -3 })
}

/** The Fb handle asks for a vented box's tuning again. */
export function showTuning(): void {
  Object.assign(handleOf('fb'), asked)
  asked = null
}

/** Takes a handle to the pointer, as far as its role allows: F3 stays on −3 dB, SPL on its frequency. */
export function moveHandle(handle: TargetHandle, frequency: number, level: number): void {
  const f = clamp(frequency, F_MIN, F_MAX)
  if (handle.role === 'f3' || handle.role === 'fb') handle.fx = Math.min(f, 500)
  if (handle.role === 'hf') handle.fx = Math.max(f, 500)
  if (handle.role !== 'f3') handle.db = toTenth(clamp(level, DB_MIN, DB_MAX))
}

/** What the open project sounds like now; a value that isn't known is 0. */
interface Baseline {
  vented: boolean
  /** Hz */
  f3: number
  /** Hz */
  fb: number
}

/** Starts the target at the open project's own response. Nothing stays of what was asked for another one. */
export function startFrom({ vented, f3, fb }: Baseline): void {
  asked = null
  for (const [i, handle] of HANDLES.entries()) Object.assign(handle, AT_START[i])
  if (f3 > 0) handleOf('f3').fx = f3
  if (vented && fb > 0) handleOf('fb').fx = fb
  else if (f3 > 0) handleOf('fb').fx = 0.9 * f3
}

interface TargetPreset {
  /** Hz */
  f3: number
  /** Hz */
  fb: number
  /** dB */
  spl: number
  /** Hz */
  hf: number
  boxType: 'ported' | 'sealed'
}

export const TARGET_PRESETS: Record<string, TargetPreset> = {
  flat_sub: { f3: 40, fb: 38, spl: 0, hf: 200, boxType: 'ported' },
  extended_bass: { f3: 25, fb: 22, spl: 0, hf: 150, boxType: 'ported' },
  pa_fullrange: { f3: 80, fb: 75, spl: 0, hf: 10_000, boxType: 'ported' },
  sealed_tight: { f3: 60, fb: 60, spl: 0, hf: 5000, boxType: 'sealed' },
  monitor: { f3: 70, fb: 65, spl: 0, hf: 15_000, boxType: 'sealed' },
}

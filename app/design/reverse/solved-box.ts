import {
  closedBox,
  holdsFrom,
  portedResponseCurve,
  type ResponseCurve,
  type SmallSignal,
  sealedResponseCurve,
} from './box-response'
import { computePortLen, findVbPorted, findVbSealed } from './box-search'
import { type PortDriver, suggestPortDiam } from './port-size'

/** What the target handles ask for. */
export interface Target {
  boxType: 'ported' | 'sealed'
  /** Hz */
  f3: number
  /** Hz; a closed box finds its own */
  fb: number
  /** Level at which the curve's peak is drawn, dB. */
  level: number
}

/** A solved box as the result panel shows it. The numbers are texts with fixed decimals; 0 before the first solve. */
export interface ReverseResult {
  /** Net volume, L */
  Vb: string | 0
  /** Tuning, or a closed box's resonance, Hz */
  Fb: string | 0
  /** cm; "0.0" for a closed box */
  portDiam: string | 0
  /** cm; "0.0" for a closed box */
  portLen: string | 0
  /** A vented box keeps the driver's Qts. */
  Qtc: string | 0
  /** The −3 dB frequency that was asked for, Hz */
  F3: string | 0
  boxType: 'ported' | 'sealed' | ''
  alignment: string
}

export const NOT_SOLVED: ReverseResult = {
  Vb: 0,
  Fb: 0,
  portDiam: 0,
  portLen: 0,
  Qtc: 0,
  F3: 0,
  boxType: '',
  alignment: '',
}

interface Box {
  Vb: number
  Fb: number
  Qtc: number
  portDiam: number
  portLen: number
  curve: ResponseCurve
}

function solveSealed({ f3 }: Target, driver: SmallSignal): Box {
  const Vb = findVbSealed(f3, driver)
  const { Fc, Qtc } = closedBox(Vb, driver)
  return { Vb, Fb: Fc, Qtc, portDiam: 0, portLen: 0, curve: sealedResponseCurve(Vb, driver) }
}

/** A tuning too far from F3 can't hold the response up there; one that can takes its place. */
function reachableTuning({ f3, fb }: Target): number {
  if (fb < 0.5 * f3) return 0.85 * f3
  if (fb > 1.5 * f3) return 1.1 * f3
  return fb
}

function solvePorted(target: Target, driver: PortDriver): Box {
  const Fb = reachableTuning(target)
  const Vb = findVbPorted(target.f3, Fb, driver)
  const portDiam = suggestPortDiam(Vb, Fb, driver)
  return {
    Vb,
    Fb,
    Qtc: driver.Qts,
    portDiam,
    portLen: computePortLen(portDiam, Vb, Fb),
    curve: portedResponseCurve(Vb, Fb, driver),
  }
}

const OVER_DAMPED = 'Over-damped (Bessel)'
const UNDER_DAMPED = 'Under-damped (QB3/C4)'

/** A closed box is judged by its total Q. A vented one by the driver's, where a low Q calls for a QB3 or C4 tuning. */
function alignmentOf(boxType: Target['boxType'], Q: number): string {
  if (Q > 0.72) return boxType === 'sealed' ? UNDER_DAMPED : OVER_DAMPED
  if (Q < 0.68) return boxType === 'sealed' ? OVER_DAMPED : UNDER_DAMPED
  return 'Butterworth'
}

/** How far the solved box can be trusted. */
export interface Verdict {
  /** Hz above which the box stays within 3 dB, when that misses the target. */
  missedAt: number | null
  /** Another tuning, Hz, that reaches the target with far less air, L. */
  leaner: { tuning: number; litres: number } | null
}

interface SolvedBox extends Verdict {
  result: ReverseResult
  /** The box's response, moved so that its peak lies at the target's level. */
  achieved: ResponseCurve
  /** Tuning, or a closed box's resonance, Hz */
  tuning: number
}

/** By more than a tenth. */
const misses = (f3: number, reached: number) => Math.abs(reached - f3) > 0.1 * f3

/** Tuned above F3, a box may need many times the air of one tuned to it. */
function leanerTuning({ boxType, f3 }: Target, { Vb, Fb }: Box, driver: SmallSignal): Verdict['leaner'] {
  if (boxType === 'sealed' || Fb <= f3) return null
  // The handle will be dragged to the whole hertz that is named.
  const tuning = Math.round(f3)
  const litres = findVbPorted(f3, tuning, driver)
  const isLeaner = litres < Vb / 1.3 && !misses(f3, holdsFrom(litres, tuning, driver))
  return isLeaner ? { tuning, litres } : null
}

export function solveBox(target: Target, driver: PortDriver): SolvedBox {
  const { boxType, f3, level } = target
  const box = boxType === 'sealed' ? solveSealed(target, driver) : solvePorted(target, driver)
  const { freqs, spls } = box.curve
  const peak = Math.max(...spls)
  const reached = holdsFrom(box.Vb, boxType === 'sealed' ? undefined : box.Fb, driver)
  return {
    tuning: box.Fb,
    missedAt: misses(f3, reached) ? reached : null,
    leaner: leanerTuning(target, box, driver),
    achieved: { freqs, spls: spls.map(spl => spl - peak + level) },
    result: {
      Vb: box.Vb.toFixed(1),
      Fb: box.Fb.toFixed(1),
      portDiam: box.portDiam.toFixed(1),
      portLen: box.portLen.toFixed(1),
      Qtc: box.Qtc.toFixed(3),
      F3: f3.toFixed(0),
      boxType,
      alignment: alignmentOf(boxType, box.Qtc),
    },
  }
}

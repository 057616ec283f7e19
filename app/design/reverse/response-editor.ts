import { frequencyAtX, xOfFrequency } from '../../display/frequency-axis'
import type { Surface } from '../../display/surface'
import { F_MAX, F_MIN, type ResponseCurve } from './box-response'
import { DB_MAX, DB_MIN, type TargetHandle } from './target-handles'

interface ResponseEditor {
  /** None until the view was opened. */
  surface: Surface | null
  /** Response of the solved box; empty before the first solve. */
  achieved: ResponseCurve
  dragging: TargetHandle | null
  /** Where the pointer was last over the canvas. */
  pointer: { x: number; y: number }
}

/** What the response canvas shows besides the target handles. */
export const editor: ResponseEditor = {
  surface: null,
  achieved: { freqs: [], spls: [] },
  dragging: null,
  pointer: { x: 0, y: 0 },
}

export const axisOf = ({ width }: Surface) => ({ fromHz: F_MIN, toHz: F_MAX, left: 0, right: width })

export const freqToPx = (frequency: number, surface: Surface) => xOfFrequency(axisOf(surface), frequency)
export const pxToFreq = (x: number, surface: Surface) => frequencyAtX(axisOf(surface), x)
export const dbToPy = (level: number, { height }: Surface) => (height * (DB_MAX - level)) / (DB_MAX - DB_MIN)
export const pyToDb = (y: number, { height }: Surface) => DB_MAX - ((DB_MAX - DB_MIN) * y) / height

/** A handle's centre, or a point of a curve. */
export const placeOf = ({ fx, db }: Pick<TargetHandle, 'fx' | 'db'>, surface: Surface) => ({
  x: freqToPx(fx, surface),
  y: dbToPy(db, surface),
})

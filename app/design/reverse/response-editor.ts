import { F_MAX, F_MIN, type ResponseCurve } from './box-response'
import type { Surface } from './canvas-surface'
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

const DECADES = Math.log10(F_MAX / F_MIN)

export const freqToPx = (frequency: number, { width }: Surface) =>
  (width * Math.log10(frequency / F_MIN)) / DECADES
export const pxToFreq = (x: number, { width }: Surface) => F_MIN * 10 ** ((DECADES * x) / width)
export const dbToPy = (level: number, { height }: Surface) => (height * (DB_MAX - level)) / (DB_MAX - DB_MIN)
export const pyToDb = (y: number, { height }: Surface) => DB_MAX - ((DB_MAX - DB_MIN) * y) / height

/** A handle's centre. */
export const placeOf = ({ fx, db }: TargetHandle, surface: Surface) => ({
  x: freqToPx(fx, surface),
  y: dbToPy(db, surface),
})

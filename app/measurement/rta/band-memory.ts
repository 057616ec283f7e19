// What the analyser remembers of its bands from frame to frame: their average and their peaks.
import { makeSplTimeWeight, type SplTimeWeight, updateSplTimeWeight } from '../dsp/time-weighting'

/** Where a peak starts, and what a band without a bin feeds its average. */
const RESTING_DB = -100

/** Smoothers for `count` bands: the present ones as long as they fit. */
export const smoothersFor = (count: number, present?: SplTimeWeight[]) =>
  present?.length === count ? present : Array.from({ length: count }, () => makeSplTimeWeight(0))

/** A new time constant takes effect without a restart. */
export function averaged(
  levels: readonly number[],
  smoothers: SplTimeWeight[],
  tau: number,
  dtSeconds: number,
): number[] {
  // Never above all that was measured: in silence a band without a bin would stand there like a tone.
  const emptyDb = Math.min(RESTING_DB, Math.max(...levels))
  return levels.map((db, band) => {
    smoothers[band].tau = tau
    return updateSplTimeWeight(smoothers[band], Number.isFinite(db) ? db : emptyDb, dtSeconds)
  })
}

interface Peaks {
  db: number[]
  /** When each was set, ms. */
  time: number[]
}

/** Peaks for `count` bands: the present ones as long as they fit. */
export const peaksFor = (count: number, { db, time }: Partial<Peaks>): Peaks =>
  db?.length === count && time
    ? { db, time }
    : { db: Array(count).fill(RESTING_DB), time: Array(count).fill(0) }

/** A peak stays for `holdSeconds` after it was last raised, and then falls straight to the level. */
export function holdPeaks(peaks: Peaks, levels: readonly number[], nowMs: number, holdSeconds: number): void {
  for (const [band, db] of levels.entries()) {
    if (db > peaks.db[band] || (nowMs - peaks.time[band]) / 1000 > holdSeconds) {
      peaks.db[band] = db
      peaks.time[band] = nowMs
    }
  }
}

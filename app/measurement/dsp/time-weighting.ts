// Levels over time. They are averaged as powers, never as decibels.
import { powerDb, powerOfDb } from '../../../core/signal/decibels'

export const FAST_SECONDS = 0.125
export const SLOW_SECONDS = 1

/** An exponential average with the time constant `tau`, s. */
export interface SplTimeWeight {
  powerLin: number
  primed: boolean
  tau: number
}

export const makeSplTimeWeight = (tau: number): SplTimeWeight => ({ powerLin: 0, primed: false, tau })

/** Folds in a level taken `dtSeconds` after the last and returns the average, dB. The first is taken whole. */
export function updateSplTimeWeight(state: SplTimeWeight, instDb: number, dtSeconds: number): number {
  const weight = state.primed ? 1 - Math.exp(-dtSeconds / Math.max(state.tau, 1e-6)) : 1
  state.powerLin = (1 - weight) * state.powerLin + weight * powerOfDb(instDb)
  state.primed = true
  return powerDb(state.powerLin)
}

/** Seconds from one frame's reading to the next. The audio clock moves in blocks, so it may not have moved at all. */
export const secondsSince = (lastMs: number | null | undefined, nowMs: number) =>
  lastMs == null ? 1 / 60 : Math.max(0.001, (nowMs - lastMs) / 1000)

/** A power `p` at the time `t`, ms. */
export interface LeqSample {
  t: number
  p: number
}

/** Adds a level to the samples, drops those that have left the window and returns the level of their mean. */
export function advanceLeq(samples: LeqSample[], db: number, nowMs: number, windowSeconds: number): number {
  // While the audio engine is suspended its clock stands still, and nothing would ever leave the window.
  if (samples.at(-1)?.t === nowMs) samples.pop()
  samples.push({ t: nowMs, p: powerOfDb(db) })
  samples.splice(
    0,
    samples.findIndex(({ t }) => nowMs - t <= windowSeconds * 1000),
  )
  let sum = 0
  for (const { p } of samples) sum += p
  return powerDb(sum / samples.length)
}

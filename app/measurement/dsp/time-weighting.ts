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

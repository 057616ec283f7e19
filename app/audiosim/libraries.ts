// The arithmetic of measurement files under its published names. None of it needs a window.
import { nextPowerOfTwo } from '../../core/signal/fft'
import { unwrapDeg, wrapTo180 } from '../../core/signal/phase'
import { calibrateMeasurement } from './analysis/calibration'
import { compareImpedance, compareMeasurement, compareSpl, findBracket } from './analysis/comparison'
import {
  computeImpulseResponse,
  minimumPhaseFromMagnitude,
  resampleToLinearGrid,
} from './analysis/impulse-response'
import {
  isDistanceCompatible,
  isExcitationCompatible,
  isOnAxis,
  splReferenceReason,
} from './analysis/reference-gate'
import { smoothFractionalOctave } from './analysis/smoothing'
import { computeTransferFunction } from './analysis/transfer-function'
import { fft, ifft, isPow2 } from './analysis/transforms'
import { bumpMeasIdCounterPast, createMeasurementDataset, nextMeasId } from './files/dataset'
import { MAX_CSV_BYTES, parseFrdOrRewTxt, parseMeasurementCsv } from './files/parsers'

/**
 * `main.ts` spreads the exports of this module into what it publishes, so renaming one of these
 * constants renames it for the callers too. The id functions share one counter with the import
 * dialog: calling `nextMeasId` uses up a number.
 */
export const MeasurementsAPI = {
  MAX_CSV_BYTES,
  parseMeasurementCsv,
  parseFrdOrRewTxt,
  createMeasurementDataset,
  nextMeasId,
  bumpMeasIdCounterPast,
}

/**
 * `nextPow2` is the one key here that differs from the name of its function.
 */
export const MeasurementsDSP = {
  fft,
  ifft,
  isPow2,
  nextPow2: nextPowerOfTwo,
  unwrapDeg,
  resampleToLinearGrid,
  minimumPhaseFromMagnitude,
  computeImpulseResponse,
  computeTransferFunction,
  smoothFractionalOctave,
}

/**
 * Joins the comparisons with the reference checks and the phase wrapping from core, so callers
 * find them under one name.
 */
export const ComparisonAPI = {
  compareSpl,
  compareImpedance,
  compareMeasurement,
  splReferenceReason,
  isOnAxis,
  isDistanceCompatible,
  isExcitationCompatible,
  findBracket,
  wrapTo180,
}

/**
 * Reached as `CalibrationAPI.calibrateMeasurement`, not as a bare name.
 */
export const CalibrationAPI = { calibrateMeasurement }

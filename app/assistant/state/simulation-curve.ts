/*
 * Hands the assistant the frequency response together with the notches found in it. The multi-way
 * result is tried first, then the single driver's data, and last a fixed record that says nothing
 * has been simulated. The `mode` field tells which of the three was returned, and each kind of
 * curve carries its own sign of being outdated.
 */
import { detectSplAnomalies } from '../../chambers/notches'
import { isMultiWayActive } from '../../design/form-values'
import { simData } from '../../design/simulation'
import { stored } from '../../multiway/results/stored-result'
import { staleSingleDriver } from './caveats'

/** The response that the design has now, with its notches. Until the groups have a result it is the single driver's. */
export const simulationCurve = () => multiWayCurve() ?? singleDriverCurve() ?? NO_CURVE

const NO_CURVE = {
  mode: 'none',
  note: 'Belum ada hasil simulasi — jalankan simulasi dulu (set_box/set_driver_param lalu RUN, atau minta user klik RUN).',
} as const

function multiWayCurve() {
  // A result left over from multi-way mode is ignored once that mode is off.
  if (!isMultiWayActive() || !stored.result) return undefined
  const { frequencies, combinedSPL, bands, metrics } = stored.result
  // The sum is searched separately from the bands below, since bands that are smooth by themselves
  // can still cancel each other near a crossover.
  const notches = detectSplAnomalies(frequencies, combinedSPL)
  return {
    mode: 'multi-way' as const,
    resultStatus: stored.status,
    frequencies_Hz: frequencies,
    combinedSPL_dB: combinedSPL,
    combinedNotches: notches,
    bands: bands.map(({ label, spl, phase }) => ({
      label,
      notches: detectSplAnomalies(frequencies, spl),
      phase,
    })),
    combinedMaxSPL_curve: metrics.combinedMaxSPL_curve,
    note: notches.length
      ? `Kurva combinedSPL punya ${notches.length} notch (dip 5dB+). Kalau frekuensinya dekat crossover salah satu grup, itu biasanya masalah time-alignment (acousticOffset/polarity/delayMs), bukan bug.`
      : 'Tidak ada notch tajam terdeteksi di kurva combinedSPL.',
  }
}

function singleDriverCurve() {
  // Undefined lets the caller fall through to `NO_CURVE`.
  if (!simData) return undefined
  const { frequencies, spl, phase } = simData
  const notches = detectSplAnomalies(frequencies, spl)
  return {
    mode: 'single-driver' as const,
    stale: staleSingleDriver(),
    frequencies_Hz: frequencies,
    SPL_dB: spl,
    phase,
    notches,
    note: notches.length
      ? `Kurva SPL punya ${notches.length} notch (dip 5dB+) — lihat array notches untuk frekuensi & kedalamannya.`
      : 'Tidak ada notch tajam terdeteksi di kurva SPL.',
  }
}

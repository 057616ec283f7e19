/*
 * Reads the form, the last single-driver simulation and the multi-way system into one record for
 * the model. The single-driver parts stay in the record while multi-way is on, but are marked
 * inactive so that their figures aren't taken for the design's. Results are renamed on the way so
 * that many keys carry their unit.
 */
import type { SimResult } from '../../../contract/simulation'
import { impedanceSummary } from '../../../core/signal/impedance-summary'
import { boxDims } from '../../design/box-dims'
import { isMultiWayActive } from '../../design/form-values'
import { getBox, getDriver, getOpts, getPort } from '../../design/present-design'
import { simData } from '../../design/simulation'
import { shellNetInternalLiters } from '../../multiway/interior/volume-fit'
import { g } from '../../shell/page-helpers'
import { chamberError, staleSingleDriver } from './caveats'
import { multiWayState } from './multi-way-state'
import { shapeRecord } from './shape-record'

// What is undefined in these records is left out of their JSON.

/** The cabinet design with its accepted results, read at this moment. */
export function designState() {
  const isMultiWay = isMultiWayActive()
  // Turns false into undefined, so the mark appears in the JSON only when it is true.
  const inactive = isMultiWay || undefined
  // Used twice: as the box's shape and as the input of multiWayState, so both describe the same
  // shell.
  const shape = shapeRecord(g('boxShape') || 'rectangular', boxDims(), shellNetInternalLiters())
  // Tested as text before conversion, since Number('') would report a port of 0 mm.
  const builtLength = g('portLengthMm')
  // The chamber error speaks of the single driver's simulation, so it is left out in multi-way
  // mode. Before the first result, simulationResults holds no record and the note tells the model
  // how to get one.
  return {
    driver: { ...getDriver(), inactive },
    box: { ...getBox(), inactive, shape, chamberError: isMultiWay ? undefined : chamberError() },
    port: { ...getPort(), inactive, lengthMm_actual: builtLength ? Number(builtLength) : undefined },
    options: getOpts(),
    driverPresetLoaded: g('driverPreset') || null,
    simulationResults: simData && resultRecord(simData, isMultiWay),
    note: simData
      ? undefined
      : 'No simulation has run yet in this session — call set_box/set_driver_param first, or ask the user to press RUN.',
    multiWaySystem: multiWayState(shape),
  }
}

function resultRecord({ metrics, ...result }: SimResult, inactive: boolean) {
  // In multi-way mode the note already disowns the figures, so staleness isn't asked for, and the
  // volume and driver warnings become null. Unlike undefined, null keeps its key in the JSON,
  // which tells the model that the value was looked for.
  return {
    inactive,
    note: inactive
      ? 'Single-driver mode TIDAK aktif (Multi-Way enabled) — angka di bawah ini (F3_Hz/F10_Hz/maxSPL_dB/dll.) BUKAN hasil yang dipakai desain ini. Lihat multiWaySystem.simulationResults untuk angka yang sebenarnya berlaku.'
      : undefined,
    stale: inactive ? undefined : staleSingleDriver(),
    F3_Hz: metrics.f3,
    F3_note: metrics.f3Note,
    F10_Hz: metrics.f10,
    maxSPL_dB: metrics.maxSPL,
    sensitivity_dB_1W: metrics.sensitivity,
    Qtc: metrics.qtc,
    tuningFreq_Hz: metrics.tuningFreq,
    boxType: metrics.boxType,
    panelResonances: result.panelResonances,
    maxSPL_breakdown: metrics.maxSPL_breakdown ?? null,
    volumeWarning: (!inactive && result.volumeWarning) || null,
    driverWarning: (!inactive && result.driverWarning) || null,
    portRecommendation: metrics.portRecommendation ?? null,
    fbPortLengthOverride: metrics.fbPortLengthOverride ?? null,
    impedanceSummary: impedanceSummary(result.frequencies, result.impedance),
    portGeometryNote: ['ported', 'bandpass'].includes(metrics.boxType)
      ? 'Solver tidak memodelkan arah port, belokan/elbow, ground-loading, atau jarak bebas ke dinding/brace/driver — F3/Fb hasil simulasi TIDAK berubah walau parameter-parameter itu diubah di Designer. Tuning fisik sebenarnya bisa meleset ±1-5Hz dari angka ini akibat efek-efek tersebut. Jangan nyatakan F3/Fb final tanpa menyebutkan keterbatasan ini kalau desain punya port dengan belokan/ground-loading/posisi tidak standar.'
      : null,
  }
}

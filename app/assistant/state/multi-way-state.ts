/*
 * Gathers what the assistant is told about a multi-way design: the group records, the doubts about
 * them, how they fit the shell and its chambers, and the last simulation result. It reads the live
 * groups, form and stored result at the moment of the call and changes none of them. The caller
 * supplies the shape record, whose volumes feed the shell comparison. An outdated result is still
 * reported together with its status, but the panel warnings are drawn from a current one only.
 */
import type { MultiwayBand, MultiwayResult } from '../../../contract/multiway-result'
import { rounded } from '../../../core/numbers'
import {
  computeChamberVolumesFromDividers,
  computeChamberVolumesPolygon,
} from '../../chambers/present-volumes'
import { boxDims } from '../../design/box-dims'
import { groupHasPort } from '../../design/built-port'
import { isMultiWayActive } from '../../design/form-values'
import { driverGroups } from '../../multiway/groups/driver-groups'
import { type GroupChamber, groupChambers } from '../../multiway/interior/geometry-volumes'
import { neededLiters, shellNetInternalLiters } from '../../multiway/interior/volume-fit'
import { groupLayoutPositions } from '../../multiway/layout/present-layout'
import { stored } from '../../multiway/results/stored-result'
import { g } from '../../shell/page-helpers'
import { groupRecord } from './group-record'
import {
  chamberWarnings,
  occupiedChambers,
  offsetWarnings,
  resonanceWarnings,
  wholeShellWarnings,
} from './group-warnings'
import type { ShapeRecord } from './shape-record'

/**
 * An empty list becomes undefined, so the key drops out once the state is turned into JSON.
 */
const ifAny = (warnings: string[]) => (warnings.length ? warnings : undefined)

/** The driver groups, what is doubtful about them, and their result. */
export function multiWayState(shape: ShapeRecord) {
  // Groups that are configured while the mode is off are reported as disabled too. The literal
  // `enabled` lets callers tell the two record types apart.
  if (!isMultiWayActive() || !driverGroups.length) return { enabled: false as const }
  // The result and the closing note exclude each other: both depend on `stored.result`, so the
  // assistant gets either figures or the hint that a simulation has yet to run.
  return {
    enabled: true as const,
    groups: driverGroups.map(groupRecord),
    acousticOffsetConsistencyWarnings: ifAny(offsetWarnings(driverGroups)),
    panelResonancePassbandWarnings: ifAny(panelWarnings()),
    portGeometryNote: driverGroups.some(groupHasPort)
      ? 'Solver tidak memodelkan arah port, belokan/elbow, ground-loading, atau jarak bebas ke dinding/brace/driver untuk grup manapun — F3/Fb per-band TIDAK berubah walau parameter itu diubah. Tuning fisik sebenarnya bisa meleset ±1-5Hz akibat efek ini.'
      : undefined,
    ...shellFit(shape),
    ...chamberFit(),
    simulationResults: stored.result ? resultRecord(stored.result) : undefined,
    note: stored.result
      ? undefined
      : 'Multi-way groups are configured but simulate_multiway has not run yet — call set_driver_groups again or ask the user to click "Simulasikan Multi-Way".',
  }
}

/** Each group excites the panels around its own sub-box. An outdated result knows only those of a former shell. */
const panelWarnings = () =>
  stored.status === 'current'
    ? driverGroups.flatMap((group, i) =>
        resonanceWarnings(stored.result?.bands[i]?.panelResonances ?? [], [group]),
      )
    : []

/**
 * Sets the summed needs of the groups against the net volume of the shell. The warning is judged
 * by `needed.total`, whereas `summedGroupVolumeL` and the shape note show `needed.boxes`, so the
 * figures need not be equal.
 */
function shellFit(shape: ShapeRecord) {
  const shell = shellNetInternalLiters()
  const needed = neededLiters()
  const plain = shape.internalVolumeL_rectangularAssumption
  // Both volumes were already rounded to 0.1L. With 45.0L in a shell whose plain box holds 60.0L
  // the ratio is 0.75, shown as 75.0% and as the factor 0.750. If the plain volume is 0 the
  // quotient is meaningless, which is why the note below also requires `plain > 0`.
  const ratio = shape.internalVolumeL_shapeAware / plain
  return {
    volumeWarning:
      needed.total > shell
        ? `Total volume sub-box semua grup (${needed.text}) LEBIH BESAR dari volume internal shell fisik saat ini (${shell.toFixed(1)}L, dari ${g('boxW')}×${g('boxH')}×${g('boxD')}mm dinding ${g('wallThick')}mm) — belum termasuk ruang untuk divider/bracing. Perbesar Box Dimensions atau kecilkan volume grup.`
        : null,
    shellInternalVolumeL: rounded(shell, 1),
    summedGroupVolumeL: rounded(needed.boxes, 1),
    groupVolumeShapeNote:
      shape.type !== 'rectangular' && plain > 0
        ? `Volume per-grup (${needed.boxes.toFixed(1)}L total) adalah angka DECLARED apa adanya dari tiap grup — belum dikoreksi untuk bentuk "${shape.type}" shell (shellInternalVolumeL di atas SUDAH shape-aware, tapi tidak ada model yang tahu sub-box grup mana menempati bagian shell yang mana). Shell shape-aware ini ${(ratio * 100).toFixed(1)}% dari volume rectangular setara — kalau volume grup disusun berdasarkan asumsi kotak persegi biasa, pertimbangkan koreksi manual dengan rasio yang sama (misal volume grup x ${ratio.toFixed(3)}).`
        : undefined,
  }
}

/**
 * Replaces the full group objects of a chamber by their labels; the groups are already listed in
 * full elsewhere in the state.
 */
const labelled = ({ groups, ...chamber }: ReturnType<typeof occupiedChambers>[number]) => ({
  ...chamber,
  groupLabels: groups.map(({ label }) => label),
})

/** Straight dividers give exact chambers to compare with. Others are measured by the flood fill, without a verdict. */
function chamberFit() {
  const straight = computeChamberVolumesFromDividers()
  if (straight?.valid && straight.chambers.length) {
    const chambers = occupiedChambers(straight, groupLayoutPositions(), boxDims())
    // Strict equality of litres: a group's chamber counts as whole only if its volume is exactly
    // that of one of the straight chambers. A single group that has just a part is enough to
    // switch the answer to the polygon volumes.
    const isWhole = ({ litres }: GroupChamber) => chambers.some(({ volumeL }) => volumeL === litres)
    return {
      groupVolumeMismatchWarnings: ifAny(chamberWarnings(chambers)),
      // A group is offered its part of a chamber that a brace parts further.
      ...(groupChambers().every(isWhole)
        ? { chamberVolumesFromGeometry: { ...straight, chambers: chambers.map(labelled) } }
        : { chamberVolumesFromGeometryPolygon: computeChamberVolumesPolygon() }),
    }
  }
  // Reached when the straight dividers give no valid answer, or a valid one without chambers.
  const flooded = computeChamberVolumesPolygon()
  // Orphan regions alone are enough to pass the flood fill on, even if it found no chamber.
  const hasRegions = flooded.valid && (flooded.chambers.length || flooded.orphanRegions?.length)
  // A valid answer without chambers means that nothing parts the shell, so the groups are held
  // against its whole volume. Where the straight answer is missing or invalid no warning is given,
  // yet that answer is still passed on beside the flooded one.
  return {
    groupVolumeMismatchWarnings: straight?.valid
      ? ifAny(wholeShellWarnings(driverGroups, shellNetInternalLiters()))
      : undefined,
    chamberVolumesFromGeometry: straight,
    chamberVolumesFromGeometryPolygon: hasRegions ? flooded : undefined,
  }
}

/**
 * The status comes from the shared store and not from the result passed in, so this suits only the
 * stored result. Metrics are picked by name: a new one stays unknown to the assistant until it is
 * added here.
 */
const resultRecord = ({ metrics, alignmentWarnings = [], bands }: MultiwayResult) => ({
  resultStatus: stored.status,
  F3_Hz: metrics.f3,
  F10_Hz: metrics.f10,
  combinedPeakSPL_1W: metrics.combinedPeakSPL_1W,
  avgFrontToBackRejection_dB: metrics.avgFrontToBackRejection_dB,
  avgFrontToLeftRejection_dB: metrics.avgFrontToLeftRejection_dB,
  avgFrontToRightRejection_dB: metrics.avgFrontToRightRejection_dB,
  combinedMaxSPL_dB: metrics.combinedMaxSPL_dB,
  combinedMaxSPL_freqHz: metrics.combinedMaxSPL_freqHz,
  combinedMinSPL_dB: metrics.combinedMinSPL_dB,
  combinedMinSPL_freqHz: metrics.combinedMinSPL_freqHz,
  combinedMinSPL_limitingGroup: metrics.combinedMinSPL_limitingGroup,
  combinedMinSPL_limitingFactor: metrics.combinedMinSPL_limitingFactor,
  combinedMaxSPL_note: metrics.combinedMaxSPL_note,
  note_directionality:
    'combinedSPL/metrics above are FRONT-referenced only. IMPORTANT: check the rejection metric matching how the group is actually offset — acousticOffset (front/back) only ever moves avgFrontToBackRejection_dB; lateralOffset (a side-firing driver) only ever moves avgFrontToLeftRejection_dB/avgFrontToRightRejection_dB. A laterally-offset group\'s avgFrontToBackRejection_dB is mathematically stuck at ~0dB for every delayMs/polarity — that is NOT evidence cardioid "isn\'t working", it is the wrong metric for that axis. Check the Left/Right numbers instead.',
  alignmentWarnings,
  bands: bands.map(bandRecord),
})

/**
 * Condenses the directivity curve to a single point, the first at or above 1000 Hz. With points at
 * 900 and 1100 Hz that is the one at 1100, provided the curve rises in frequency; a curve that
 * ends lower gives null. The null defaults keep their keys in JSON, where undefined would be
 * dropped.
 */
const bandRecord = ({
  label,
  warning,
  unfilteredMetrics,
  highestSafeSPL,
  impedanceSummary = null,
  directivity,
}: MultiwayBand) => ({
  label,
  warning,
  unfilteredMetrics,
  highestSafeSPL,
  impedanceSummary,
  directivity: directivity
    ? {
        profile: directivity.profile,
        refFreq: directivity.refFreq,
        at1kHz: directivity.curve.find(({ freq }) => freq >= 1000) ?? null,
      }
    : null,
})

/*
 * Collects the design's state, its layout and its simulated curve into one record for the model.
 * The three are read one after another from the present design, and their scattered warnings are
 * flattened into a single list whose length also goes into the summary sentence.
 */
import { designState } from './design-state'
import { designerLayout } from './designer-layout'
import { simulationCurve } from './simulation-curve'

/** State, layout and curve in one, with all their warnings in one list. */
export function designReport() {
  const { box, driver, port, simulationResults, multiWaySystem } = designState()
  const layout = designerLayout()
  const curve = simulationCurve()
  const notches =
    curve.mode === 'multi-way' ? curve.combinedNotches : curve.mode === 'none' ? [] : curve.notches
  // With multi-way off, the groups' warnings stay out of the list. The opposite case needs no test
  // here, because designState already sets driverWarning to null while multi-way is on.
  const ofGroups = multiWaySystem.enabled ? multiWaySystem : undefined
  // A source may be a list, a single text, null or undefined. The flatMap at the end spreads
  // lists, keeps a text as one entry and drops the empty ones.
  const warnings = [
    layout.overlapWarnings,
    layout.dividerCrossingWarnings,
    layout.portClearanceWarnings,
    layout.spanRangeWarnings,
    layout.portProtrusionWarnings,
    layout.driverPortClearanceWarnings,
    layout.holeMismatchWarnings,
    ofGroups?.acousticOffsetConsistencyWarnings,
    ofGroups?.panelResonancePassbandWarnings,
    ofGroups?.groupVolumeMismatchWarnings,
    ofGroups?.volumeWarning,
    ofGroups?.simulationResults?.bands.flatMap(({ warning }) => warning ?? []),
    simulationResults?.driverWarning,
  ].flatMap(texts => texts ?? [])
  const notchCount = notches.length ? `, ${notches.length} notch di kurva SPL` : ''
  return {
    generatedAt: new Date().toISOString(),
    projectName: document.title || 'QUORSEL design',
    shell: { box, driver, port },
    simulationResults,
    multiWaySystem,
    elements: layout.elements,
    warnings,
    simulationCurveSummary: { mode: curve.mode, notches, note: curve.note },
    summary: `Laporan desain — ${layout.elements.length} elemen, ${warnings.length} warning aktif${notchCount}.`,
  }
}

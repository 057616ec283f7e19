/*
 * Describes the designer's elements in millimetres and runs the geometric checks on them. The
 * checks take their elements as an argument but read the cabinet, driver and port from the form as
 * it stands at the call. The full layout adds the check of divider holes against the drivers, then
 * counts all the lists in one sentence.
 */
import type { DesignElement } from '../../../contract/design-element'
import { coneRadiusMm } from '../../../core/geometry/cone'
import { cutOutFor, MM_PER_INCH } from '../../../core/geometry/openings'
import * as checks from '../../chambers/curve-analysis'
import { boxDims } from '../../design/box-dims'
import { numberIn } from '../../design/form-values'
import { portBoreCm } from '../../design/simulation'
import { builtElements } from '../../designer/design-state'
import { drawnCabinet } from '../../drawings/drawn-cabinet'
import { groupLayoutPositions } from '../../multiway/layout/present-layout'
import { g } from '../../shell/page-helpers'
import { elementRecord } from './element-record'
import { holeMismatches } from './hole-mismatches'

/** The layout checks on these elements, in the cabinet that the form describes. */
export function layoutWarnings(elements: DesignElement[]) {
  const { Sd, port, boxType } = drawnCabinet()
  // Both sizes are diameters in millimetres: twice the cone's radius, and the basket converted
  // from inches.
  const cutOut = cutOutFor(2 * coneRadiusMm(Sd), numberIn(g, 'basketIn') * MM_PER_INCH)
  // One set of options serves all six checks. An unset port length reads as 0 and is passed as
  // null, so it isn't taken for a real length.
  const options = {
    bd: boxDims(),
    // In a bandpass box the driver's hole is in the divider.
    singleDriverCutOutMm: boxType === 'bandpass' ? 0 : cutOut,
    singleDriverPort: port,
    singleDriverPortDiamCm: portBoreCm(),
    singleDriverPortLengthMm: numberIn(g, 'portLengthMm') || null,
  }
  // The order of these keys matters: summaryOf counts the lists by position, not by name.
  return {
    overlapWarnings: checks.computeLayoutOverlaps(elements, options),
    dividerCrossingWarnings: checks.computeDividerCrossings(elements, options),
    portClearanceWarnings: checks.computePortClearanceWarnings(elements, options),
    driverPortClearanceWarnings: checks.computeDriverPortClearanceWarnings(elements, options),
    spanRangeWarnings: checks.computeSpanRangeWarnings(elements, options),
    portProtrusionWarnings: checks.computePortProtrusionWarnings(elements, options),
  }
}

/** What the designer's sheets show, in words and millimetres. */
export function designerLayout() {
  const [bd, elements] = [boxDims(), builtElements()]
  // The hole check has to come last, after the six spread lists, because summaryOf reads it as the
  // seventh count.
  const warnings = {
    ...layoutWarnings(elements),
    holeMismatchWarnings: holeMismatches(elements, groupLayoutPositions(), bd),
  }
  return {
    elements: elements.map(element => elementRecord(element, bd, numberIn(g, 'portLengthMm'))),
    centerLine_mm: Math.round(bd.W / 2),
    ...warnings,
    summary: summaryOf(warnings),
  }
}

function summaryOf(warnings: Record<string, string[]>): string {
  const counts = Object.values(warnings).map(({ length }) => length)
  // One non-empty list is enough for the sentence with counts, which then names the empty ones
  // with 0 too.
  if (!counts.some(Boolean)) {
    return 'Tidak ada elemen yang terdeteksi tumpang tindih, dipotong sekat/brace, port dengan clearance kurang, port yang tumpang tindih dengan driver, span di luar rentang kabinet, port yang menonjol keluar panel, atau lubang sekat yang tidak cocok driver terdekat.'
  }
  // Follows the key order of the warnings: lists of 2, 0, 1, 0, 0, 0 and 0 entries give 2 overlaps
  // and 1 port too near a panel. A new list must be added here at the same position.
  const [overlaps, crossings, nearPanels, inDrivers, spans, protrusions, holes] = counts
  return `${overlaps} kemungkinan elemen tumpang tindih, ${crossings} sekat/brace memotong elemen lain, ${nearPanels} port dengan clearance kurang dari 1x diameter dari sekat/brace, ${inDrivers} port yang TUMPANG TINDIH dengan driver di grup yang sama, ${spans} span di luar rentang kabinet [0,1], ${protrusions} port yang tube-nya menonjol keluar panel, ${holes} lubang sekat dengan ukuran tidak cocok driver terdekat — lihat ${Object.keys(warnings).join('/')} untuk detail.`
}

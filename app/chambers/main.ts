// The litres of the cabinet's interior, and what is wrong with its layout.
import type { DesignElement } from '../../contract/design-element'
import { portBoreCm } from '../design/simulation'
import { publish } from '../shell/page'
import './chamber-state'
import * as curveAnalysis from './curve-analysis'
import { holeLikelyCoversPosition, rotatedLateralCrossing } from './layout/crossings'
import type { PortOptions } from './layout/ports'
import { elTag, mmFmt } from './layout/wording'
import './present-volumes'

const published = publish({
  ...curveAnalysis,
  /** On the page the single driver's port carries no size of its own. */
  computePortClearanceWarnings: (elements: DesignElement[], opts?: PortOptions) =>
    curveAnalysis.computePortClearanceWarnings(elements, {
      singleDriverPortDiamCm: portBoreCm(),
      ...opts,
    }),
  elTag,
  mmFmt,
  holeLikelyCoversPosition,
  rotatedLateralCrossing,
})
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

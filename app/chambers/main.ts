// The litres of the cabinet's interior, and what is wrong with its layout.
import type { DesignElement } from '../../contract/design-element'
import { numberIn } from '../design/form-values'
import { publish } from '../shell/page'
import { g } from '../shell/page-helpers'
import './chamber-state'
import * as curveAnalysis from './curve-analysis'
import { holeLikelyCoversPosition, rotatedLateralCrossing } from './layout/crossings'
import type { PortOptions } from './layout/ports'
import { elTag, mmFmt } from './layout/wording'
import './present-volumes'

const published = publish({
  ...curveAnalysis,
  /** On the page the single driver's port is as wide as the form says. */
  computePortClearanceWarnings: (elements: DesignElement[], opts?: PortOptions) =>
    curveAnalysis.computePortClearanceWarnings(elements, {
      singleDriverPortDiamCm: numberIn(g, 'portDiam'),
      ...opts,
    }),
  elTag,
  mmFmt,
  holeLikelyCoversPosition,
  rotatedLateralCrossing,
})
type Published = typeof published
declare module '../shell/page' {
  interface Page extends Published {}
}

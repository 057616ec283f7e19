import { ET } from '../../contract/design-element'
import { refreshChamberVolumeState } from '../chambers/chamber-state'
import { page, publish } from '../shell/page'
import { g } from '../shell/page-helpers'
import { clearElements, createElement, DS } from './design-state'

/** Replaces the design by the driver, port and bracing that the form asks for. Shows nothing by itself. */
export function initDefaultElements(): void {
  clearElements()
  // A fresh design is a single-driver one, with nothing for the mode switch to bring back.
  page.__singleModeSnapshot = null
  page.__mwPrevActive = false

  const add = (...args: Parameters<typeof createElement>) => DS.elements.push(createElement(...args))
  add(ET.DRIVER, 0.5, 0.65, 0)
  if (['ported', 'bandpass'].includes(g('boxType') || 'ported')) add(ET.PORT, 0.72, 0.25, 0)
  const bracing = g('bracingType') || 'single'
  if (bracing !== 'none') add(ET.H_BRACE)
  if (bracing === 'double' || bracing === 'perimeter') for (const ny of [0.25, 0.75]) add(ET.H_BRACE, 0.5, ny)
  if (bracing === 'x') for (const nz of [0.33, 0.66]) add(ET.V_SHELF, 0.5, 0.5, nz, { axis: 'transverse' })

  // The ids are used again, so no chamber model of the former elements may survive.
  refreshChamberVolumeState()
}

const published = publish({ initDefaultElements })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

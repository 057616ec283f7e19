/*
 * Keeps the way the driver faces in step between the form and the design. A change is written to
 * the element before the sheets and the 3D view are refreshed. In a design without a driver,
 * neither direction does anything.
 */
import { ET } from '../../contract/design-element'
import { driverFacingAngleDeg } from '../../core/geometry/interior/driver-facing'
import { showStored } from '../shell/input/field-entry'
import { typedNumber } from '../shell/input/typed-number'
import { publish } from '../shell/page'
import { DS } from './design-state'
import { update3DNow } from './hand-off'
import { redrawAllViews } from './sheets/repaint'

/** There is none in multi-way mode. */
const singleDriver = () => DS.elements.find(({ type }) => type === ET.DRIVER)

/** Turns the driver in the drawings. It has no acoustic effect. */
function setDriverFacing(value: string | number): void {
  const driver = singleDriver()
  if (!driver) return
  // A number wins, and `??` lets 0 stand as an angle. Otherwise only the two side words are kept,
  // and another word becomes 'front'.
  driver.facing = typedNumber(String(value)) ?? (value === 'left' || value === 'right' ? value : 'front')
  redrawAllViews()
  update3DNow()
}

function syncDriverFacingUI(): void {
  const [field, driver] = [document.querySelector<HTMLInputElement>('#driverFacing'), singleDriver()]
  if (field && driver) showStored(field, String(driverFacingAngleDeg(driver)))
}

const published = publish({ setDriverFacing, syncDriverFacingUI })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

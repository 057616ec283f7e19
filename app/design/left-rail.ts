/*
 * Ties the controls of the design form to what must follow an edit: a scheduled simulation, a
 * redrawn view, a fresh label or refreshed chamber records. Nearly all of it runs once on import,
 * so the controls must be on the page by then. Functions reached through `page` are looked up at
 * the moment of the edit and skipped while nobody has published them.
 */
import { DRIVER_FIELDS } from '../../contract/driver-figures'
import { wholeCount } from '../../core/numbers'
import { listen } from '../shell/input/fields'
import { page } from '../shell/page'
import { slv } from '../shell/page-helpers'
import { redrawBoxDiagram } from './box-diagram'
import { SIZE_FIELDS } from './box-dims'
import { onBoxShapeChange, onBoxTypeChange, onPortShapeChange, redrawCabinet } from './box-form'
import { updateFinishSug, updateMatInfo } from './material-card'
import { loadPreset } from './preset-choice'
import { schedSim } from './simulation'

/** What follows an edit of these controls: lists act when another entry is chosen, fields and sliders at once. */
function onEdit(ids: readonly string[], ...steps: (() => void)[]): void {
  // An id without a control is passed over. The steps run in the order given, within one event.
  for (const id of ids) {
    const control = document.getElementById(id)
    control?.addEventListener(control instanceof HTMLSelectElement ? 'change' : 'input', () => {
      for (const step of steps) step()
    })
  }
}

/** The chamber records must know the new shell before the simulation that the edit schedules. */
const refreshChambers = () => page.refreshChamberVolumeState?.()

onEdit(['driverPreset'], loadPreset)
onEdit(DRIVER_FIELDS, schedSim)
onEdit(['basketIn'], () => page.redrawAllViews?.())

onEdit(['boxType'], refreshChambers, onBoxTypeChange, schedSim)
onEdit(['alignment', 'portCount', 'portLengthMm'], schedSim)
// Rounding waits for `change`, since rewriting the field at every keystroke would disturb typing.
// Setting a value from code fires no `input` event, hence the second call to schedule.
listen('portCount', 'change', count => {
  count.value = String(wholeCount(count.value))
  schedSim()
})
onEdit(['boxVolume'], () => slv('boxVolume', 'volLabel'), refreshChambers, schedSim, redrawBoxDiagram)
onEdit(['tuningFreq'], () => slv('tuningFreq', 'fbLabel'), schedSim)
onEdit(['portDiam'], () => slv('portDiam', 'portDiamLabel'), schedSim)
onEdit(['slotPortW'], onPortShapeChange, schedSim)
onEdit(SIZE_FIELDS, refreshChambers, schedSim, redrawBoxDiagram)

onEdit(['material'], schedSim, updateMatInfo)
onEdit(['damping', 'massLoadingKgM2'], schedSim)
onEdit(['bracingType'], schedSim, redrawBoxDiagram)
onEdit(['cornerJoint'], redrawBoxDiagram, () => page.drawInternal?.())
onEdit(['boxShape'], onBoxShapeChange)
onEdit(['wedgeTiltDeg', 'taperWidthDeg', 'noseLengthMm', 'noseWidthMm'], schedSim, redrawCabinet)
onEdit(['finishType'], updateFinishSug)

const facing = document.getElementById('driverFacing') as HTMLInputElement | null
facing?.addEventListener('change', () => page.setDriverFacing?.(facing.value))
// One listener serves all the angle buttons. Clicks between them are ignored, and the facing is
// passed on by hand because the assignment fires no `change`.
document.getElementById('facingAngles')?.addEventListener('click', event => {
  if (!facing || !(event.target instanceof HTMLButtonElement)) return
  facing.value = event.target.value
  page.setDriverFacing?.(facing.value)
})

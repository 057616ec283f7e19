import type { ChamberModel } from '../../contract/chamber-model'
import { ET } from '../../contract/design-element'
import { boxDims } from '../design/box-dims'
import { type Form, isMultiWayActive, numberIn } from '../design/form-values'
import { isPortBuilt } from '../design/present-design'
import { page, publish } from '../shell/page'
import { g } from '../shell/page-helpers'
import { computeChamberModel } from './chamber-model'
import { braceDisplacement } from './displacement'

// What ties the interior to the simulation. Derived here alone, never saved, and unset before the first refresh.

/** Litres taken by the structural panels. */
let BRACE_VOL_OFFSET_L: number | undefined
export let CHAMBER_MODEL: ChamberModel | undefined

/** The model whose litres are simulated. Driver groups have their own, and its slider is hidden beside them. */
export const simulatedChambers = () => (isMultiWayActive() ? undefined : CHAMBER_MODEL)

/** What the designer's panels make of the box that a form describes. */
export function interiorOf(form: Form, elements = page.DS?.elements ?? []) {
  const bd = boxDims(form)
  const braceVolume = braceDisplacement(elements, bd)
  const chambers = computeChamberModel({
    bd,
    // Nobody can give a chamber to a port that isn't there.
    elements: isPortBuilt(form) ? elements : elements.filter(({ type }) => type !== ET.PORT),
    boxVolume: numberIn(form, 'boxVolume'),
    braceVolOffset: braceVolume,
    chamberTypes: page.chambersConfig,
  })
  return { braceVolume, chambers, elements }
}

/** Follows every change of the elements, the chamber types or the box. It starts no simulation. */
export function refreshChamberVolumeState(): void {
  const { braceVolume, chambers } = interiorOf(g)
  BRACE_VOL_OFFSET_L = braceVolume
  CHAMBER_MODEL = chambers
  page.updateChamberSummaryPanel?.()
}

const published = publish({
  get BRACE_VOL_OFFSET_L() {
    return BRACE_VOL_OFFSET_L
  },
  set BRACE_VOL_OFFSET_L(litres) {
    BRACE_VOL_OFFSET_L = litres
  },
  get CHAMBER_MODEL() {
    return CHAMBER_MODEL
  },
  set CHAMBER_MODEL(model) {
    CHAMBER_MODEL = model
  },
  refreshChamberVolumeState,
  computeChamberModel,
})
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

import { refreshChamberVolumeState } from '../chambers/chamber-state'
import { runSimulation } from '../design/simulation'
import { page, publish } from '../shell/page'

type Timer = ReturnType<typeof setTimeout> | undefined
let update3DTimer: Timer
let simElTimer: Timer

/** The chamber records first: the simulation reads its volume from them. Its reply repaints the sheets. */
export function syncToSimulation(): void {
  refreshChamberVolumeState()
  page.showGeometryOffers?.()
  runSimulation()
}

/** One simulation for a burst of edits, 300 ms after the last. */
export function schedSimWithElements(): void {
  clearTimeout(simElTimer)
  simElTimer = setTimeout(syncToSimulation, 300)
}

/** Rebuilds the 3-D cabinet, in place of a rebuild that is still waiting. */
export function update3DNow(): void {
  clearTimeout(update3DTimer)
  page.update3D?.()
}

/** One rebuild of the 3-D cabinet for a burst of edits, 120 ms after the last. */
export function schedUpdate3D(): void {
  clearTimeout(update3DTimer)
  update3DTimer = setTimeout(update3DNow, 120)
}

const published = publish({ syncToSimulation, schedSimWithElements, schedUpdate3D })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

/*
 * Brings the page to four driver groups with simulated results, then times the redrawing of those
 * results and one step of a marker drag. Both use the same page, and the first needs the
 * `multiwayData` that the set-up leaves there.
 */
import { openMeasuredWindow } from './in-window'

// In the real window, because most of the time goes into the page and the charts.

const FOUR_GROUPS = `
  switchView('simulation')
  tickMultiWay(true)
  toggleMultiWayMode()
  addDriverGroup()
  addDriverGroup()
  updateDriverGroupField(0, 'quantity', 2, true)
  updateDriverGroupField(1, 'acousticOffset', 200, true)
  toggleGroupNetwork(1, true)
  toggleGroupHorn(2, true)
  simulateMultiway()`

const { window, measureInWindow, stop } = await openMeasuredWindow()
await window.evaluate(FOUR_GROUPS)

await measureInWindow(
  'from the reply to redrawn results, four groups (under 100 ms)',
  'renderMultiwayResults(multiwayData); syncDesignerForMultiWay(); Array3D.refreshQuorselModel()',
)
// The switch happens between the measurements, so its cost is in neither.
await window.evaluate("switchView('designer')")
await measureInWindow(
  'one step of a marker drag, four groups (under 4 ms)',
  'applyGroupDragPosition(1, 0.2 + i / 100, 0.4, 0.3)',
)
await stop()

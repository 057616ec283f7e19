// The design settings' buttons and the map bar over the viewport.
import { g } from '../../../shell/page-helpers'
import { addSpeakers, createSpeaker } from '../add-speakers'
import { unlessRefused } from '../cabinet-allowance'
import { finishPolyAreaDraw, startPolyAreaDraw } from '../pointer/polygon-area'
import { P } from '../project-store'
import { redraw } from '../redraw'
import { addZone } from '../zones'
import { addArea, addMicrophone, addWall } from './add-objects'
import { arrayPreset } from './array-presets'
import { autoSplayAll } from './auto-splay-all'
import './board-height'
import { loadCabinetPreset } from './cabinet-models'
import { newProject } from './new-project'

/**
 * The preset is complete, names included, before the first speaker is created, and all its
 * speakers go to `addSpeakers` in one call.
 */
function addArrayPreset(role: string): void {
  addSpeakers(...arrayPreset(role, P).map(({ model, ...settings }) => createSpeaker(model, settings)))
}

/**
 * Keys are element ids. The model and the role are read at the click, not when this table is
 * built.
 */
const BUTTONS = {
  'a3d-refreshQuorselBtn': loadCabinetPreset,
  'a3d-addSpk': () => unlessRefused(() => addSpeakers(createSpeaker(g('a3d-addModel')))),
  'a3d-addArrayBtn': () => unlessRefused(() => addArrayPreset(g('a3d-addRole'))),
  'a3d-addMic': () => unlessRefused(addMicrophone),
  'a3d-addWall': () => unlessRefused(addWall),
  'a3d-addArea': addArea,
  'a3d-addAreaPoly': startPolyAreaDraw,
  'a3d-finishAreaPoly': finishPolyAreaDraw,
  'a3d-autoSplayAllBtn': autoSplayAll,
  'a3d-newProj': newProject,
  'a3d-addZone': addZone,
}
// Each function receives the click event as its argument, so one that takes a parameter of its own
// needs a wrapper. Ids that the page lacks are skipped.
for (const [id, act] of Object.entries(BUTTONS)) document.getElementById(id)?.addEventListener('click', act)

for (const id of ['a3d-band', 'a3d-weighting', 'a3d-mode', 'a3d-res']) {
  document.getElementById(id)?.addEventListener('change', () => redraw.scheduleMap())
}

/** A wheel that turns over a number field would change it, unnoticed while the page scrolls. */
function keepNumber(event: WheelEvent): void {
  // This also stops the page from scrolling while the pointer is over such a field.
  if ((event.target as Element).matches('input[type=number]')) event.preventDefault()
}
// Listening on the containers covers fields that are added to them later. `passive: false` is
// needed because a passive listener can't prevent the default.
for (const id of ['a3d-root', 'floatArrayWin', 'a3d-toolbarModal']) {
  document.getElementById(id)?.addEventListener('wheel', keepNumber, { passive: false })
}

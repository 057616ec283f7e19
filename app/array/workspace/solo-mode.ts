import { publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { setScaleMode } from './maps/map-scale'
import { redraw } from './redraw'
import { selection } from './selection'

/** The colour scale that comes back when solo ends. */
let soloPrevScaleMode: string | null = null

/**
 * Hears only the speaker that was picked last, whatever is muted. The colour scale follows on its own meanwhile: one
 * cabinet would hardly show on a scale that is pinned for the whole system.
 */
function toggleSoloMode(): void {
  selection.soloMode = !selection.soloMode
  document.getElementById('a3d-soloBtn')?.setAttribute('aria-pressed', String(selection.soloMode))
  if (selection.soloMode) {
    soloPrevScaleMode = g('a3d-scaleMode')
    chooseScale('auto')
  } else if (soloPrevScaleMode) {
    chooseScale(soloPrevScaleMode)
    soloPrevScaleMode = null
  }
  redraw.scheduleMap()
  redraw.drawResp()
}

function chooseScale(mode: string): void {
  const picker = document.getElementById('a3d-scaleMode') as HTMLSelectElement | null
  const field = document.getElementById('a3d-scaleFixedWrap')
  if (!picker) return
  picker.value = mode
  if (field) field.hidden = mode !== 'fixed'
  setScaleMode(mode, Number(g('a3d-scaleFixedVal')) || undefined)
}

const published = publish({ toggleSoloMode })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

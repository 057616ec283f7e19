import { messageOf } from '../../../shell/message-of'
import { publish } from '../../../shell/page'
import { fixNotch } from '../../model/notch-fix'
import { acousticScene } from '../active-speakers'
import { commit } from '../project-store'
import { redraw } from '../redraw'
import { selection } from '../selection'
import { plottedMic } from './plotted-mic'

/** Long enough for the panel to show what comes. */
const PAINT_MS = 30

const COMPUTING = { ok: false, text: 'Menghitung…' }

/** Raises the deepest notch in the plot. The page stands still for up to a second, so the panel says so first. */
async function autoFixNotch(): Promise<void> {
  const earlier = selection.autoFixMsg
  if (earlier === COMPUTING) return
  selection.autoFixMsg = COMPUTING
  redraw.drawResp()
  await new Promise(painted => setTimeout(painted, PAINT_MS))
  let refusal: unknown
  try {
    selection.autoFixMsg = fixNotch(acousticScene(), plottedMic())
    if (selection.autoFixMsg.ok) {
      commit(true)
    }
  } catch (error) {
    selection.autoFixMsg = earlier
    refusal = error
  }
  redraw.drawResp()
  if (refusal) alert(messageOf(refusal))
}

const published = publish({ autoFixNotch })
type Published = typeof published
declare module '../../../shell/page' {
  interface Page extends Published {}
}

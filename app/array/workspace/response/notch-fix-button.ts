import { messageOf } from '../../../shell/message-of'
import { publish } from '../../../shell/page'
import { inTurns } from '../../../shell/timing/in-turns'
import { fixNotch } from '../../model/notch-fix'
import { activeElements } from '../../model/prediction/elements'
import { acousticScene } from '../active-speakers'
import { beginEdit, captureSnapshot, commit, P } from '../project-store'
import { redraw } from '../redraw'
import { selection } from '../selection'
import { plottedMic } from './plotted-mic'

const COMPUTING = { ok: false, text: 'Menghitung…' }

let isSearching = false

/**
 * Raises the deepest notch in the plot, in turns with the page. An edit meanwhile starts the search anew; an undo or
 * another project ends it.
 */
async function autoFixNotch(): Promise<void> {
  if (isSearching) return
  isSearching = true
  const earlier = selection.autoFixMsg
  const project = P
  selection.autoFixMsg = COMPUTING
  redraw.drawResp()
  let refusal: unknown
  try {
    while (P === project && !(await searched()));
  } catch (error) {
    selection.autoFixMsg = earlier
    refusal = error
  }
  isSearching = false
  redraw.drawResp()
  if (refusal) alert(messageOf(refusal))
}

/** False when the venue, or what solo mode lets through, changed before the search had ended. */
function searched(): Promise<boolean> {
  const [project, snapshot, sounding] = [P, captureSnapshot(), soundingNow()]
  return inTurns(
    search(),
    redraw.drawResp,
    () => P !== project || captureSnapshot() !== snapshot || soundingNow() !== sounding,
  )
}

const soundingNow = () =>
  activeElements(acousticScene())
    .map(({ speakerId, elementIndex }) => `${speakerId}:${elementIndex}`)
    .join()

function* search() {
  beginEdit()
  selection.autoFixMsg = yield* fixNotch(acousticScene(), plottedMic())
  if (selection.autoFixMsg.ok) commit(true)
}

const published = publish({ autoFixNotch })
declare module '../../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

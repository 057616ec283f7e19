// The response card: the plot at the chosen microphone, its readout, and the panel of traces, headroom and arrivals.

import { onContentReady } from '../../../shell/start-up'
import { onLookChange } from '../../../shell/theme'
import { oncePerFrame } from '../../../shell/timing/once-per-frame'
import { rebuildEls } from '../active-speakers'
import { provide } from '../redraw'
import './notch-fix-button'
import { drawPlot, plotCanvas } from './plot'
import { plottedMic } from './plotted-mic'
import { drawResponseHover } from './readout'
import './response.css'
import { drawSidePanel } from './side-panel'

/** Returns false while the card isn't shown. */
function drawCard(): boolean {
  const mic = plottedMic()
  if (!drawPlot(mic)) return false
  drawResponseHover()
  drawSidePanel(mic)
  return true
}
const drawCardInNextFrame = oncePerFrame(drawCard)

/** A hidden card gets one more try: if it is back before the next frame, no change of size tells of that. */
function drawResp(): void {
  if (!drawCard()) drawCardInNextFrame()
}
provide({ drawResp })

onContentReady(() => {
  // The first map takes a while. Until then the plot shows what that will begin with.
  rebuildEls()
  // Before the plot, which takes the panel's place while that is empty.
  drawSidePanel(plottedMic())
  // Its first call comes as soon as the card is laid out.
  new ResizeObserver(drawResp).observe(plotCanvas)
  onLookChange(drawResp)
})

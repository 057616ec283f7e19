/*
 * Lets a drag draw a rectangle over the view and selects the cabinets of one sub group that lie
 * within it. `drawMarquee` returns the gesture: each move replaces `frame` and repaints the one
 * shared element, and the end hides that and hands the frame to `selectWithin`. Frames are in
 * pixels from the canvas's top left corner.
 */
import { Vector3 } from 'three'
import { type ArraySpeaker, isSubGroup } from '../../model/array-project'
import { P } from '../project-store'
import { redraw } from '../redraw'
import { activeCamera } from '../scene/cameras'
import { chooseCabinets, selection } from '../selection'
import { viewportCanvas } from '../viewport-canvas'
import type { Gesture } from './gesture'
import './marquee.css'
import type { PagePoint } from './ray'

const { viewport, canvas } = viewportCanvas!

/** Smaller than this both ways, it was no more than an unsteady click, px. */
const SMALLEST = 4

const marqueeEl = document.createElement('div')
marqueeEl.className = 'a3d-marquee'
marqueeEl.hidden = true
viewport.append(marqueeEl)

/** Draws a rectangle that selects the cabinets of one sub group. */
export function drawMarquee(press: PagePoint): Gesture {
  const { left, top } = canvas.getBoundingClientRect()
  const [x0, y0] = [press.clientX - left, press.clientY - top]
  let frame = new DOMRect(x0, y0)
  const paint = () => {
    const { x, y, width, height } = frame
    Object.assign(marqueeEl.style, {
      left: `${x}px`,
      top: `${y}px`,
      width: `${width}px`,
      height: `${height}px`,
    })
  }
  paint()
  marqueeEl.hidden = false

  return {
    mayBeClick: false,
    move({ clientX, clientY }) {
      const [x1, y1] = [clientX - left, clientY - top]
      // A drag may go left or up, while a frame needs a positive size: from (100, 80) to (40, 120)
      // it starts at (40, 80), 60 wide and 40 high.
      frame = new DOMRect(Math.min(x0, x1), Math.min(y0, y1), Math.abs(x1 - x0), Math.abs(y1 - y0))
      paint()
    },
    end() {
      marqueeEl.hidden = true
      if (frame.width >= SMALLEST || frame.height >= SMALLEST) selectWithin(frame)
    },
  }
}

/** The group with the most cabinets inside wins, the first one in the speaker list on a tie. */
function selectWithin(frame: DOMRect): void {
  let [winner, inside]: [number | null, number[]] = [null, []]
  for (const speaker of P.spk) {
    const here = cabinetsWithin(frame, speaker)
    if (here.length > inside.length) [winner, inside] = [speaker.id, here]
  }
  // A frame around no cabinet leaves the selection as it was.
  if (winner === null) return
  chooseCabinets(winner, inside)
  redraw.renderLists()
  redraw.renderInsp()
  redraw.markSpeakers()
  redraw.drawResp()
  if (selection.soloMode) redraw.scheduleMap()
}

function cabinetsWithin(frame: DOMRect, speaker: ArraySpeaker): number[] {
  if (!isSubGroup(speaker)) return []
  const { y, z, elementX = [], elementY, elementZ } = speaker
  return elementX.flatMap((x, i) => {
    const at = new Vector3(x, elementY?.[i] ?? y, elementZ?.[i] ?? z).project(activeCamera)
    // Outside -1 to 1 the cabinet isn't between the camera's near and far planes. One behind the
    // eye could otherwise be projected into the frame.
    const isBeforeCamera = Math.abs(at.z) <= 1
    // Projected places run from -1 to 1, upwards in y: 0.5 both ways on a canvas of 800 by 600 is
    // 600 px across and 150 px down.
    const px = ((at.x + 1) / 2) * canvas.clientWidth
    const py = ((1 - at.y) / 2) * canvas.clientHeight
    const { left, right, top, bottom } = frame
    return isBeforeCamera && px >= left && px <= right && py >= top && py <= bottom ? [i] : []
  })
}

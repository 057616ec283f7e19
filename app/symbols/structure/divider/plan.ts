/*
 * Draws a shelf as seen from above, a strip as wide as the panel is thick. A transverse shelf lies
 * level across the sheet, so its strip follows straight from the drawn span. A lateral one is
 * painted in a frame turned about the middle of its line, with the line running along y. The name
 * goes on last, outside that frame.
 */
import { freeEndsOf, isTransverse, turnOf } from '../../../../core/geometry/interior/panel-record'
import { lateralStrip, turnedPoint } from '../../../../core/geometry/interior/shelf-in-plan'
import { rectAbout, turned } from '../../../display/ink'
import { drawnSpan } from '../../sheet/spans'
import { thicknessPx } from '../panel-grip'
import { type Drawing, letterName, paintJoints, paintStrip } from './paint'
import { lineOnPlan, reachBeyondLine } from './shapes'

/** From above every shelf is a strip. */
export function drawInPlan(drawing: Drawing): void {
  if (isTransverse(drawing.el)) drawTransverse(drawing)
  else drawLateral(drawing)
}

function drawTransverse(drawing: Drawing): void {
  const { el, pt } = drawing
  const [left, right] = drawnSpan(drawing, el, 'x')
  const h = thicknessPx(el, drawing)
  const strip = { x: left, y: pt.y - h / 2, w: right - left, h }
  paintStrip(drawing, strip)
  paintJoints(drawing, strip, 'x')
  letterName(drawing, ' (TRANSVERSE)', { x: (left + right) / 2, y: strip.y - 5 })
}

function drawLateral(drawing: Drawing): void {
  const { ctx, el } = drawing
  const { start, middle, length } = lineOnPlan(el, drawing)
  const isFree = Boolean(freeEndsOf(el))
  const { radians } = lateralStrip(el, drawing.bd)
  const [before, beyond] = reachBeyondLine(el, drawing)
  // The reach can differ at the two ends, so the strip's centre shifts by half the difference.
  // With a line of 200 px, 20 before it and 0 beyond, the strip is 220 long about y = -10, from
  // -120 to 100.
  const strip = rectAbout(
    { x: 0, y: (beyond - before) / 2 },
    thicknessPx(el, drawing),
    before + length + beyond,
  )
  turned(ctx, middle, radians, () => {
    paintStrip(drawing, strip)
    // Free ends need not touch a wall.
    if (!isFree) paintJoints(drawing, strip, 'z')
  })
  // Back outside the turned frame, the name's place has to be turned by itself: 5 px past the
  // built end, before the line's start.
  letterName(drawing, isFree || turnOf(el) ? '' : ' (LATERAL)', turnedPoint(start, 0, -before - 5, radians))
}

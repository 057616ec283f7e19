import type { Point } from '../../../core/geometry/outline'
import { onDrag } from '../../display/drag'
import { nearest, type Pointer, pointInDrawing, takeHold } from '../../display/pointer'
import { oncePerFrame } from '../../shell/timing/once-per-frame'

export interface Drag {
  /** In the drawing's units. */
  move(to: Point): void
  end?(): void
}

/**
 * Lets one pointer at a time drag the handles of a drawing, its circles of class "lc-hit". `take` gets the pressed
 * one's data attributes and may refuse it. `redraw` follows the moves, once per animation frame at most.
 * Returns what redraws for any other reason: at once, or during a drag with its next frame.
 */
export function dragHandles(
  drawing: SVGSVGElement,
  take: (handle: DOMStringMap) => Drag | undefined,
  redraw: () => void,
): () => void {
  let isHeld = false
  const redrawSoon = oncePerFrame(redraw)
  const placeOf = (pointer: Pointer) => pointInDrawing(drawing, pointer)
  const centreOf = ({ cx, cy }: SVGCircleElement) => ({ x: cx.baseVal.value, y: cy.baseVal.value })

  /** Handles reach over their neighbours' dots: the one whose dot is nearest is meant, and of two in one place the upper. */
  function handleUnder(pointer: Pointer): SVGCircleElement | null {
    const point = placeOf(pointer)
    const handles = document
      .elementsFromPoint(pointer.clientX, pointer.clientY)
      .filter((element): element is SVGCircleElement => element.matches('circle.lc-hit'))
    return point && nearest(handles, centreOf, point, Infinity)
  }

  onDrag(drawing, press => {
    const handle = handleUnder(press)
    if (!handle) return undefined
    const hold = takeHold(centreOf(handle), press, placeOf)
    const drag = take(handle.dataset)
    if (!drag) return undefined
    isHeld = true
    return {
      move(pointer) {
        const point = hold(pointer)
        if (!point) return
        drag.move(point)
        redrawSoon()
      },
      end() {
        isHeld = false
        drag.end?.()
      },
    }
  })
  return () => (isHeld ? redrawSoon() : redraw())
}

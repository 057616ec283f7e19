import type { Point } from '../../../core/geometry/outline'
import { oncePerFrame } from '../../display/once-per-frame'
import { hasLeft, nearest, pointInDrawing } from '../../display/pointer'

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
  let held: { drag: Drag; press: PointerEvent; hasMoved: boolean } | undefined
  const redrawSoon = oncePerFrame(redraw)
  const isHandle = (target: unknown): target is SVGCircleElement =>
    target instanceof SVGCircleElement && target.matches('.lc-hit')

  /** Handles reach over their neighbours' dots: the one whose dot is nearest is meant, and of two in one place the upper. */
  function handleUnder(event: PointerEvent): SVGCircleElement | null {
    const point = pointInDrawing(drawing, event)
    const handles = document.elementsFromPoint(event.clientX, event.clientY).filter(isHandle)
    const place = ({ cx, cy }: SVGCircleElement) => ({ x: cx.baseVal.value, y: cy.baseVal.value })
    return point && nearest(handles, place, point, Infinity)
  }

  drawing.addEventListener('pointerdown', event => {
    const handle = handleUnder(event)
    if (!handle || held || event.button !== 0) return
    // What is being typed belongs to the band that was selected until now.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    const drag = take(handle.dataset)
    if (!drag) return
    held = { drag, press: event, hasMoved: false }
    event.preventDefault()
    drawing.setPointerCapture(event.pointerId)
  })

  drawing.addEventListener('pointermove', event => {
    if (held?.press.pointerId !== event.pointerId) return
    // A click must not pull a handle of the live device under the pointer.
    held.hasMoved ||= hasLeft(held.press, event)
    const point = held.hasMoved && pointInDrawing(drawing, event)
    if (!point) return
    held.drag.move(point)
    redrawSoon()
  })

  for (const type of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
    drawing.addEventListener(type, event => {
      if (held?.press.pointerId !== event.pointerId) return
      const { drag } = held
      held = undefined
      drag.end?.()
    })
  }

  // A finger on a handle drags it; anywhere else it scrolls the page.
  drawing.addEventListener('touchstart', event => isHandle(event.target) && event.preventDefault(), {
    passive: false,
  })
  return () => (held ? redrawSoon() : redraw())
}

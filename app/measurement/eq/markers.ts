// A filter is a marker at its frequency and gain. It is hit, dragged and made with the very scale that is drawn.
import type { Point } from '../../../core/geometry/outline'
import { clamp, rounded } from '../../../core/numbers'
import type { EqFilter } from '../../../core/signal/filter-response'
import { onMouseDrag } from '../../display/drag'
import { frequencyAtX, xOfFrequency } from '../../display/frequency-axis'
import { nearest, type Pointer, takeHold } from '../../display/pointer'
import { frequencyAxis, type Scale, valueAtY, yWithin, zoomed } from '../graph/graph'
import { onRightClick } from '../graph/right-drag'
import { M } from '../state'
import { changeChain, changeFilter, removeEqFilter } from './chain'
import { newFilter } from './settings'
import { currentEqTraceId, eqFiltersFor, eqGlobalFor } from './target'

interface Size {
  width: number
  height: number
}

/** px */
const REACH = 8

/** The level axis of the graphs before and after, zoom included. */
export function eqScale({ height }: Size): Scale {
  const range = zoomed(eqGlobalFor(currentEqTraceId()).scaleDb || 18, M.eqYZoom)
  return { min: -range, max: range, top: 0, bottom: height }
}

export const markerPlace = ({ width }: Size, scale: Scale, { freq, gainDb }: EqFilter): Point => ({
  x: xOfFrequency(frequencyAxis(width), Math.max(freq, 20)),
  y: yWithin(scale, gainDb),
})

function pointIn(canvas: HTMLElement, { clientX, clientY }: Pointer): Point {
  const { left, top } = canvas.getBoundingClientRect()
  return { x: clientX - left, y: clientY - top }
}

const gestureAt = (canvas: HTMLElement, pointer: Pointer) => gestureOn(canvas, pointIn(canvas, pointer))

/** What a point means on the graph; null without a trace, and while the chain is bypassed. */
function gestureOn(canvas: HTMLElement, point: Point) {
  const traceId = currentEqTraceId()
  if (traceId === null || eqGlobalFor(traceId).bypass) return null
  const box = canvas.getBoundingClientRect()
  const scale = eqScale(box)
  const filters = eqFiltersFor(traceId)
  const placeOf = (filter: EqFilter) => markerPlace(box, scale, filter)
  const hit = nearest(filters, placeOf, point, REACH)
  return {
    traceId,
    filters,
    marker: hit && placeOf(hit),
    /** Of the marker under the pointer, −1 for none. */
    index: hit ? filters.indexOf(hit) : -1,
    // The fields would cut off further digits.
    freq: rounded(clamp(frequencyAtX(frequencyAxis(box.width), point.x), 20, 20_000), 1),
    gainDb: rounded(clamp(valueAtY(scale, point.y), scale.min, scale.max), 1),
  }
}

function followDrags(canvas: HTMLElement): void {
  onMouseDrag(canvas, press => {
    const held = press.button === 0 ? gestureAt(canvas, press) : null
    if (!held?.marker) return undefined
    const { index } = held
    const hold = takeHold(held.marker, press, pointer => pointIn(canvas, pointer))
    return {
      move(now) {
        const to = hold(now)
        const at = to && gestureOn(canvas, to)
        // The chain may have been replaced meanwhile, through the shared store.
        if (at?.filters[index]) changeFilter(at.traceId, index, { freq: at.freq, gainDb: at.gainDb })
      },
    }
  })
}

export function initEqCanvasInteraction(): void {
  const canvas = document.getElementById('meas-eq-canvasBefore')
  if (!canvas) return
  followDrags(canvas)
  canvas.addEventListener('dblclick', event => {
    const at = gestureAt(canvas, event)
    if (at) changeChain(filters => [...filters, newFilter(at.freq, at.gainDb)])
  })
  onRightClick(canvas, event => {
    const at = gestureAt(canvas, event)
    if (at && at.index >= 0) removeEqFilter(at.traceId, at.index)
  })
  const turnWidth = (event: WheelEvent) => {
    const at = gestureAt(canvas, event)
    if (!at || at.index < 0) return
    event.preventDefault()
    changeFilter(at.traceId, at.index, {
      q: clamp(at.filters[at.index].q - 0.1 * Math.sign(event.deltaY), 0.1, 20),
    })
  }
  canvas.addEventListener('wheel', turnWidth, { passive: false })
}

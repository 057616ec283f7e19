// Everything the pointer does in the 3-D view beside moving the camera.
import { hasLeft } from '../../../display/pointer'
import { isSubGroup } from '../../model/array-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { P } from '../project-store'
import { holdCamera } from '../scene/cameras'
import { select, selectCabinet } from '../select'
import { selection } from '../selection'
import { viewportCanvas } from '../viewport-canvas'
import { dragCabinet } from './cabinet-drag'
import type { Gesture } from './gesture'
import { hitAt, hitCabinetAt } from './hits'
import { hideLevel, showLevelAt } from './level-readout'
import { drawMarquee } from './marquee'
import { addCorner, polyDraft } from './polygon-area'
import './polygon-preview'
import { pointAtHeight } from './ray'

const { canvas } = viewportCanvas!

/** Null as well once a second finger has come down, which turns the camera. */
let downAt: PointerEvent | null = null
let gesture: Gesture | null = null
/** The press that began the gesture, until the pointer leaves it: a look at a cabinet must not move that. */
let restingAt: PointerEvent | null = null

function press(event: PointerEvent): void {
  downAt = event.isPrimary ? event : null
  if (!downAt || polyDraft) return
  gesture = gestureFrom(event)
  if (!gesture) return
  restingAt = event
  hideLevel()
  holdCamera(true)
  canvas.setPointerCapture(event.pointerId)
}

function gestureFrom(event: PointerEvent): Gesture | null {
  const cabinet = hitCabinetAt(event)
  if (cabinet) return dragCabinet(cabinet.group, cabinet.index, event)
  return event.shiftKey ? drawMarquee(event) : null
}

function move(event: PointerEvent): void {
  if (!event.isPrimary) return
  if (restingAt && hasLeft(restingAt, event)) restingAt = null
  if (gesture) restingAt ?? gesture.move(event)
  else showLevelAt(event)
}

function release(event: PointerEvent): void {
  if (!event.isPrimary) return
  const isClick = event.type === 'pointerup' && downAt && !hasLeft(downAt, event)
  downAt = null
  const ended = gesture
  gesture = null
  if (ended) {
    holdCamera(false)
    ended.end()
  }
  if (isClick && ended?.mayBeClick !== false) click(event)
}

function click(event: PointerEvent): void {
  if (polyDraft) {
    const corner = pointAtHeight(event, 0)
    if (corner) addCorner(corner.x, corner.z)
    return
  }
  const hit = hitAt(event)
  if (!hit) return
  const { kind, id, elementIndex = 0 } = hit
  if (kind === 'mic') selection.selMic = id
  if (kind === 'spk' && hasCabinets(id)) selectCabinet(id, elementIndex)
  else select(kind, id)
}

function hasCabinets(speakerId: number): boolean {
  const speaker = P.spk.find(({ id }) => id === speakerId)
  return Boolean(speaker && (isSubGroup(speaker) || MODELS.get(speaker.model)?.kind === 'array'))
}

// In the capture phase: the camera's own listener comes right after, and finds the camera held.
canvas.addEventListener('pointerdown', press, { capture: true })
canvas.addEventListener('pointermove', move)
canvas.addEventListener('pointerup', release)
canvas.addEventListener('pointercancel', release)
canvas.addEventListener('pointerleave', hideLevel)
// A held camera doesn't keep the browser's menu away from the right button.
canvas.addEventListener('contextmenu', event => event.preventDefault())

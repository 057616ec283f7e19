import { type Camera, Plane, Raycaster, Vector2, Vector3 } from 'three'
import { simulatedChambers } from '../../../chambers/chamber-state'
import { hasLeft, pointOn } from '../../../display/pointer'
import { chamberReadout } from './chamber-readout'
import type { CabinetModel } from './model'

interface DividerDrag {
  /** The point is in the cabinet's own frame, cm. */
  moveTo(point: Vector3): void
  release(): void
}

/** Lets the mouse drag the divider and ask a chamber for its volume. */
export function listenForPicks(
  canvas: HTMLCanvasElement,
  camera: Camera,
  model: CabinetModel,
  drag: DividerDrag,
): void {
  const raycaster = new Raycaster()
  const mouse = new Vector2()
  const label = Object.assign(document.createElement('div'), { className: 'chamber-readout', hidden: true })
  canvas.parentElement?.append(label)
  // No mesh is held: a simulation may replace the panel in the middle of a drag.
  let isDragging = false
  /** Where the divider was pressed, until the drag begins. */
  let restingAt: MouseEvent | undefined

  function rayThrough(event: MouseEvent): Raycaster {
    const { x, y } = pointOn(canvas, { width: 2, height: 2 }, event)
    raycaster.setFromCamera(mouse.set(x - 1, 1 - y), camera)
    return raycaster
  }

  function nearestMarked(event: MouseEvent, mark: 'isDivider' | 'chamberId') {
    const marked = model.chambers.children.filter(({ userData }) => userData[mark])
    return rayThrough(event).intersectObjects(marked, false).at(0)?.object
  }

  function press(event: MouseEvent): void {
    isDragging = Boolean(nearestMarked(event, 'isDivider'))
    if (!isDragging) return
    restingAt = event
    label.hidden = true
    // Tells the orbit that this press is taken.
    event.preventDefault()
  }

  function move(event: MouseEvent): void {
    if (restingAt && hasLeft(restingAt, event)) restingAt = undefined
    if (!isDragging || restingAt) return
    const midHeight = new Plane(new Vector3(0, 1, 0), -model.position.y)
    const point = rayThrough(event).ray.intersectPlane(midHeight, new Vector3())
    if (point) drag.moveTo(model.worldToLocal(point))
  }

  function readChamber(event: MouseEvent): void {
    const probe = nearestMarked(event, 'chamberId')
    label.hidden = !probe
    if (!probe) return
    label.textContent = chamberReadout(probe.userData.chamberId, simulatedChambers())
    // The panel would cut off what passes its edge.
    const left = Math.min(event.offsetX + 12, canvas.clientWidth - label.offsetWidth - 4)
    label.style.left = `${Math.max(0, left)}px`
    label.style.top = `${Math.min(event.offsetY + 12, canvas.clientHeight - label.offsetHeight - 4)}px`
  }

  canvas.addEventListener('mousedown', press, { capture: true })
  canvas.addEventListener('mousemove', move)
  canvas.addEventListener('mouseup', () => {
    if (isDragging) drag.release()
    isDragging = false
  })
  canvas.addEventListener('mouseleave', () => {
    isDragging = false
    label.hidden = true
  })
  canvas.addEventListener('dblclick', readChamber)
}

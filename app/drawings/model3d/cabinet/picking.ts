import { Box3, type Camera, type Intersection, Raycaster, Vector2, Vector3 } from 'three'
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
  /**
   * Both ends of the line on which the pressed spot of the divider moves while it is dragged: so the panel stays under
   * the pointer from wherever the cabinet is seen. No mesh is held, because a simulation may replace the panel.
   */
  let rail: [Vector3, Vector3] | undefined
  /** How far from its middle the divider was pressed, in the cabinet's own frame. */
  const grip = new Vector3()
  /** Where it was pressed, until the drag begins. */
  let restingAt: MouseEvent | undefined

  function rayThrough(event: MouseEvent): Raycaster {
    const { x, y } = pointOn(canvas, { width: 2, height: 2 }, event)
    raycaster.setFromCamera(mouse.set(x - 1, 1 - y), camera)
    return raycaster
  }

  function nearestMarked(event: MouseEvent, mark: 'travels' | 'chamberId') {
    const marked = model.chambers.children.filter(({ userData }) => userData[mark])
    return rayThrough(event).intersectObjects(marked, false).at(0)
  }

  function press(event: MouseEvent): void {
    const held = nearestMarked(event, 'travels')
    rail = held && railThrough(held)
    if (!held || !rail) return
    model.worldToLocal(grip.copy(held.point))
    grip.sub(model.worldToLocal(new Box3().setFromObject(held.object).getCenter(new Vector3())))
    restingAt = event
    label.hidden = true
    // Tells the orbit that this press is taken.
    event.preventDefault()
  }

  function move(event: MouseEvent): void {
    if (restingAt && hasLeft(restingAt, event)) restingAt = undefined
    if (!rail || restingAt) return
    const point = new Vector3()
    rayThrough(event).ray.distanceSqToSegment(...rail, undefined, point)
    drag.moveTo(model.worldToLocal(point).sub(grip))
  }

  function readChamber(event: MouseEvent): void {
    const probe = nearestMarked(event, 'chamberId')?.object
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
    if (rail) drag.release()
    rail = undefined
  })
  canvas.addEventListener('mouseleave', () => {
    rail = undefined
    label.hidden = true
  })
  canvas.addEventListener('dblclick', readChamber)
}

/** Far longer than any cabinet, whose model is 40 units large. */
function railThrough({ point, object }: Intersection): [Vector3, Vector3] {
  const along = new Vector3()
  along[object.userData.travels as 'x' | 'z'] = 999
  return [point.clone().sub(along), point.clone().add(along)]
}

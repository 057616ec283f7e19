import { type Intersection, Vector3 } from 'three'
import { isSubGroup, type SubGroup } from '../../model/array-project'
import { P } from '../project-store'
import { type Pickable, type PickTag, pickables } from '../scene/pickable'
import { type PagePoint, rayAt } from './ray'

type Hit = Intersection<Pickable>

const middle = new Vector3()

/** What stands under the pointer, for a click to select. */
export function hitAt(pointer: PagePoint): PickTag | undefined {
  const { cabinets, microphones, walls } = pickables()
  const [seen]: Hit[] = rayAt(pointer).intersectObjects([...cabinets, ...microphones, ...walls], false)
  const tag = seen?.object.userData
  // Beside a small cabinet one most often sees the wall behind it.
  return tag && tag.kind !== 'wall' ? tag : (justMissed(pointer, seen?.distance) ?? tag)
}

/** The sub group's cabinet under the pointer, for a drag to take. */
export function hitCabinetAt(pointer: PagePoint): { group: SubGroup; index: number } | null {
  const [seen]: Hit[] = rayAt(pointer).intersectObjects(pickables().cabinets, false)
  const tag = seen?.object.userData ?? justMissed(pointer)
  const group = P.spk.find(({ id }) => id === tag?.id)
  return group && isSubGroup(group) ? { group, index: tag?.elementIndex ?? 0 } : null
}

/**
 * The small cabinet that the pointer misses by least: neighbours' unseen hit boxes overlap. Those that begin farther
 * from the eye than `before`, m, don't count.
 */
function justMissed(pointer: PagePoint, before = Number.POSITIVE_INFINITY): PickTag | undefined {
  const caster = rayAt(pointer)
  const offset = ({ object }: Hit) =>
    caster.ray.distanceToPoint(middle.setFromMatrixPosition(object.matrixWorld))
  const hits: Hit[] = caster.intersectObjects(pickables().hitBoxes, false)
  const [closest] = hits.filter(hit => hit.distance < before).sort((a, b) => offset(a) - offset(b))
  return closest?.object.userData
}

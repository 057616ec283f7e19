import { type Intersection, Vector3 } from 'three'
import { isSubGroup, type SubGroup } from '../../model/array-project'
import { P } from '../project-store'
import { type Pickable, type PickTag, pickables } from '../scene/pickable'
import { type PagePoint, rayAt } from './ray'

type Hit = Intersection<Pickable>

const centre = new Vector3()

/** What stands under the pointer, for a click to select. */
export function hitAt(pointer: PagePoint): PickTag | undefined {
  const { cabinets, microphones, walls } = pickables()
  const [seen]: Hit[] = rayAt(pointer).intersectObjects([...cabinets, ...microphones, ...walls], false)
  if (seen && seen.object.userData.kind !== 'wall') return seen.object.userData
  // Beside a small cabinet one most often sees the wall behind it.
  const missed = justMissed(pointer)
  const isBeforeWall = missed && (!seen || missed.distance < seen.distance)
  return (isBeforeWall ? missed : seen)?.object.userData
}

/** The sub group's cabinet under the pointer, for a drag to take. */
export function hitCabinetAt(pointer: PagePoint): { group: SubGroup; index: number } | null {
  const [seen]: Hit[] = rayAt(pointer).intersectObjects(pickables().cabinets, false)
  const tag = (seen ?? justMissed(pointer))?.object.userData
  const group = P.spk.find(({ id }) => id === tag?.id)
  return group && isSubGroup(group) ? { group, index: tag?.elementIndex ?? 0 } : null
}

/** The cabinet whose unseen hit box is met nearest to its middle. Neighbours' hit boxes overlap. */
function justMissed(pointer: PagePoint): Hit | undefined {
  const caster = rayAt(pointer)
  const offset = ({ object }: Hit) =>
    caster.ray.distanceSqToPoint(centre.setFromMatrixPosition(object.matrixWorld))
  const hits: Hit[] = caster.intersectObjects(pickables().hitBoxes, false)
  return hits.sort((a, b) => offset(a) - offset(b))[0]
}

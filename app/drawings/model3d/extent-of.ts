import { Box3, type Object3D } from 'three'
import { rounded } from '../../../core/numbers'

/** For tests: from where to where an object reaches along x, y and z of its parent's frame, to a hundredth. */
export function extentOf(object: Object3D): number[][] {
  const { min, max } = new Box3().setFromObject(object.clone(), true)
  return [0, 1, 2].map(axis => [min, max].map(end => rounded(end.getComponent(axis), 2) + 0))
}

/*
 * Merges a small tree of nodes whose parent is scaled, and checks the number of corners, the
 * bounds and one corner reached through the index.
 */
import { BoxGeometry, Group, InstancedMesh, Matrix4, Mesh, MeshBasicMaterial, Vector3 } from 'three'
import { expect, test } from 'vitest'
import { mergedSurface } from './merged-surface'

test('nodes, instances and shapes without an index become one surface around the origin', () => {
  const look = new MeshBasicMaterial()
  const box = new Mesh(new BoxGeometry(2, 2, 2).toNonIndexed(), look)
  box.position.set(101, 11, 0)
  const steps = new InstancedMesh(new BoxGeometry(1, 1, 1), look, 2)
  steps.setMatrixAt(0, new Matrix4().makeTranslation(105, 10.5, 0))
  steps.setMatrixAt(1, new Matrix4().makeTranslation(109.5, 15.5, 0))
  const half = new Group()
  half.scale.setScalar(0.5)

  // Before the halving the shapes span x 100 to 110, y 10 to 16 and z -1 to 1; after it, 50 to 55,
  // 5 to 8 and -0.5 to 0.5. Moving the foot (52.5, 5, 0) to the origin gives the bounds below,
  // with the last instance at x 2 to 2.5.
  const surface = mergedSurface(new Group().add(half.add(box, steps)))

  expect(surface.index?.count).toBe(3 * 12 * 3)
  surface.computeBoundingBox()
  const { min, max } = surface.boundingBox!
  expect([min.toArray(), max.toArray()]).toEqual([
    [-2.5, 0, -0.5],
    [2.5, 3, 0.5],
  ])
  // A corner of the last instance, through the index.
  const corner = new Vector3().fromBufferAttribute(surface.attributes.position, surface.index!.getX(107))
  expect(corner.x).toBeGreaterThanOrEqual(2)
})

import {
  BoxGeometry,
  BufferGeometry,
  CircleGeometry,
  Float32BufferAttribute,
  InstancedMesh,
  type Material,
  Matrix4,
  Mesh,
  SphereGeometry,
  Vector3,
} from 'three'
import { keep } from '../../../display/disposal'

/** Unit shapes around the origin. Everything in the venue is one of them under a matrix of its own. */
export const BOX = keep(new BoxGeometry())
export const DISC = keep(new CircleGeometry(1, 24))
export const BALL = keep(new SphereGeometry(1, 16, 12))
/** A square on the floor that shows the bottom row of its texture at its front edge. */
export const FLOOR = keep(
  new BufferGeometry()
    .setAttribute(
      'position',
      new Float32BufferAttribute([-0.5, 0, -0.5, 0.5, 0, -0.5, 0.5, 0, 0.5, -0.5, 0, 0.5], 3),
    )
    .setAttribute('normal', new Float32BufferAttribute([0, 1, 0, 0, 1, 0, 0, 1, 0, 0, 1, 0], 3))
    .setAttribute('uv', new Float32BufferAttribute([0, 0, 1, 0, 1, 1, 0, 1], 2))
    .setIndex([0, 2, 1, 0, 3, 2]),
)

/** Stretches a unit shape to `w` × `h` × `d` metres around a point. */
export const sized = (w: number, h: number, d: number, x = 0, y = 0, z = 0) =>
  new Matrix4().makeScale(w, h, d).setPosition(x, y, z)

/** A mesh whose place is a matrix of the venue's frame, sheared ones included. Rays meet it at once. */
export function placed(geometry: BufferGeometry, material: Material, pose: Matrix4): Mesh {
  const mesh = new Mesh(geometry, material)
  mesh.matrixAutoUpdate = false
  mesh.matrix.copy(pose)
  mesh.matrixWorld.copy(pose)
  return mesh
}

/** The same shape many times, drawn at once. */
export function repeated(
  geometry: BufferGeometry,
  material: Material,
  poses: readonly Matrix4[],
  renderOrder = 0,
) {
  const mesh = new InstancedMesh(geometry, material, poses.length)
  mesh.renderOrder = renderOrder
  for (const [i, pose] of poses.entries()) mesh.setMatrixAt(i, pose)
  return mesh
}

const HALVES = [-0.5, 0.5]
const EDGES = HALVES.flatMap(a =>
  HALVES.flatMap(b => [
    [new Vector3(-0.5, a, b), new Vector3(0.5, a, b)],
    [new Vector3(a, -0.5, b), new Vector3(a, 0.5, b)],
    [new Vector3(a, b, -0.5), new Vector3(a, b, 0.5)],
  ]),
).flat()

/** The ends of the twelve edges of a box, pair by pair. */
export const edgesOf = (pose: Matrix4): Vector3[] => EDGES.map(end => end.clone().applyMatrix4(pose))

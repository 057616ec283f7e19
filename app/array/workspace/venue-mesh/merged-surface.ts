import {
  Box3,
  BufferAttribute,
  BufferGeometry,
  type InstancedMesh,
  Matrix4,
  type Mesh,
  type Object3D,
  Vector3,
} from 'three'

/**
 * All triangles of a loaded model as one shape, whatever nodes the file splits it into: one thing to draw and one to
 * send rays at. It keeps the model's own units and stands on y = 0, the middle of its footprint over the origin.
 */
export function mergedSurface(model: Object3D): BufferGeometry {
  const { min, max } = new Box3().setFromObject(model, true)
  model.position.sub(new Vector3((min.x + max.x) / 2, min.y, (min.z + max.z) / 2))
  model.updateMatrixWorld(true)

  const parts = partsOf(model)
  const position = new Float32Array(3 * sum(parts, ({ shape }) => shape.attributes.position.count))
  const index = new Uint32Array(sum(parts, ({ shape }) => cornersOf(shape)))
  const corner = new Vector3()
  let [vertex, at] = [0, 0]
  for (const { shape, pose } of parts) {
    const own = shape.attributes.position
    for (let i = 0, corners = cornersOf(shape); i < corners; i++) {
      index[at++] = vertex + (shape.index ? shape.index.getX(i) : i)
    }
    for (let i = 0; i < own.count; i++) {
      corner
        .fromBufferAttribute(own, i)
        .applyMatrix4(pose)
        .toArray(position, 3 * vertex++)
    }
  }
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(position, 3))
    .setIndex(new BufferAttribute(index, 1))
}

interface Part {
  shape: BufferGeometry
  pose: Matrix4
}

function partsOf(model: Object3D): Part[] {
  const parts: Part[] = []
  model.traverse(object => {
    const { isMesh, geometry: shape, matrixWorld } = object as Mesh
    if (!isMesh || !shape.attributes.position) return
    const { isInstancedMesh, count } = object as InstancedMesh
    if (!isInstancedMesh) parts.push({ shape, pose: matrixWorld })
    for (let i = 0; isInstancedMesh && i < count; i++) {
      const pose = new Matrix4()
      ;(object as InstancedMesh).getMatrixAt(i, pose)
      parts.push({ shape, pose: pose.premultiply(matrixWorld) })
    }
  })
  return parts
}

/** Corners of whole triangles. */
const cornersOf = ({ index, attributes }: BufferGeometry) =>
  3 * Math.floor((index ?? attributes.position).count / 3)

const sum = (parts: Part[], size: (part: Part) => number) =>
  parts.reduce((total, part) => total + size(part), 0)

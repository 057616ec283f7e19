import {
  Box3,
  BufferAttribute,
  BufferGeometry,
  type InstancedMesh,
  Matrix4,
  type Mesh,
  type Object3D,
  Triangle,
  Vector3,
} from 'three'
import { sumOf } from '../../../../../core/numbers'
import { DAMAGED, Unreadable } from './unreadable'

/** More than a file of the largest size holds, unless it repeats a mesh again and again. */
const MOST_TRIANGLES = 8_000_000

/**
 * All triangles of a loaded model as one shape, whatever nodes the file splits it into: one thing to draw and one to
 * send rays at. It keeps the model's own units and stands on y = 0, the middle of its footprint over the origin.
 */
export function mergedSurface(model: Object3D): BufferGeometry {
  model.updateMatrixWorld(true)
  const parts = partsOf(model)
  const corners = sumOf(parts, ({ shape }) => cornersOf(shape))
  const vertices = sumOf(parts, ({ shape }) => shape.attributes.position.count)
  if (Math.max(corners, vertices) > 3 * MOST_TRIANGLES) {
    throw new Unreadable({
      id: 'Model ini berisi terlalu banyak segitiga -- gunakan versi low-poly.',
      en: 'This model has too many triangles -- use a low-poly version.',
    })
  }

  // Until the model is at the origin: a survey's coordinates have too many digits for single precision.
  const position = new Float64Array(3 * Math.min(corners, vertices))
  const index = new Uint32Array(corners)
  const corner = new Vector3()
  let [taken, at] = [0, 0]
  for (const { shape, pose } of parts) {
    const own = shape.attributes.position
    // Only corners of sound triangles are taken: any other would count in the model's size.
    const places = new Int32Array(own.count).fill(-1)
    for (const vertex of soundCorners(shape)) {
      if (places[vertex] < 0) {
        corner
          .fromBufferAttribute(own, vertex)
          .applyMatrix4(pose)
          .toArray(position, 3 * taken)
        places[vertex] = taken++
      }
      index[at++] = places[vertex]
    }
  }
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(atOrigin(position.subarray(0, 3 * taken)), 3))
    .setIndex(new BufferAttribute(index.slice(0, at), 1))
}

/** The corners of the triangles that have an area. One with an index out of range, or a corner that is no number, has none. */
function* soundCorners(shape: BufferGeometry): Generator<number> {
  const { position } = shape.attributes
  const triangle = new Triangle()
  const vertexAt = (corner: number) => shape.index?.getX(corner) ?? corner
  for (let i = 0, corners = cornersOf(shape); i < corners; i += 3) {
    const [a, b, c] = [vertexAt(i), vertexAt(i + 1), vertexAt(i + 2)]
    if (Math.max(a, b, c) >= position.count) continue
    const area = triangle.setFromAttributeAndIndices(position, a, b, c).getArea()
    if (area > 0 && area < Infinity) yield* [a, b, c]
  }
}

function atOrigin(position: Float64Array): Float32Array {
  const { min, max } = new Box3().setFromArray(position)
  const foot = [(min.x + max.x) / 2, min.y, (min.z + max.z) / 2]
  if (position.length > 0 && !foot.every(Number.isFinite)) throw new Unreadable(DAMAGED)
  return new Float32Array(position.length).map((_, i) => position[i] - foot[i % 3])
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

import {
  BoxGeometry,
  BufferGeometry,
  EdgesGeometry,
  Float32BufferAttribute,
  LineSegments,
  type Material,
  Mesh,
} from 'three'
import { keep } from '../../display/disposal'

/** x to the right, y up, z toward the front. */
export type Triple = [x: number, y: number, z: number]

export const SIDES = [1, -1] as const

/** A unit shape, stretched and put in its place. Built of these, a model uploads next to nothing. */
export function solid(shape: BufferGeometry, size: Triple, centre: Triple, material: Material): Mesh {
  const mesh = new Mesh(shape, material)
  mesh.scale.set(...size)
  mesh.position.set(...centre)
  return mesh
}

/** Turns a shape's faces inward: from outside only its far ones are seen. */
export function insideOut(shape: BufferGeometry): BufferGeometry {
  shape.scale(-1, 1, 1).computeVertexNormals()
  return shape
}

const BOX = keep(new BoxGeometry())

export const box = (size: Triple, centre: Triple, material: Material) => solid(BOX, size, centre, material)

/** Lets a mesh cast and receive shadows. */
export const shadowed = (mesh: Mesh): Mesh => Object.assign(mesh, { castShadow: true, receiveShadow: true })

const PRISM_FACES = [
  [0, 1, 2, 3],
  [4, 7, 6, 5],
  [0, 4, 5, 1],
  [1, 5, 6, 2],
  [2, 6, 7, 3],
  [3, 7, 4, 0],
]

/** The solid between two quadrilaterals: four corners in a loop, then the four that face them. */
export function buildQuadPrism(corners: Triple[], material: Material): Mesh {
  const vertices = PRISM_FACES.flatMap(([a, b, c, e]) => [a, b, c, a, c, e]).flatMap(i => corners[i])
  const geometry = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(vertices, 3))
  geometry.computeVertexNormals()
  return shadowed(new Mesh(geometry, material))
}

/** Returns what draws those edges of a mesh whose faces meet at more than `degrees`. Each shape is searched once. */
export function outliner(lines: Material, degrees: number): (mesh: Pick<Mesh, 'geometry'>) => LineSegments {
  const found = new WeakMap<BufferGeometry, BufferGeometry>()
  return ({ geometry }) => {
    if (!found.has(geometry)) {
      const edges = keep(new EdgesGeometry(geometry, degrees))
      geometry.addEventListener('dispose', () => edges.dispose())
      found.set(geometry, edges)
    }
    return new LineSegments(found.get(geometry), lines)
  }
}

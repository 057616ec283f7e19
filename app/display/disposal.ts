import type { BufferGeometry, Material, Mesh, Object3D, Texture } from 'three'

/** The texture slots that go with a material. */
export const MATERIAL_TEXTURE_KEYS = [
  'map',
  'normalMap',
  'aoMap',
  'roughnessMap',
  'metalnessMap',
  'emissiveMap',
  'bumpMap',
  'alphaMap',
  'envMap',
  'lightMap',
] as const

const lasting = new WeakSet<BufferGeometry | Material>()

/**
 * Marks a shape or material that every rebuild uses again. Released, it would have to be uploaded anew, and the last
 * material of its kind takes the compiled shader with it: a drag would compile one per step.
 */
export function keep<Resource extends BufferGeometry | Material>(resource: Resource): Resource {
  lasting.add(resource)
  return resource
}

/** Frees a material with its textures. */
export function disposeMaterial(material: Material): void {
  const slots = material as Material & { [key in (typeof MATERIAL_TEXTURE_KEYS)[number]]?: Texture | null }
  for (const key of MATERIAL_TEXTURE_KEYS) slots[key]?.dispose()
  material.dispose()
}

/** Empties a group and frees what the graphics card holds of it, except what is marked with `keep`. */
export function clearGroupResources(group: Object3D): void {
  const resources = new Set<BufferGeometry | Material>()
  group.traverse(object => {
    const { geometry, material } = object as Partial<Mesh>
    if (geometry) resources.add(geometry)
    for (const one of material ? [material].flat() : []) resources.add(one)
    if ('dispose' in object && typeof object.dispose === 'function') object.dispose()
  })
  for (const resource of resources) {
    if (lasting.has(resource)) continue
    if ('isMaterial' in resource) disposeMaterial(resource)
    else resource.dispose()
  }
  group.clear()
}

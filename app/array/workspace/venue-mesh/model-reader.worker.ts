// Reads a 3-D model beside the page: a large one takes seconds.
import { type BufferGeometry, Group, LoadingManager, MeshBasicMaterial, type Object3D } from 'three'
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'
import { OBJLoader } from 'three/addons/loaders/OBJLoader.js'
import { MeshBVH, type SerializedBVH } from 'three-mesh-bvh'
import { messageOf } from '../../../shell/message-of'
import { mergedSurface } from './merged-surface'

export interface ModelFile {
  file: File
  isObj: boolean
}

/** The triangles of a model, and the hierarchy that rays find them by. */
export interface ReadModel {
  position: Float32Array
  tree: SerializedBVH
}

/** `failure` is a text for the user or a loader's own message. */
export type Reply = { model: ReadModel } | { failure: string }

/** Whatever a file refers to must stand in the file itself: nothing else is fetched. */
const embeddedOnly = new LoadingManager()
embeddedOnly.setURLModifier(url => {
  if (url.startsWith('data:')) return url
  throw new Error(
    'Model ini memakai file lain yang tidak ikut dimuat -- ekspor ulang sebagai satu file .glb.',
  )
})

async function readGltf(file: File): Promise<Object3D> {
  const loader = new GLTFLoader(embeddedOnly)
  const look = new MeshBasicMaterial()
  loader.register(({ json }) => {
    const required: string[] = json.extensionsRequired ?? []
    if (required.some(name => /draco|meshopt/.test(name))) {
      throw new Error('Kompresi Draco dan Meshopt tidak didukung -- ekspor ulang tanpa kompresi itu.')
    }
    // The venue gets a look of its own, so that no texture is ever read.
    return { name: 'plain', loadMaterial: async () => look }
  })
  const { scene } = await loader.parseAsync(await file.arrayBuffer(), '')
  return scene ?? new Group()
}

function withTree(surface: BufferGeometry): ReadModel {
  if (!surface.index?.count) throw new Error('Tidak ada permukaan terdeteksi di model.')
  const tree = MeshBVH.serialize(new MeshBVH(surface), { cloneBuffers: false })
  return { position: surface.attributes.position.array as Float32Array, tree }
}

self.onmessage = async ({ data: { file, isObj } }: MessageEvent<ModelFile>) => {
  const reply = (message: Reply, transfer: Transferable[] = []) => self.postMessage(message, { transfer })
  try {
    const model = isObj ? new OBJLoader().parse(await file.text()) : await readGltf(file)
    const read = withTree(mergedSurface(model))
    reply({ model: read }, [
      read.position.buffer,
      read.tree.index!.buffer,
      ...read.tree.roots,
    ] as ArrayBuffer[])
  } catch (error) {
    reply({ failure: messageOf(error) })
  }
}

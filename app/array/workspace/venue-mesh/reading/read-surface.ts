import { type BufferGeometry, Group, LoadingManager, MeshBasicMaterial, type Object3D } from 'three'
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'
import { OBJLoader } from 'three/addons/loaders/OBJLoader.js'
import { mergedSurface } from './merged-surface'
import { DAMAGED, Unreadable, WITHOUT_SURFACE } from './unreadable'

export interface ModelFile {
  file: File
  isObj: boolean
}

/** The triangles in a file. Whatever is wrong with it is thrown as `Unreadable`. */
export async function readSurface({ file, isObj }: ModelFile): Promise<BufferGeometry> {
  try {
    const surface = mergedSurface(isObj ? readObj(await file.text()) : await readGltf(file))
    if (!surface.index?.count) throw new Unreadable(WITHOUT_SURFACE)
    return surface
  } catch (error) {
    throw error instanceof Unreadable ? error : new Unreadable(DAMAGED, { cause: error })
  }
}

/** One loose edge or point would make the loader take its whole object for lines or points. */
function readObj(text: string): Object3D {
  const continued = text.replace(/\\\r?\n/g, ' ')
  return new OBJLoader().parse(continued.replace(/^[ \t]*[lp][ \t].*/gm, ''))
}

/** Whatever a file refers to must stand in the file itself: nothing else is fetched. */
const embeddedOnly = new LoadingManager()
embeddedOnly.setURLModifier(url => {
  if (url.startsWith('data:')) return url
  throw new Unreadable({
    id: 'Model ini memakai file lain yang tidak ikut dimuat -- ekspor ulang sebagai satu file .glb.',
    en: "This model uses other files, which aren't loaded with it -- export it again as one .glb file.",
  })
})

interface GltfHead {
  extensionsRequired?: string[]
  buffers?: { uri?: string }[]
  accessors?: { count: number }[]
}

/** Before the loader takes any memory for what the file claims. */
function checkHead({ extensionsRequired = [], buffers = [], accessors = [] }: GltfHead, bytes: number): void {
  if (extensionsRequired.some(name => /draco|meshopt/.test(name))) {
    throw new Unreadable({
      id: 'Kompresi Draco dan Meshopt tidak didukung -- ekspor ulang tanpa kompresi itu.',
      en: "Draco and Meshopt compression aren't supported -- export it again without them.",
    })
  }
  // A file whose data lie beside it is rightly small, and has to be told so.
  for (const { uri } of buffers) if (uri) embeddedOnly.resolveURL(uri)
  if (accessors.some(({ count }) => !(count <= bytes))) throw new Unreadable(DAMAGED)
}

async function readGltf(file: File): Promise<Object3D> {
  const loader = new GLTFLoader(embeddedOnly)
  const look = new MeshBasicMaterial()
  loader.register(({ json }) => {
    checkHead(json, file.size)
    // The venue gets a look of its own, so that no texture is ever read.
    return { name: 'plain', loadMaterial: async () => look }
  })
  const { scene } = await loader.parseAsync(await file.arrayBuffer(), '')
  return scene ?? new Group()
}

// Reads a 3-D model beside the page: a large one takes seconds.
import { MeshBVH, type SerializedBVH } from 'three-mesh-bvh'
import type { Wording } from '../../../../shell/i18n/tr'
import { type ModelFile, readSurface } from './read-surface'
import { DAMAGED, Unreadable } from './unreadable'

/** The triangles of a model, and the hierarchy that rays find them by. */
export interface ReadModel {
  position: Float32Array
  tree: SerializedBVH
}

/** `failure` is a text for the user. */
export type Reply = { model: ReadModel } | { failure: Wording }

self.onmessage = async ({ data }: MessageEvent<ModelFile>) => {
  const reply = (message: Reply, transfer: Transferable[] = []) => self.postMessage(message, { transfer })
  try {
    const surface = await readSurface(data)
    const position = surface.attributes.position.array as Float32Array
    const tree = MeshBVH.serialize(new MeshBVH(surface), { cloneBuffers: false })
    reply({ model: { position, tree } }, [
      position.buffer,
      tree.index!.buffer,
      ...tree.roots,
    ] as ArrayBuffer[])
  } catch (error) {
    // A surface of which no hierarchy can be built.
    reply({ failure: error instanceof Unreadable ? error.reason : DAMAGED })
  }
}

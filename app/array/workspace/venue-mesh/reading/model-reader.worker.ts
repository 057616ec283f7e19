// Reads a 3-D model beside the page: a large one takes seconds.
import { MeshBVH, type SerializedBVH } from 'three-mesh-bvh'
import { messageOf } from '../../../../shell/message-of'
import { type ModelFile, readSurface } from './read-surface'

/** The triangles of a model, and the hierarchy that rays find them by. */
export interface ReadModel {
  position: Float32Array
  tree: SerializedBVH
}

/** `failure` is a text for the user. */
export type Reply = { model: ReadModel } | { failure: string }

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
    reply({ failure: messageOf(error) })
  }
}

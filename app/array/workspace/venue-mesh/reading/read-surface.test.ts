/*
 * Feeds small OBJ and glTF files, built as text, through `readSurface`. Stray parts have to vanish
 * without a trace in the bounds, and files that can't be used have to be refused with the right
 * text for the user. The globals are replaced before the first read and put back after the last
 * test.
 */
import { afterAll, expect, test, vi } from 'vitest'
import { readSurface } from './read-surface'
import { DAMAGED } from './unreadable'

// The glTF loader looks for the browser's global, and reports its progress.
vi.stubGlobal('self', globalThis)
vi.stubGlobal('ProgressEvent', Event)
afterAll(() => vi.unstubAllGlobals())

const read = (content: string | object, isObj = false) => {
  const text = typeof content === 'string' ? content : JSON.stringify(content)
  return readSurface({ file: new File([text], 'hall'), isObj })
}

/**
 * The fifth corner lies far away and belongs to no face, so the bounds show at once if it was
 * taken along.
 */
const FLOOR = 'v 0 0 0\nv 4 0 0\nv 4 0 2\nv 0 0 2\nv 90 -9 90\nf 1 2 3 4\n'

/** The same floor, and indices from the same buffer. */
function gltf(indices: number[], position: object = {}, nodes = 1) {
  // Five corners of three 4-byte floats fill 60 bytes, which is where the view of the indices
  // begins. `position` overrides fields of the first accessor, and every node draws the same mesh.
  const corners = Float32Array.of(0, 0, 0, 4, 0, 0, 4, 0, 2, 0, 0, 2, 90, -9, 90)
  const data = Buffer.concat([corners, Uint16Array.from(indices)].map(list => Buffer.from(list.buffer)))
  return {
    asset: { version: '2.0' },
    scenes: [{ nodes: Array.from({ length: nodes }, (_, i) => i) }],
    nodes: Array(nodes).fill({ mesh: 0 }),
    meshes: [{ primitives: [{ attributes: { POSITION: 0 }, indices: 1 }] }],
    accessors: [
      {
        bufferView: 0,
        componentType: 5126,
        count: 5,
        type: 'VEC3',
        min: [0, 0, 0],
        max: [4, 0, 2],
        ...position,
      },
      { bufferView: 1, componentType: 5123, count: indices.length, type: 'SCALAR' },
    ],
    bufferViews: [
      { buffer: 0, byteLength: 60 },
      { buffer: 0, byteOffset: 60, byteLength: 2 * indices.length },
    ],
    buffers: [{ byteLength: data.length, uri: `data:;base64,${data.toString('base64')}` }],
  }
}

// The quad makes two triangles, hence six indices, and its 4 × 2 footprint is centred on the
// origin. The backslash carries the loose edge over to a second line, which has to go with it.
test.each([
  ['a loose edge', `${FLOOR}l 1 \\\n5\n`, true],
  ['a loose point before the faces', `p 5\n${FLOOR}`, true],
  ['a face out of range', `${FLOOR}f 1 5 99\n`, true],
  ['an index out of range', gltf([0, 1, 2, 0, 2, 3, 4, 1, 999]), false],
])('%s leaves the other faces, and has no share in their bounds', async (_, content, isObj) => {
  const surface = await read(content, isObj)
  surface.computeBoundingBox()
  expect(surface.index?.count).toBe(6)
  expect(surface.boundingBox).toMatchObject({ min: { x: -2, y: 0, z: -1 }, max: { x: 2, y: 0, z: 1 } })
})

// A count of 50 is below the file's size in bytes and passes the first check, but 600 bytes can't
// be read from a view of 60. The repeated mesh makes 30,000 × 1000 = 30 million corners, above the
// limit of 24 million. The file with its data elsewhere also claims too many corners: the
// reference must be checked first for its own message to win.
test.each([
  ['claims 30 million corners', gltf([0, 1, 2], { bufferView: undefined, count: 3e7 }), DAMAGED.id],
  ['ends too early', gltf([0, 1, 2], { count: 50 }), DAMAGED.id],
  ['is no glTF', '{ "asset', DAMAGED.id],
  ['repeats a mesh without measure', gltf(Array(30_000).fill(0), {}, 1000), 'terlalu banyak segitiga'],
  ['has its data elsewhere', { ...gltf([0], { count: 3e7 }), buffers: [{ uri: 'hall.bin' }] }, 'file lain'],
  ['has no face with an area', gltf([0, 0, 1]), 'Tidak ada permukaan'],
])('a file that %s is refused', (_, content, text) => expect(read(content)).rejects.toThrow(text))

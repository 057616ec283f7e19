export function joined(head: Uint8Array, tail: Uint8Array): Uint8Array {
  const bytes = new Uint8Array(head.length + tail.length)
  bytes.set(head)
  bytes.set(tail, head.length)
  return bytes
}

/**
 * Reads the little-endian fields of a record one after another. Fails unless all its `size` bytes are there: received
 * bytes are often a view, and the buffer behind it would yield someone else's.
 */
export function fieldsOf(bytes: Uint8Array, size: number, offset = 0) {
  const held = bytes.length - offset
  if (offset < 0 || held < size) throw new Error(`payload too short: ${Math.max(0, held)} < ${size}`)
  const view = new DataView(bytes.buffer, bytes.byteOffset + offset, size)
  let end = 0
  const next = (width: number) => {
    end += width
    return end - width
  }
  return {
    u8: () => view.getUint8(next(1)),
    u32: () => view.getUint32(next(4), true),
    f32: () => view.getFloat32(next(4), true),
    flag: () => view.getUint8(next(1)) !== 0,
    /** UTF-8, filled up with NUL. */
    text(width: number) {
      const at = offset + next(width)
      return new TextDecoder().decode(bytes.subarray(at, at + width)).split('\0')[0]
    },
  }
}

export const u32 = (value: number) => [value, value >>> 8, value >>> 16, value >>> 24]

export function f32(value: number): Uint8Array {
  const bytes = new Uint8Array(4)
  new DataView(bytes.buffer).setFloat32(0, value, true)
  return bytes
}

export const flag = (value: unknown) => (value ? 1 : 0)

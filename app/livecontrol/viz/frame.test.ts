/*
 * Checks the frame codec from both ends: fixed bytes for the encoder, and damaged streams for the
 * decoder and the reader that feeds it. Most cases start from one good frame of 18 bytes, of which
 * a single byte is altered. Node's own CRC-32 serves as the independent reference.
 */
import { randomBytes } from 'node:crypto'
import { crc32 as nodeCrc32 } from 'node:zlib'
import { expect, test } from 'vitest'
import { crc32 } from './crc32'
import { encodeFrame, tryDecodeFrame } from './frame'
import { FrameReader } from './frame-reader'

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex')
const good = encodeFrame(200, 0xffffffff, Uint8Array.of(1, 2, 3))
const decoded = { msgType: 200, transactionId: 0xffffffff, payload: Uint8Array.of(1, 2, 3) }

function changed(at: number, byte: number, { withNewCrc = false } = {}): Buffer {
  const frame = Buffer.from(good)
  frame[at] = byte
  // The CRC leaves out the two magic bytes and its own four.
  if (withNewCrc) frame.writeUInt32LE(nodeCrc32(frame.subarray(2, -4)), frame.length - 4)
  return frame
}

test("the CRC has its check value and agrees with Node's", () => {
  expect(crc32(Buffer.from('123456789'))).toBe(0xcbf43926)
  const bytes = randomBytes(1000)
  expect(crc32(bytes)).toBe(nodeCrc32(bytes))
})

test('frames come out byte for byte, up to the largest', () => {
  expect(hex(encodeFrame(13, 1))).toBe('5951010d01000000000000881e00cc')
  expect(hex(encodeFrame(11, 3, Uint8Array.of(0x32, 0)))).toBe('5951010b030000000002003200e4351d2c')
  // 1024 bytes of payload, 11 of header and 4 of CRC.
  expect(tryDecodeFrame(encodeFrame(0, 1, new Uint8Array(1024))).consumed).toBe(1039)
  expect(() => encodeFrame(0, 1, new Uint8Array(1025))).toThrow('payload too large: 1025 > 1024')
})

test("a frame is read from a view, not beyond the view's end, and owns its payload", () => {
  // The five bytes in front give the view an offset in its buffer, and clearing the buffer later
  // shows that the payload was copied.
  const buffer = Buffer.concat([Buffer.alloc(5), good])
  expect(tryDecodeFrame(buffer.subarray(5, -1))).toEqual({ frame: null, consumed: 0, error: null })
  const { frame } = tryDecodeFrame(buffer.subarray(5))
  buffer.fill(0)
  expect(frame).toEqual(decoded)
})

// Length 1027 is 3 + 4 × 256; the 11 header bytes are dropped and the good frame survives. Length
// 14 makes a frame of 29 bytes, exactly the header and the good frame behind it, so both are lost.
// Flags are ignored.
test.each<[string, Uint8Array, string[], number]>([
  ['stray bytes', Uint8Array.of(1, 0x59, 3), ['bad magic', 'bad magic', 'bad magic'], 1],
  ['another version, before its CRC is looked at', changed(2, 2), ['version mismatch: 2'], 1],
  ['a changed bit', changed(11, 0), ['crc mismatch'], 1],
  ['a length of 1027', changed(10, 4).subarray(0, 11), ['payload_length out of range'], 1],
  ['a header whose length swallows the frame', changed(9, 14).subarray(0, 11), ['crc mismatch'], 0],
  ['a frame with flags', changed(8, 0x80, { withNewCrc: true }), [], 2],
])('a frame after %s, however the stream is cut', (_what, before, messages, frameCount) => {
  const stream = Buffer.concat([before, good])
  // Every chunk size from one byte to the whole stream must give the same frames and errors.
  for (let size = 1; size <= stream.length; size++) {
    const reader = new FrameReader()
    const results = []
    for (let at = 0; at < stream.length; at += size) results.push(reader.push(stream.subarray(at, at + size)))
    expect(results.flatMap(({ errors }) => errors.map(error => error.message))).toEqual(messages)
    expect(results.flatMap(({ frames }) => frames)).toEqual(Array(frameCount).fill(decoded))
  }
})

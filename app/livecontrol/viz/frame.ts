// One message on the wire, little-endian. The CRC covers everything between the magic and itself.
//
//   0      2        3     4               8      9       11       11 + n
//   "YQ"   version  type  transaction id  flags  length  payload  CRC-32
import { FRAME_ERROR } from './codes'
import { crc32 } from './crc32'

export const MAGIC = Uint8Array.of(0x59, 0x51)
export const PROTOCOL_VERSION = 1
export const HEADER_SIZE = 11
export const CRC_SIZE = 4
export const MAX_PAYLOAD_LEN = 1024

export interface WireFrame {
  msgType: number
  transactionId: number
  /** The frame's own copy. */
  payload: Uint8Array
}

export interface FrameError {
  code: number
  message: string
}

export interface DecodeResult {
  frame: WireFrame | null
  /** Bytes to drop from the head; 0 means: wait for more. */
  consumed: number
  error: FrameError | null
}

export function encodeFrame(msgType: number, transactionId: number, payload?: Uint8Array | null) {
  const length = payload?.length ?? 0
  if (length > MAX_PAYLOAD_LEN) throw new Error(`payload too large: ${length} > ${MAX_PAYLOAD_LEN}`)
  const crcAt = HEADER_SIZE + length
  const bytes = new Uint8Array(crcAt + CRC_SIZE)
  const view = new DataView(bytes.buffer)
  bytes.set([...MAGIC, PROTOCOL_VERSION, msgType])
  view.setUint32(4, transactionId, true)
  view.setUint16(9, length, true)
  if (payload) bytes.set(payload, HEADER_SIZE)
  view.setUint32(crcAt, crc32(bytes, MAGIC.length, crcAt), true)
  return bytes
}

const u16 = (bytes: Uint8Array, at: number) => bytes[at] | (bytes[at + 1] << 8)
const u32 = (bytes: Uint8Array, at: number) => u16(bytes, at) + u16(bytes, at + 2) * 0x10000

const incomplete = (): DecodeResult => ({ frame: null, consumed: 0, error: null })
const dropped = (consumed: number, code: number, message: string): DecodeResult => ({
  frame: null,
  consumed,
  error: { code, message },
})

/** Noise meets it at every byte, so there is only one. */
const BAD_MAGIC = dropped(1, FRAME_ERROR.INVALID_MAGIC, 'bad magic')

/** Looks at what begins at `start`. The order of the tests decides how a damaged stream finds its frames again. */
export function tryDecodeFrame(bytes: Uint8Array, start = 0): DecodeResult {
  const held = bytes.length - start
  if (held < HEADER_SIZE) return incomplete()
  if (bytes[start] !== MAGIC[0] || bytes[start + 1] !== MAGIC[1]) return BAD_MAGIC
  const length = u16(bytes, start + 9)
  if (length > MAX_PAYLOAD_LEN) {
    return dropped(HEADER_SIZE, FRAME_ERROR.INVALID_PAYLOAD_LENGTH, 'payload_length out of range')
  }
  const size = HEADER_SIZE + length + CRC_SIZE
  if (held < size) return incomplete()
  const version = bytes[start + 2]
  if (version !== PROTOCOL_VERSION) {
    return dropped(size, FRAME_ERROR.UNSUPPORTED_VERSION, `version mismatch: ${version}`)
  }
  const crcAt = start + HEADER_SIZE + length
  if (crc32(bytes, start + MAGIC.length, crcAt) !== u32(bytes, crcAt)) {
    return dropped(size, FRAME_ERROR.CRC_FAILURE, 'crc mismatch')
  }
  // Not `slice`: that of Node's Buffer is a view. And making a view to copy from costs more than these few bytes.
  const payload = new Uint8Array(length)
  for (let at = 0; at < length; at++) payload[at] = bytes[start + HEADER_SIZE + at]
  const frame = { msgType: bytes[start + 3], transactionId: u32(bytes, start + 4), payload }
  return { frame, consumed: size, error: null }
}

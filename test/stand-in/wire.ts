// The device's side of the wire. It shares nothing with the window's codec, or a swapped field would pass on both.
import { crc32 } from 'node:zlib'

export interface Message {
  type: number
  id: number
  payload: Buffer
}

export function pack({ type, id, payload }: Message): Buffer {
  const frame = Buffer.alloc(15 + payload.length)
  frame.write('YQ\x01', 'latin1')
  frame[3] = type
  frame.writeUInt32LE(id, 4)
  frame.writeUInt16LE(payload.length, 9)
  payload.copy(frame, 11)
  frame.writeUInt32LE(crc32(frame.subarray(2, -4)), frame.length - 4)
  return frame
}

/** Returns what takes a stream's chunks and yields its messages. It throws at anything but a perfect frame. */
export function unpacker(): (chunk: Uint8Array) => Message[] {
  let held = Buffer.alloc(0)
  return chunk => {
    held = Buffer.concat([held, chunk])
    const messages: Message[] = []
    while (held.length >= 11 && held.length >= 15 + held.readUInt16LE(9)) {
      const frame = held.subarray(0, 15 + held.readUInt16LE(9))
      const message = { type: frame[3], id: frame.readUInt32LE(4), payload: frame.subarray(11, -4) }
      if (!pack(message).equals(frame)) throw new Error(`Not a frame: ${frame.toString('hex')}`)
      messages.push(message)
      held = held.subarray(frame.length)
    }
    return messages
  }
}

export function deviceInfo(): Buffer {
  const info = Buffer.alloc(69)
  info.write('VIZ-001', 0)
  info.write('Stand-in controller', 16)
  info.write('v1.0.0-stand-in!', 48)
  info[64] = 1
  info.writeUInt32LE(7, 65)
  return info
}

export function meterData(sequence: number, uptimeMs: number): Buffer {
  const meter = Buffer.alloc(34)
  meter.writeUInt32LE(sequence, 0)
  meter.writeUInt32LE(uptimeMs, 4)
  meter.writeFloatLE(41.5, 8)
  meter.writeFloatLE(3.25, 12)
  meter.writeFloatLE(5, 16)
  meter.writeUInt32LE(Math.floor(uptimeMs / 1000), 20)
  meter.set([23, 38, 1, 0], 24)
  meter.writeUInt32LE(9, 28)
  meter.set([0, 1], 32)
  return meter
}

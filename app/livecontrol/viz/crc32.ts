const TABLE = Int32Array.from({ length: 256 }, (_, byte) => {
  let entry = byte
  for (let bit = 0; bit < 8; bit++) entry = entry & 1 ? (entry >>> 1) ^ 0xedb88320 : entry >>> 1
  return entry
})

/** The reflected CRC-32 of IEEE 802.3 over the bytes from `start` up to `end`, unsigned. */
export function crc32(bytes: ArrayLike<number>, start = 0, end = bytes.length): number {
  let crc = -1
  for (let at = start; at < end; at++) crc = TABLE[(crc ^ bytes[at]) & 0xff] ^ (crc >>> 8)
  return ~crc >>> 0
}

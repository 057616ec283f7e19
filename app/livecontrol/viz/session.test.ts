/*
 * Checks computeHmac on keys that are short, empty, outside ASCII or longer than a hash block.
 * Fixed digests pin the result itself, and Node's createHmac serves as a second implementation for
 * secrets without one.
 */
import { createHmac } from 'node:crypto'
import { expect, test } from 'vitest'
import { computeHmac } from './session'

const hmac = async (secret: string, nonce: Uint8Array) =>
  Buffer.from(await computeHmac(secret, nonce)).toString('hex')
/**
 * Codes 1 to 25 all lie below 0x80, so UTF-8 keeps each as one byte and the key is 25 bytes long.
 */
const counting = String.fromCharCode(...Array.from({ length: 25 }, (_, i) => i + 1))

// The cases whose keys can be written as text.
test.each([
  [
    1,
    '\x0b'.repeat(20),
    Buffer.from('Hi There'),
    'b0344c61d8db38535ca8afceaf0bf12b881dc200c9833da726e9376c2e32cff7',
  ],
  [
    2,
    'Jefe',
    Buffer.from('what do ya want for nothing?'),
    '5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843',
  ],
  [4, counting, Buffer.alloc(50, 0xcd), '82558a389a443c0ea4cc819899f2083a85f0faa3e578f8077a2e3ff46729665b'],
])('RFC 4231, case %i', async (_case, secret, nonce, expected) => {
  expect(await hmac(secret, nonce)).toBe(expected)
})

// The empty secret takes the '\0' path; the last one is 20 × 5 = 100 bytes, over SHA-256's 64-byte
// block.
test.each(['', ' kunci é🔑 ', 'longer than a block '.repeat(5)])(
  "agrees with Node's for %j",
  async secret => {
    const nonce = Buffer.from('a nonce')
    expect(await hmac(secret, nonce)).toBe(createHmac('sha256', secret).update(nonce).digest('hex'))
  },
)

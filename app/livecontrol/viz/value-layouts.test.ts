/*
 * Pins the exact bytes that the encoders write, as hex, so a changed field order, width or default
 * shows up as a different string. A second test reads bytes back at an offset and checks the
 * bounds.
 */
import { expect, test } from 'vitest'
import * as wire from './value-layouts'

/**
 * Single-precision floats with the low byte first: 1000 is 0x447a0000, hence 00007a44.
 */
const [ONE, THOUSAND, ZERO, INFINITE] = ['0000803f', '00007a44', '00000000', '0000807f']
const band = { filterType: 1, frequencyHz: 1000, gainDb: -3, q: 1.4, enabled: true }

test.each<[string, Uint8Array, string]>([
  ['a descriptor', wire.encodeDescriptor({ paramId: 0x107, paramClass: 3, owningDomain: 1 }), '070100000301'],
  ['an EQ band', wire.encodeEqBand(band), '0100007a44000040c03333b33f01'],
  [
    'an EQ band keeps a 0 and replaces what is not finite',
    wire.encodeEqBand({ frequencyHz: Infinity, gainDb: NaN, q: 0 }),
    `00${THOUSAND}${ZERO}${ZERO}00`,
  ],
  [
    'a crossover replaces a 0 and keeps an infinity',
    wire.encodeCrossover({ crossoverLow: NaN, crossoverHigh: Infinity, crossoverOrder: 0 }),
    `${ZERO}${INFINITE}04`,
  ],
  ['a dynamics band of nothing', wire.encodeDynamicsBand({ q: 0 }), `${ZERO}${ONE}${ZERO.repeat(5)}00`],
  ['a limiter', wire.encodeLimiter({ releaseMs: 1000, bypassed: true }), `${ZERO}${THOUSAND}01`],
])('%s', (_what, bytes, expected) => {
  expect(Buffer.from(bytes).toString('hex')).toBe(expected)
})

test('decoders keep to the view that they are given, and apply no defaults', () => {
  // The band starts at index 5, which is offset 3 in a view that begins at 2. Byte 13 of the band
  // is its flag; the 2 put there must still decode as true.
  const view = Uint8Array.of(9, 9, 9, 9, 9, ...wire.encodeEqBand(band).with(13, 2), 9, 9).subarray(2)
  expect(wire.decodeEqBand(view, 3)).toEqual({ ...band, q: 1.399999976158142 })
  // 13 bytes, one short of a band, although the buffer beneath goes on.
  expect(() => wire.decodeEqBand(view.subarray(3, 16))).toThrow('too short')
  expect(wire.decodeCrossover(new Uint8Array(9)).crossoverOrder).toBe(0)
  expect(wire.decodeDescriptor(new Uint8Array(6).fill(255)).paramId).toBe(0xffffffff)
})

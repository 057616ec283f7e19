import { expect, test } from 'vitest'
import { builtPort, openingText } from './built-port'

const SLOT = { shape: 'slot', widthMm: 545, heightMm: 90, diameter: 9, count: 1 } as const

test.each([
  [
    'an opening too small for its tuning',
    { diameter: 7, count: 1 },
    { diameter: 9.8, length: 1.8, count: 1 },
    'Ø9.8cm',
    1.8,
  ],
  ['a slot', SLOT, { ...SLOT, diameter: undefined, length: 39.2 }, '545×90mm', 39.2],
  ['a slot that was not simulated', SLOT, undefined, '545×90mm', undefined],
  ['an emptied field', { diameter: 0, count: 0 }, undefined, 'Ø7cm', undefined],
  ['a built length', { diameter: 10, count: 2, lengthMm: 185 }, { length: 20 }, 'Ø10cm', 18.5],
])('%s', (_, asked, simulated, opening, length) => {
  const port = builtPort(asked, simulated)
  expect([openingText(port), port.length]).toEqual([opening, length])
})

/*
 * Checks how typed and simulated port sizes merge into one record, and where that port then
 * stands. The table reads each built port back as its lettering and length; the second test places
 * built ports inside an example box.
 */
import { expect, test } from 'vitest'
import { exampleBox } from '../../core/geometry/shell/example-boxes'
import { builtPort, openingText, standingPlace } from './built-port'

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
  // A typed length wins over a simulated one: 185 mm gives 18.5 cm, not 20. Without a simulated
  // count the typed sizes stand.
  const port = builtPort(asked, simulated)
  expect([openingText(port), port.length]).toEqual([opening, length])
})

test('a slot that would cross a wall stands against it, a tube where it was put', () => {
  // 314 mm wide and 564 mm high inside.
  const bd = exampleBox()
  const at = (nx: number, widthMm: number, element = {}) => {
    const slot = builtPort({ ...SLOT, widthMm })
    return standingPlace({ nx, ny: 0.99, nz: 0, ...element }, slot, bd)
  }
  // Half of 200 mm is 0.318 of the width, so 0.7 is pulled back to 0.682.
  expect(at(0.7, 200)).toEqual({ nx: expect.closeTo(1 - 100 / 314), ny: expect.closeTo(1 - 45 / 564), nz: 0 })
  expect(at(0.4, 200).nx).toBe(0.4)
  // 400 mm exceeds the inner width, which leaves only the centre.
  expect(at(0.7, 400).nx).toBe(0.5)
  expect(at(0.7, 200, { exitWall: 'side' }).nx).toBe(0.7)
  expect(standingPlace({ nx: 0.98, ny: 0.5, nz: 0 }, builtPort({ diameter: 10, count: 1 }), bd).nx).toBe(0.98)
})

/*
 * Checks where hatch lines start and that their number stays bounded.
 */
import { expect, it } from 'vitest'
import { hatchLines } from './hatch'

it('spaces its lines from the corner of the area', () => {
  expect(hatchLines({ x: 10, y: 21, w: 30, h: 11 }, 0).map(([, y]) => y)).toEqual([21, 26, 31])
  expect(hatchLines({ x: 10, y: 0, w: 10, h: 10 }, 45).map(([x]) => x)).toEqual([0, 5, 10, 15])
})

it.each([1e12, Infinity, -40, Number.NaN])('ends for a size of %d', size => {
  for (const angle of [0, 90, 45, -45]) {
    // Clipped to 1100 px each way, a slanted hatch spans at most 2200 px, or 440 lines.
    expect(hatchLines({ x: -size, y: 5, w: 2 * size, h: size }, angle).length).toBeLessThan(500)
  }
})

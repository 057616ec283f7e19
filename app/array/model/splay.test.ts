/*
 * Pins the angles that the example project comes with, then runs `autoSplay` on its first array
 * with another cabinet count, place or venue.
 */
import { expect, test } from 'vitest'
import type { ArrayProject, ArraySpeaker, AudienceArea } from './array-project'
import { defaultProject } from './default-project'
import { presetCatalogue } from './loudspeakers/loudspeaker-catalogue'
import { autoSplay } from './splay'

test('the example’s arrays cover its floor, and its ids run from 1 to 9', () => {
  const { spk, mic } = defaultProject('test', presetCatalogue())
  expect([...spk, ...mic].map(({ id }) => id)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9])
  for (const array of spk.slice(0, 2)) {
    expect(array.tilt).toBe(-10.5)
    // Eleven joints share about 57.3°, growing by the exponent 1.8: the first gets 57.3 ·
    // (1/11)^1.8 ≈ 0.8°.
    expect(array.splays).toEqual([0.8, 1.9, 2.9, 3.7, 4.6, 5.4, 6.2, 6.9, 7.6, 8.3, 9])
  }
  expect(spk.slice(2).map(({ splays }) => splays)).toEqual([undefined, undefined, undefined, undefined])
})

const balcony: AudienceArea = {
  id: 10,
  name: 'Balkon 1',
  w: 20,
  z0: 30,
  z1: 42,
  ear: 1.2,
  rake: 5,
  elev: 7,
  thickness: 0.6,
}
const corner: AudienceArea = {
  id: 11,
  name: 'Area custom 1',
  shape: 'poly',
  points: [
    [0, 40],
    [5, 44],
    [-5, 44],
  ],
  ear: 1.2,
  elev: 9,
  thickness: 0.6,
}

// Eight cabinets have only seven joints for a similar span, so the lowest three hit the 10° limit.
// The last three rows return early: no listener over 0.5 m ahead, a depth of 0, or a count taken
// as 0.
test.each([
  ['few cabinets reach the widest joints', { n: 8 }, {}, -10.5, [1.7, 4.3, 6.5, 8.5, 10, 10, 10]],
  ['a single cabinet has no joints', { n: 1 }, {}, -10.5, []],
  ['a balcony draws the top cabinet up', { n: 1 }, { areas: [balcony] }, -1, []],
  ['a polygon counts at its own height', { n: 1 }, { areas: [corner] }, 0.3, []],
  ['nobody in front: it stays', { n: 3, z: 39.6 }, {}, 5, [1, 2]],
  ['a floor without depth: it stays', { n: 3 }, { aud: { w: 26, z0: 9, z1: 9, ear: 1, rake: 0 } }, 5, [1, 2]],
  ['no cabinets: it stays', { n: undefined }, {}, 5, [1, 2]],
] as [string, Partial<ArraySpeaker>, Partial<ArrayProject>, number, number[]][])(
  '%s',
  (_, settings, venue, tilt, splays) => {
    const project = { ...defaultProject('test', presetCatalogue()), ...venue }
    // Tilt 5 and splays [1, 2] serve as markers: finding them again proves that nothing was
    // written.
    const array = { ...project.spk[0], tilt: 5, splays: [1, 2], ...settings }
    autoSplay(array, project)
    expect(array).toMatchObject({ tilt, splays, az: 4 })
  },
)

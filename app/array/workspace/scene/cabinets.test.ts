/*
 * Checks where cabinets are drawn and where their aim rays end. Speakers go through the real
 * catalogue and `cabinetsOf`, and a corner or middle of the unit box is carried into the venue by
 * the box's matrix.
 */
import { Vector3 } from 'three'
import { expect, test } from 'vitest'
import type { ArraySpeaker } from '../../model/array-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { aimRay, arrival } from './aim-rays'
import { cabinetsOf } from './cabinets'

/**
 * Without rake the ears are at 1.2 m all over the floor.
 */
const AUD = { w: 26, z0: 3, z1: 40, ear: 1.2, rake: 0 }

const speaker = (settings: Partial<ArraySpeaker>): ArraySpeaker => ({
  ...{ id: 1, name: '', model: 'ff5', x: 0, y: 0, z: 0, az: 0, tilt: 0 },
  ...{ gain: 0, delay: 0, pol: false, mute: false, ...settings },
})
const draw = (settings: Partial<ArraySpeaker>) => {
  const drawn = speaker(settings)
  return cabinetsOf(drawn, MODELS.get(drawn.model)!)
}
/** A point of a box: −½ to ½ of its width, height and depth. */
const point = (at: [number, number, number], { box }: ReturnType<typeof draw>[number]) =>
  new Vector3(...at).applyMatrix4(box).toArray()

/**
 * Lets `toEqual` compare whole points despite the rounding errors of the matrices.
 */
const near = (...values: number[]) => values.map(value => expect.closeTo(value, 6))

test('a hanging or single box has its front face at its point, a cabinet of a sub group its middle', () => {
  const [fill] = draw({ y: 1, z: 0.3 })
  expect(point([0, 0, 0], fill)).toEqual(near(0, 1, 0.3 - fill.d / 2))
  expect(point([0.5, 0, 0.5], fill)).toEqual(near(fill.w / 2, 1, 0.3))

  const flown = draw({ model: 'la10', n: 12, splays: [], y: 10, az: 90 })
  expect([flown.length, flown[0].h]).toEqual([12, 0.96 * 0.28])
  // It aims to +x, so the box hangs to −x of its point, half a pitch under the rigging.
  expect(point([0, 0, 0], flown[0])).toEqual(near(-0.25, 10 - 0.14, 0))

  const group = { rows: 1, perRow: 2, spacingX: 1, spacingZ: 1 }
  // The cabinet is expected at its own entry in `elementX` and `elementZ`, not half a depth behind
  // it.
  const [left] = draw({ model: 'sub18', subgrid: group, elementX: [-2, 2], elementZ: [1, 1], y: 0.3 })
  expect(point([0, 0, 0], left)).toEqual(near(-2, 0.3, 1))
})

test('a ray reaches the depth of the last row, and arrives where it meets the ears on the floor', () => {
  const ray = (settings: Partial<ArraySpeaker>) => aimRay(draw(settings)[0], AUD)
  const length = (settings: Partial<ArraySpeaker>) => {
    const [from, to] = ray(settings)
    return from.distanceTo(to)
  }
  // From z −0.6 to the last row at 40.
  expect(length({ z: -0.6 })).toBeCloseTo(40.6)
  // Aimed sideways, the ray makes no way in z, so the divisor stops at 0.2: 40.6 / 0.2 = 203.
  expect(length({ z: -0.6, az: 90 })).toBeCloseTo(203)
  // Behind the last row the quotient is negative and the minimum of 10 m holds.
  expect(length({ z: 45 })).toBeCloseTo(10)
  // At 45° down it falls 10 m, from 11.2 to the ears, while it goes from z 5 to 15.
  expect(arrival(ray({ y: 11.2, z: 5, tilt: -45 }), AUD).toArray()).toEqual(near(0, 1.2, 15))
  const level = ray({ y: 3 })
  // A level ray at 3 m never comes down to the ears, so the very same end point is returned, not a
  // copy.
  expect(arrival(level, AUD)).toBe(level[1])
})

/*
 * Checks where the eye stands and how tilt and zoom are limited.
 */
import { expect, it } from 'vitest'
import { eyeOf, type Orbit, turn, zoom } from './orbit'

const start = (): Orbit => ({
  ...{ yaw: 0.4, pitch: -0.3, distance: 100, steepest: Math.PI / 2 },
  ...{ distances: [40, 220], centreY: 20, targetY: 20 },
})

it('starts in front, to the right and below, and a mouse raises it no further than overhead', () => {
  const orbit = start()
  expect(eyeOf(orbit).toArray().map(Math.round)).toEqual([37, -10, 88])
  turn(orbit, 0, 5000)
  // 5000 px would be 30 radians; stopped at π/2, the eye is 100 above the centre at 20.
  expect(eyeOf(orbit).y).toBeCloseTo(120)
})

it('comes back from the largest turn of the wheel', () => {
  const orbit = start()
  const distances = [-1000, 500, 9000, -5000].map(delta => {
    zoom(orbit, delta)
    return orbit.distance
  })
  // Unlimited, the first turn would give 0, which no later factor could enlarge.
  expect(distances).toEqual([40, 60, 220, 40])
})

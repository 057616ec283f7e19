/*
 * Plays a touch gesture to the steering on a bare event target, with plain events that carry just
 * the fields its handlers read.
 */
import { expect, it } from 'vitest'
import type { Orbit } from './orbit'
import { steer } from './orbit-input'

it('follows the first finger over the top, until the last is lifted or the touch is cancelled', () => {
  const canvas = new EventTarget()
  const orbit = { yaw: 0, pitch: 0, steepest: Math.PI / 2 } as Orbit
  steer(canvas as HTMLCanvasElement, orbit, () => {})
  const send = (type: string, fields: object) => canvas.dispatchEvent(Object.assign(new Event(type), fields))
  const touch = (type: string, ...heights: number[]) =>
    send(type, { touches: heights.map(clientY => ({ clientX: 0, clientY })) })

  touch('touchstart', 0)
  touch('touchstart', 0, 90)
  touch('touchmove', 100, 10)
  touch('touchend', 100)
  touch('touchmove', 500)
  touch('touchcancel')
  send('mousemove', { clientX: 300, clientY: 0 })
  // Drags of 100 and then 400 px at 0.006 give 3, past `steepest`, since a finger has no such
  // limit; yaw stays 0 because the cancel let go before the mouse moved.
  expect(orbit).toMatchObject({ yaw: 0, pitch: expect.closeTo(3) })
})

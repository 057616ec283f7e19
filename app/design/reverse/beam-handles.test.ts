/*
 * Takes the shared pair of handles through one sequence of turns, where each step starts from the
 * angles left by the last.
 */
import { expect, test } from 'vitest'
import { beamHandles, turnHandle } from './beam-handles'

test('beam handles stay in front and 5° apart', () => {
  const [left, right] = beamHandles
  turnHandle(right, 250)
  expect(right.angle).toBe(90)
  turnHandle(left, 200)
  expect(left.angle).toBe(-90)
  turnHandle(left, 88)
  turnHandle(left, 120)
  expect(left.angle).toBe(85)
  turnHandle(right, 0)
  expect(right.angle).toBe(90)
})

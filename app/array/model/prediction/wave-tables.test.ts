/*
 * Sweeps the table-based `decay` and `addTurned` densely against `Math` and keeps one worst error
 * for both.
 */
import { expect, test } from 'vitest'
import { addTurned, decay } from './wave-tables'

test('the tables follow the functions of Math to 1e-11', () => {
  let worst = 0
  for (let turns = 0; turns < 5000; turns = turns * 1.0007 + 0.00013) {
    const phase = 2 * Math.PI * (turns % 1)
    // Starts at minus the expected cosine and −sine, so what `addTurned` leaves here is its error.
    const sum = Float64Array.of(-Math.cos(phase), Math.sin(phase))
    addTurned(sum, 0, 1, turns)
    worst = Math.max(worst, ...sum.map(Math.abs))
  }
  for (let x = -3; x < 60; x += 0.00731) worst = Math.max(worst, Math.abs(decay(x) / Math.exp(-x) - 1))
  expect(worst).toBeLessThan(1e-11)
  expect(decay(7e7)).toBe(0)
})

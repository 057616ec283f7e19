/*
 * Checks which speakers `arrayPreset` proposes for each role and how it numbers their names, on a
 * hand-made audience and without the project store.
 */
import { expect, test } from 'vitest'
import type { ArraySpeaker } from '../../model/array-project'
import { arrayPreset } from './array-presets'

const aud = { w: 26, z0: 3, z1: 40, ear: 1.2, rake: 2 }
const named = (...names: string[]) => names.map(name => ({ name }) as ArraySpeaker)
const preset = (role: string, ...names: string[]) => arrayPreset(role, { aud, spk: named(...names) })

// Fields left out here aren't compared, but the number of speakers is. Outfills stand at 26 / 2 *
// 0.85 = 11.05 m, the delay midway at (3 + 40) / 2 = 21.5 m.
test.each([
  ['main', [{ name: 'Main array 1', model: 'la10', y: 10, z: -0.6, n: 8 }]],
  ['unknown', [{ name: 'Main array 1', model: 'la10' }]],
  ['delay', [{ name: 'Delay 1', model: 'pt12', y: 4, z: 21.5, tilt: -5 }]],
  [
    'outfill',
    [
      { name: 'Outfill kiri 1', model: 'ff5', x: -11.05, y: 3, z: 1, az: -25, tilt: 3 },
      { name: 'Outfill kanan 1', model: 'ff5', x: 11.05, y: 3, z: 1, az: 25, tilt: 3 },
    ],
  ],
  [
    'subarray',
    [-1.8, -0.6, 0.6, 1.8].map((x, i) => ({
      name: `Sub array 1 #${i + 1}`,
      model: 'sub18',
      x,
      y: 0.3,
      z: 0.5,
    })),
  ],
  ['frontfill', [{ name: 'Front fill 1', model: 'ff5', y: 1, z: 0.3, tilt: 8 }]],
])('the speakers of the role %s', (role, speakers) => {
  expect(preset(role)).toMatchObject(speakers)
})

test('a single speaker takes the first free number, a group the one after the highest', () => {
  // Case counts, so "delay 2" doesn't occupy the number 2.
  expect(preset('delay', 'Delay 1', 'Delay 3', 'delay 2')[0].name).toBe('Delay 2')
  // Only a number followed directly by " #" counts: 1 and 3 do, 9 and 12 don't, which makes the
  // next group 4.
  const names = ['Sub array 1 #1', 'Sub array 3 #4', 'Sub array 9', 'Sub array 12 kiri #1']
  expect(preset('subarray', ...names)[0].name).toBe('Sub array 4 #1')
})

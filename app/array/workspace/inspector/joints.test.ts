/*
 * Pins down how a typed list of angles merges into the joints an array already has.
 */
import { expect, test } from 'vitest'
import { newSpeaker } from '../../model/default-project'
import { typedJoints } from './joints'

const array = (n: number, splays?: number[]) =>
  newSpeaker(1, 'Array', 'la10', { x: 0, y: 9, z: 0, n, splays })

test.each([
  ['1, 2;3   4', [9, 9, 9, 9, 9], [1, 2, 3, 4, 9]],
  ['', [5, 6, 7, 8, 9], [5, 6, 7, 8, 9]],
  [' 2 , , −3 ', [5, 6, 7, 8, 9], [2, 0, 7, 8, 9]],
  ['1, 2k, 3', [5, 6, 7, 8, 9], [5, 6, 7, 8, 9]],
  ['12 -3 .5', [0, 0, 0, 4, 0], [10, 0, 0.5, 4, 0]],
  ['1 2 3 4 5 6 7', [], [1, 2, 3, 4, 5]],
  ['3', [], [3, 0, 0, 0, 0]],
  ['3', undefined, [3, 0, 0, 0, 0]],
])('"%s" typed over %j gives %j', (text, before, after) => {
  // Six cabinets have five joints, so seven typed angles lose their last two.
  expect(typedJoints(array(6, before), text)).toEqual(after)
})

// The stored 3 is ignored too: 1 − 1 leaves no joints.
test('a single cabinet has no joint', () => {
  expect(typedJoints(array(1, [3]), '5')).toEqual([])
})

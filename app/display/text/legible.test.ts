import { expect, test } from 'vitest'
import { legibleOn } from './legible'

test.each([
  ['a strong ink stays', '#fff', '#1a2a4a', '#1a2a4a'],
  ['one that is not plain digits stays', '#fff', 'rgba(0,0,0,0.1)', 'rgba(0,0,0,0.1)'],
  // The palest grey with a contrast of 3.5 on white is #888888, the darkest on black #636363.
  ['white on white turns grey', '#fff', '#fff', '#808080'],
  ['black on black turns grey', '#000', '#000', '#666666'],
  ['a pale green keeps its hue', '#fff', '#00ff00', '#009900'],
])('%s', (_, ground, ink, legible) => expect(legibleOn(ground)(ink)).toBe(legible))
